/*
 * Fills the summary of a day's training with the player's name, rank and gained experience, the
 * instructors' pictures, and one row per exercise with its total over the given programs.
 * RequireAssets has to be called with the same programs and its sprites loaded before Initialize,
 * which looks them up by the same paths. Each row is a copy of a template view, which words the
 * total by the exercise's record type. Taps on the two buttons are only passed on as observables.
 */
using System.Globalization;

namespace Vemlo;

[TemplatePath("UI/Templates/Training/TrainingAllResultDialogView")]
public sealed class TrainingAllResultDialogView : DialogView
{
    [Authored] ButtonView _shareButton = null!;
    [Authored] ButtonView _nextButton = null!;
    [Authored] Text _headerText = null!;
    [Authored] Text _muscleRankText = null!;
    [Authored] Text _muscleExpText = null!;
    [Authored] Image[] _instructorImages = [];
    [Authored] RectTransform _listRoot = null!;
    [Authored] TrainingAllResultListItemView _listItemTemplate = null!;

    public Observable<Unit> ShareEvent => _shareButton.OnClickObservable;

    public Observable<Unit> NextEvent => _nextButton.OnClickObservable;

    public static void RequireAssets(IAssetRequestHandler handler, IReadOnlyList<TrainingProgram> programs)
    {
        foreach (var program in programs) handler.RequireAsset<Sprite>(CharacterPath.SdSquare1(program.CharacterId));
    }

    public void Initialize(string userName, long muscleRank, int muscleExp, IReadOnlyList<TrainingProgram> programs, IAssetMap pictures)
    {
        Initialize();
        _headerText.Value = $"{userName}さんの今日のトレーニング結果";
        _muscleRankText.Value = muscleRank.ToString(CultureInfo.InvariantCulture);
        _muscleExpText.Value = string.Create(CultureInfo.InvariantCulture, $"+{muscleExp}");

        // Distinct leaves one picture per instructor: programs by 3, 5 and 3 need two. Spare slots
        // are hidden, and instructors beyond the last slot are left out.
        long[] instructors = [.. programs.Select(program => program.CharacterId).Distinct()];
        for (int i = 0; i < _instructorImages.Length; i++)
        {
            _instructorImages[i].Object.Active = i < instructors.Length;
            if (i < instructors.Length) _instructorImages[i].Sprite = pictures.GetAsset<Sprite>(CharacterPath.SdSquare1(instructors[i]));
        }

        // Several programs may contain the same exercise, and ToDictionary throws on a repeated
        // key, so duplicates are dropped first.
        var exercises = programs.SelectMany(program => program.TrainingModels).Select(model => model.TrainingAnimation).DistinctBy(row => row.Id)
            .ToDictionary(row => row.Id);
        // A program without a result adds no records. Records of 10 and 15 for one exercise end up
        // as a single row of 25.
        var totals = programs.SelectMany(program => program.ResultModel?.TrainingRecords ?? [])
            .GroupBy(record => record.TrainingAnimationId, record => record.TrainingProgressCount);
        _listItemTemplate.Object.Active = false;
        int row = 0;
        foreach (var total in totals)
        {
            var item = _listItemTemplate.Object.Copy(_listRoot).Get<TrainingAllResultListItemView>()!;
            item.Object.Active = true;
            // Counting starts at 0, so the first row gets the odd look. The lookup throws if a
            // record names an exercise that none of the programs contains.
            item.Set(exercises[total.Key], total.Sum(), isOdd: row++ % 2 == 0);
        }
    }
}

/// <summary>An exercise and how much of it was done.</summary>
public sealed class TrainingAllResultListItemView : View
{
    [Authored] Image _ground = null!;
    [Authored] Text _trainingNameText = null!;
    [Authored] Text _trainingSecondsText = null!;

    public void Set(TrainingAnimation trainingAnimation, int progressCount, bool isOdd)
    {
        _ground.Sprite = StyleSheet.Current.Look(isOdd ? "listRow.odd" : "listRow.even");
        _trainingNameText.Value = trainingAnimation.Name ?? "";
        _trainingSecondsText.Value = AmountOf(trainingAnimation, progressCount);
    }

    /// <summary>As the exercise is counted; nothing for those that aren't.</summary>
    internal static string AmountOf(TrainingAnimation trainingAnimation, int count) => trainingAnimation.TrainingRecordType switch
    {
        TrainingRecordType.Time => string.Create(CultureInfo.InvariantCulture, $"{count}秒"),
        TrainingRecordType.Count => string.Create(CultureInfo.InvariantCulture, $"{count}回"),
        _ => "",
    };
}
