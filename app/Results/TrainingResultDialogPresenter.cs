/*
 * Loads the result view, fills it, and plays its count-up once it has appeared; only after that
 * does hands-free closing get its turn.
 */
namespace Vemlo;

/// <summary>Celebrates a finished program: how far the day has got, and what it has brought.</summary>
public sealed class TrainingResultDialogPresenter : CelebrationDialogPresenter<TrainingResultDialogView>
{
    public static async Task<TrainingResultDialogPresenter> LoadAsync(TrainingProgramResultModel resultModel)
    {
        var dialog = new TrainingResultDialogPresenter { Result = resultModel };
        await dialog.LoadViewAsync();
        dialog.View.Initialize(resultModel);
        // Subscribing this early is harmless, as the view keeps its close trigger inactive until
        // the count-up ends.
        dialog.SubscribeEventToTask(dialog.View.CloseEvent, _ => dialog.OnClose());
        CommonSeManager.Instance.PlayOpenEffect();
        return dialog;
    }

    TrainingProgramResultModel Result { get; init; } = null!;

    protected override void OnDidAppear() => ExecuteTaskLater(async () =>
    {
        await View.PlayAnimation(Result, GameData.Instance.IsHandsFreeMode);
        await CloseWhenHandsFree();
    });
}
