using System.Globalization;

namespace Vemlo;

/// <summary>Sums up the finished day and lets the player share it. The programs' pictures stay until the day is left behind.</summary>
public sealed class TrainingAllResultDialogPresenter : DialogPresenter<TrainingAllResultDialogView>
{
    readonly AssetMap pictures = new(beginLoadRequestsImmediately: true);
    TrainingResultModel day = null!;
    bool shared;

    /// <summary>The picture that is made for sharing.</summary>
    public static string SharedFilePath => Path.Combine(DataFolder.Persistent, "shared_training_result.png");

    public static async Task<TrainingAllResultDialogPresenter> LoadAsync(TrainingResultModel model)
    {
        var dialog = new TrainingAllResultDialogPresenter { day = model };
        dialog.Disposables.Add(dialog.pictures);
        TrainingAllResultDialogView.RequireAssets(dialog.pictures, model.TrainingPrograms);
        await dialog.pictures.LoadAllRequestsAsync();
        await dialog.LoadViewAsync();
        var data = GameData.Instance;
        dialog.View.Initialize(data.Name, new MuscleRankModel(data).MuscleRankId, model.GetMuscleExp, model.TrainingPrograms, dialog.pictures);
        dialog.SubscribeEventToTask(dialog.View.NextEvent, _ => dialog.OnClose());
        dialog.SubscribeEventToTask(dialog.View.ShareEvent, _ => dialog.OnShare());
        OneshotSeManager.Instance.PlayBoardClearSE().Forget();
        return dialog;
    }

    protected override Task OnClose()
    {
        CommonSeManager.Instance.PlayOk2Effect();
        SafeFile.TryDelete(SharedFilePath);
        return base.OnClose();
    }

    async Task OnShare()
    {
        CommonSeManager.Instance.PlayOpenEffect();
        if (!await ComposePicture() || !TryShare())
        {
            await GlobalDialogPresenter.ShowModalAsync("シェアに失敗しました", "エラー", [GlobalDialogButton.No("閉じる")]);
            return;
        }
        if (!shared) GameData.Instance.ShareCount++;
        shared = true;
    }

    /// <summary>The exercise that took most of the day, and the program in which it came first.</summary>
    (TrainingModel? Exercise, TrainingProgram? Program) Highlight() =>
        day.CalculateTrainingTimeMapUntilThird() is [var (id, _), ..] ? day.FindTrainingModel(id) : default;

    /// <returns>False when there is no picture to share.</returns>
    async Task<bool> ComposePicture()
    {
        if (Highlight().Program is not { } program) return false;
        string picture = TalkPlayPresenter.SharedFilePath(program.ResultModel!.CurrentProgramNum);
        SafeFile.TryDelete(SharedFilePath);
        // One that stays would be taken for the new one.
        if (!File.Exists(picture) || File.Exists(SharedFilePath)) return false;
        await ShowAndDisposeAsync(TrainingScreenShotPresenter.LoadAsync(day, picture, SharedFilePath,
            program.ResultModel.ScreenShotCharacterViewportPosition));
        return File.Exists(SharedFilePath);
    }

    /// <returns>False when there is no room for the picture among the player's own.</returns>
    bool TryShare()
    {
        var (exercise, program) = Highlight();
        try
        {
            SocialShareUtil.Share(Message(exercise!, program!), null, SharedFilePath);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error("The day's picture could not be shared.", e);
            return false;
        }
    }

    /// <summary>The day that was stamped last; a new card may have been begun since.</summary>
    static int? StampedDay => (GameDataUtil.GetLastStampData(-1) ?? GameDataUtil.GetLastStampData(-2))?.No;

    static string Message(TrainingModel exercise, TrainingProgram program) => string.Create(CultureInfo.InvariantCulture,
        $"💪ヴェムロ💪\n\n{GameData.Instance.CurrentCharacter!.Name}くんとの\n{StampedDay}日目のトレーニングを完了✨\n\n"
        + $"今日は{program.GetCharacterName()}くんと一緒に『{exercise.Name}』などをやりました❗\n\n#ヴェムロ　#となりで動きだそう");
}
