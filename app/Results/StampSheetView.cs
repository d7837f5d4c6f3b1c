using System.Globalization;

namespace Vemlo;

/// <summary>A stamp card: ten days round a running track, and on its back its trainer.</summary>
public sealed class StampSheetView : View
{
    const string DateForm = "yyyy.MM.dd";

    [Authored] Text _cardCountText = null!;
    [Authored] Text _termStartText = null!;
    [Authored] Text _termEndText = null!;
    /// <summary>Stands between the two dates.</summary>
    [Authored] SceneObject _until = null!;
    [Authored] StampCellView[] _stampCellViews = [];
    [Authored] SceneObject _frontObject = null!;
    [Authored] SceneObject _backObject = null!;
    [Authored] Image _signImage = null!;
    /// <summary>Seen where the sign will be.</summary>
    [Authored] SceneObject _unsigned = null!;
    [Authored] Image _trainerImage = null!;
    [Authored] Text _trainerName = null!;
    readonly AssetMap portraits = new(beginLoadRequestsImmediately: true);
    /// <summary>The picture on the back, kept ready for the turn.</summary>
    Task<object>? portrait;
    bool isFront = true;

    public void Initialize()
    {
        foreach (var cell in _stampCellViews) cell.Initialize();
    }

    protected override void OnDestroyed() => portraits.Dispose();

    /// <summary>Turns the card to its front.</summary>
    /// <param name="cardCount">Which card it is, counted from 1.</param>
    public async Task UpdateStampCard(int cardCount, StampCardData stampCardData)
    {
        var database = MasterManager.Instance.Database;
        var trainer = database.TrainerTable.All.FirstOrDefault(row => row.Id == stampCardData.TrainerId);
        if (trainer != null)
        {
            Object.PaintFor(trainer.CharacterId);
            var picture = Resources.Load<Picture>(UIResourcesPath.CharacterSdLeftGuts(trainer.CharacterId));
            (_trainerImage.Sprite, portrait) = (picture, picture?.PrepareAsync());
            _trainerName.Value = database.CharacterTable.FindById((int)trainer.CharacterId).Name ?? "";
        }
        FlipOver(isFront: true);
        _cardCountText.Value = string.Create(CultureInfo.InvariantCulture, $"vol.{cardCount:000}");
        var stamps = stampCardData.StampDatas;
        _termStartText.Value = stamps[0].IsStamped ? DayOf(stamps[0]) : "";
        _until.Active = stampCardData.IsCompleted;
        _termEndText.Value = stampCardData.IsCompleted ? DayOf(stamps[^1]) : "";
        bool isSigned = stampCardData is { IsCompleted: true, SignNo: > 0 };
        _signImage.Object.Active = isSigned;
        _unsigned.Active = !isSigned;
        if (isSigned) _signImage.Sprite = StyleSheet.Current.Look($"sign.{stampCardData.TrainerId}.{stampCardData.SignNo}");

        foreach (var stamp in stamps)
            if (CharacterOf(stamp.StampIcon) is { } face) portraits.RequireAsset<Sprite>(CharacterPath.Square1(face));
        await portraits.LoadAllRequestsAsync();
        for (int i = 0; i < _stampCellViews.Length; i++) _stampCellViews[i].SetStamp(stamps[i], PictureOf(stamps[i].StampIcon));
    }

    public void FlipOver(bool isFront)
    {
        this.isFront = isFront;
        (_frontObject.Active, _backObject.Active) = (isFront, !isFront);
    }

    public void FlipOver() => FlipOver(!isFront);

    /// <summary>Leaves a cell empty until its stamp comes down on it.</summary>
    /// <param name="no">Counted from 1.</param>
    public void HoldBackStamp(int no) => _stampCellViews[no - 1].ShowStamp(false);

    /// <param name="no">Counted from 1.</param>
    public Task PlayStampShineAnimationAsync(int no) => _stampCellViews[no - 1].PlayStampCellEffectAnimationAsync();

    internal static string DayOf(StampData stamp) =>
        GameDataUtil.NormalizeDateTime(stamp.TrainingDateTime).ToString(DateForm, CultureInfo.InvariantCulture);

    Sprite? PictureOf(TrainingResultStampIcon icon) => icon == TrainingResultStampIcon.None ? null
        : CharacterOf(icon) is { } face ? portraits.GetAsset<Sprite>(CharacterPath.Square1(face))
        : StyleSheet.Current.Look($"stamp.{icon.ToString().ToLowerInvariant()}");

    /// <summary>The instructor on a rare stamp.</summary>
    static long? CharacterOf(TrainingResultStampIcon icon) => icon switch
    {
        TrainingResultStampIcon.Belmor => GameConsts.CharacterId_Belmor,
        TrainingResultStampIcon.Tesca => GameConsts.CharacterId_Tesca,
        TrainingResultStampIcon.Rovin => GameConsts.CharacterId_Rovin,
        TrainingResultStampIcon.Kelda => GameConsts.CharacterId_Kelda,
        _ => null,
    };
}

/// <summary>One day on a stamp card.</summary>
public sealed class StampCellView : View
{
    /// <summary>The cell with its stamp, and the empty one.</summary>
    [Authored] SceneObject _stamped = null!, _empty = null!;
    [Authored] Text _trainingDateText = null!;
    [Authored] Text[] _trainingNumTexts = [];
    [Authored] Image _stampIconImage = null!;
    [Authored] SceneObject _shine = null!;
    [Authored] Animator _animator = null!;

    public void Initialize() => _shine.Active = false;

    public void SetStamp(StampData stamp, Sprite? icon)
    {
        foreach (var text in _trainingNumTexts) text.Value = stamp.No.ToString(CultureInfo.InvariantCulture);
        ShowStamp(stamp.IsStamped);
        if (!stamp.IsStamped) return;
        _trainingDateText.Value = StampSheetView.DayOf(stamp);
        _stampIconImage.Sprite = icon;
    }

    public void ShowStamp(bool isStamped) => (_stamped.Active, _empty.Active) = (isStamped, !isStamped);

    public Task PlayStampCellEffectAnimationAsync()
    {
        ShowStamp(true);
        _shine.Active = true;
        OneshotSeManager.Instance.PlayStampSE().Forget();
        return AnimatorExitNotifier.PlayAsync(_animator, "stamp_cell_effect");
    }
}
