/*
 * Composes a shareable picture of the day and writes it to a file without any input from the
 * player. LoadAsync fills the view with the training picture, the totals and the exercises that
 * took longest. Once the dialog has appeared, the presenter has the view's camera take the
 * screenshot, leaves the result visible for a while, and closes when the file exists or the wait
 * runs out. The view owns the decoded picture and disposes of it when destroyed.
 */
using System.Globalization;

namespace Vemlo;

/// <summary>Lays the day's result over a picture of the training, keeps what is then seen as a file, and closes by itself.</summary>
public sealed class TrainingScreenShotPresenter : DialogPresenter<TrainingScreenShotView>
{
    /// <summary>
    /// The second wait starts after the first, so closing comes at most about 2 + 5 = 7 after the
    /// screenshot call returns.
    /// </summary>
    const float TimeToSee = 2, LongestWait = 5;
    string outputFilePath = "";

    /// <param name="filePath">The picture of the training.</param>
    /// <param name="characterViewportPosition">Where the instructor stands in it, from 0 to 1.</param>
    public static async Task<TrainingScreenShotPresenter> LoadAsync(TrainingResultModel trainingResultModel, string filePath, string outputFilePath,
        Vector2 characterViewportPosition)
    {
        var dialog = new TrainingScreenShotPresenter { outputFilePath = outputFilePath };
        await dialog.LoadViewAsync();
        dialog.View.Initialize(trainingResultModel, filePath, characterViewportPosition);
        OneshotSeManager.Instance.PlayBoardClearSE().Forget();
        return dialog;
    }

    protected override void OnDidAppear() => ExecuteTaskLater(async () =>
    {
        await View.TakeScreenShot(outputFilePath);
        await Frames.Delay(TimeToSee);
        double end = Time.Now + LongestWait;
        // The file may appear later than TakeScreenShot returns. If it never does, the time limit
        // still lets the dialog close.
        await Frames.Until(() => File.Exists(outputFilePath) || Time.Now >= end);
        Close();
    });

    /// <summary>
    /// Left empty so that the back key can't close the dialog before the picture has been written.
    /// </summary>
    public override void OnBackKey() { }
}

[TemplatePath("UI/Templates/TrainingScreenShotView")]
public sealed class TrainingScreenShotView : StillDialogView
{
    /// <summary>As high as wanted; its width follows the picture.</summary>
    [Authored] Image _image = null!;
    [Authored] Text _header = null!;
    [Authored] Text _muscleRank = null!;
    [Authored] Text _muscleExp = null!;
    [Authored] Text _timeText = null!;
    [Authored] TrainingScreenShotProgramView[] _programViews = [];
    [Authored] ScreenShotCameraView _screenShotCameraView = null!;
    /// <summary>
    /// Kept only so that OnDestroyed can release it; null until Initialize has read the file.
    /// </summary>
    Texture? picture;

    public void Initialize(TrainingResultModel resultModel, string filePath, Vector2 characterViewportPosition)
    {
        Initialize();
        var data = GameData.Instance;
        ShowPicture(filePath, characterViewportPosition.X);
        _header.Value = $"{data.Name}さんの今日のトレーニング結果";
        _muscleRank.Value = new MuscleRankModel(data).MuscleRankId.ToString(CultureInfo.InvariantCulture);
        _muscleExp.Value = string.Create(CultureInfo.InvariantCulture, $"+{resultModel.GetMuscleExp}");
        // Counts the full length of each program's song, not the recorded exercise seconds. A sum
        // of 754 seconds is shown as 12:34.
        var total = TimeSpan.FromSeconds(resultModel.TrainingPrograms.Sum(program => program.Music.Length));
        _timeText.Value = total.ToString("mm\\:ss", CultureInfo.InvariantCulture);

        var highlights = resultModel.CalculateTrainingTimeMapUntilThird();
        for (int i = 0; i < _programViews.Length; i++)
        {
            // Slots without an exercise are hidden: with two highlights and three slots, the last
            // one goes.
            _programViews[i].Object.Active = i < highlights.Count;
            if (i >= highlights.Count) continue;
            var (id, seconds) = highlights[i];
            var model = resultModel.FindTrainingModel(id).Model!;
            // Counted exercises show their repetitions, summed over the programs' records, since
            // the highlight itself only holds time. Others show whole seconds, cut off rather than
            // rounded: 59.8 becomes 59.
            _programViews[i].Set(model, model.TrainingAnimation.TrainingRecordType == TrainingRecordType.Count
                ? resultModel.TrainingPrograms.SelectMany(program => program.ResultModel?.TrainingRecords ?? [])
                    .Where(record => record.TrainingAnimationId == id).Sum(record => record.TrainingProgressCount)
                : (int)seconds);
        }
    }

    /// <summary>The instructor comes to stand in the middle of where the picture lies.</summary>
    void ShowPicture(string filePath, float characterPosition)
    {
        picture = ReadPngFile(filePath);
        _image.Texture = picture;
        // The authored height stays and the width keeps the proportions: at a height of 600, a
        // picture of 1080 by 1920 becomes 337.5 wide.
        float width = _image.Rectangle.Size.Y * picture.Width / picture.Height;
        _image.Rectangle.Size = _image.Rectangle.Size with { X = width };
        // Moves relative to the authored position. At .7 and a width of 400 the picture shifts 80
        // to the left; at .5 it stays.
        _image.Rectangle.AnchoredPosition -= new Vector2((characterPosition - .5f) * width, 0);
    }

    static Texture ReadPngFile(string path) => Texture.Decode(File.ReadAllBytes(path), path);

    public Task TakeScreenShot(string filePath) => _screenShotCameraView.TakeScreenShot(filePath, playSe: false);

    protected override void OnDestroyed() => picture?.Dispose();
}

/// <summary>One of the exercises that took most of the day.</summary>
public sealed class TrainingScreenShotProgramView : View
{
    [Authored] BodyPartsIcons _trainingParts = null!;
    [Authored] Text _trainingName = null!;
    [Authored] Text _trainingTime = null!;

    public void Set(TrainingModel model, int count)
    {
        _trainingName.Value = model.Name;
        // Uses the wording of the summary list, so both show the same units, and nothing for
        // exercises that are neither timed nor counted.
        _trainingTime.Value = TrainingAllResultListItemView.AmountOf(model.TrainingAnimation, count);
        _trainingParts.Show(model.GetBodyParts());
    }
}
