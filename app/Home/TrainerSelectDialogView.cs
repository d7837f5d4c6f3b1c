/*
 * Shows one trainer with name, description and live picture, along with a row of portraits to tap.
 * InitializeCharacterSelectIconViews fills the row first; SetTrainer then runs for each trainer
 * put on display and moves the mark in the row. A tap travels from an icon's button through the
 * icon's own subject into decideCharacterSubject, and DecideCharacterEvent hands the character's
 * id to the presenter.
 */
namespace Vemlo;

[TemplatePath("UI/Templates/Story/TrainerSelectDialogView")]
public sealed class TrainerSelectDialogView : AnimatedDialogView
{
    [Authored] ButtonView _decideButton = null!;
    [Authored] SceneObject _lockedButton = null!;
    [Authored] Text _lockedText = null!;
    [Authored] Text _trainerDescriptionText = null!;
    [Authored] Text _trainerNameText = null!;
    [Authored] TrainerSelectIconView[] _characterSelectIconViews = [];
    /// <summary>The trainer's name, written large from top to bottom.</summary>
    [Authored] Text _trainerTextImage = null!;
    /// <summary>Shows the trainer once more, in front of the name.</summary>
    [Authored] Image _rawImage = null!;
    readonly Subject<int> decideCharacterSubject = new();

    public Observable<Unit> DecideEvent => _decideButton.OnClickObservable;

    /// <summary>The character whose picture was tapped.</summary>
    public Observable<int> DecideCharacterEvent => decideCharacterSubject;

    protected override string AppearState => "TrainerSelectDialogView_appear";

    protected override string DisappearState => "TrainerSelectDialogView_disappear";

    /// <summary>
    /// Call this once. Every call subscribes both to the buttons and to the icons anew, so after a
    /// second one a single tap would be reported four times.
    /// </summary>
    public void InitializeCharacterSelectIconViews(IReadOnlyList<Trainer> trainers, long muscleRank, IAssetMap portraits)
    {
        for (int i = 0; i < _characterSelectIconViews.Length; i++)
        {
            var icon = _characterSelectIconViews[i];
            // The template fixes the number of icons: with five icons and three trainers the last
            // two are hidden, while trainers beyond the last icon get none.
            icon.Object.Active = i < trainers.Count;
            if (i >= trainers.Count) continue;
            icon.Initialize(trainers[i], muscleRank < trainers[i].UnlockMuscleRank, portraits);
            icon.DecideEvent.Subscribe(decideCharacterSubject.OnNext);
        }
    }

    public void SetTrainer(Trainer trainer, Character character, bool isUnlocked)
    {
        Object.PaintFor(character.Id);
        (_decideButton.Object.Active, _lockedButton.Active) = (isUnlocked, !isUnlocked);
        _lockedText.Value = $"筋肉ランク{trainer.UnlockMuscleRank}で開放";
        _trainerDescriptionText.Value = trainer.Description ?? "";
        _trainerNameText.Value = character.Name ?? "";
        // "ジョー" becomes three lines: ジ, then ョ behind a small space, then an upright stroke,
        // because the long vowel's dash would lie across the column.
        _trainerTextImage.Value = Vertically(character.Name ?? "");
        // Hidden icons have no trainer; their null id matches nothing, so they stay unmarked.
        foreach (var icon in _characterSelectIconViews) icon.SetSelected(icon.Trainer?.Id == trainer.Id);
        AnimatorExitNotifier.PlayAsync(_dialogAnimator, "TrainerSelectDialogView_change").Forget();
    }

    /// <summary>A letter on each line. Small ones stand a little to the right, as in books.</summary>
    static string Vertically(string name) => string.Join('\n', name.Select(letter =>
        letter == 'ー' ? "｜" : "ァィゥェォッャュョ".Contains(letter) ? $"<size=28>　</size>{letter}" : $"{letter}"));

    /// <param name="mask">Where in the picture the trainer is; without it he only stands behind everything.</param>
    public void SetLiveTexture(Texture? stage, Texture? mask)
    {
        _rawImage.Object.Active = mask != null;
        (_rawImage.Texture, _rawImage.Mask) = (stage, mask);
    }
}

/// <summary>
/// One portrait in the row. Being locked only shows a sign and leaves the button working, which is
/// how trainers out of reach can still be looked at.
/// </summary>
public sealed class TrainerSelectIconView : View
{
    [Authored] ButtonView _decideButton = null!;
    [Authored] Image _portrait = null!;
    /// <summary>Seen while this trainer is on display.</summary>
    [Authored] SceneObject _bg = null!;
    [Authored] SceneObject _locked = null!;
    readonly Subject<int> subject = new();

    /// <summary>
    /// Null until Initialize has run, and for good in icons that are left over.
    /// </summary>
    public Trainer? Trainer { get; private set; }

    public Observable<int> DecideEvent => subject;

    public void Initialize(Trainer trainer, bool isLocked, IAssetMap portraits)
    {
        Trainer = trainer;
        Object.PaintFor(trainer.CharacterId);
        _portrait.Sprite = portraits.GetAsset<Sprite>(CharacterPath.Square1(trainer.CharacterId));
        _locked.Active = isLocked;
        // No icon starts out marked; the view's SetTrainer marks the right one afterwards.
        SetSelected(false);
        _decideButton.OnClickObservable.Subscribe(_ => subject.OnNext((int)trainer.CharacterId));
    }

    public void SetSelected(bool isSelected) => _bg.Active = isSelected;
}
