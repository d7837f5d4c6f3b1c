/*
 * The player edits a draft, and gameData stays untouched until he decides. Every choice goes
 * through Change, which applies it to the draft and then lets CheckInvalid enable or disable the
 * decide button. CopyChart is used in both directions: into the draft on construction and back in
 * OnDecide.
 */
namespace Vemlo;

/// <summary>
/// The training chart: how hard, how often and what for. Deciding is only possible while the choices leave something to train; a menu that
/// was drawn before stays as it is.
/// </summary>
public sealed class TrainingMenuDialogPresenter : AudibleDialogPresenter<TrainingMenuDialogView>
{
    readonly GameData gameData;
    /// <summary>Holds the choices until they are decided.</summary>
    readonly GameData draft = new();

    TrainingMenuDialogPresenter(GameData gameData)
    {
        this.gameData = gameData;
        CopyChart(gameData, draft);
    }

    /// <summary>The player has decided; also without a change.</summary>
    public bool IsTrainingChartEdited { get; private set; }

    public static async Task<TrainingMenuDialogPresenter> LoadAsync(GameData gameData)
    {
        var dialog = new TrainingMenuDialogPresenter(gameData);
        await dialog.LoadViewAsync();
        dialog.View.Initialize(gameData);
        dialog.Subscribe();
        // The stored chart may itself leave nothing to train, so the button is set before the
        // first choice.
        dialog.CheckInvalid();
        return dialog;
    }

    void Subscribe()
    {
        SubscribeEventToTask(View.CancelEvent, _ => OnClose());
        SubscribeEventToTask(View.DecideEvent, _ => OnDecide());
        // Changing the page alters no choice, so this goes without Change and its check.
        SubscribeEventToTask(View.SwitchTabMenuEvent, index =>
        {
            CommonSeManager.Instance.PlayOk3Effect();
            View.SwitchTabMenu(index);
        });
        SubscribeEventToTask(View.SwitchTrainingDifficultyEvent, index => Change(() =>
        {
            draft.TrainingDifficulty = (TrainingDifficulty)index;
            View.SwitchTrainingDifficulty(index);
        }));
        SubscribeEventToTask(View.SwitchExerciseFrequencyEvent, index => Change(() =>
        {
            draft.ExerciseFrequency = (ExerciseFrequency)index;
            View.SwitchExerciseFrequency(index);
        }));
        SubscribeEventToTask(View.SwitchPartDifficultyEvent, choice => Change(() =>
        {
            draft.SetBodyPartsDifficulty(choice.Part, (TrainingPartDifficulty)choice.Index);
            View.SwitchPartDifficulty(choice.Part, choice.Index);
        }));
        // The view needs no call here, as the toggle already shows the state it reports.
        SubscribeEventToTask(View.SwitchSmallRoomEvent, isOn => Change(() =>
            draft.SmallRoomMode = isOn ? TrainingChartSmallRoomMode.On : TrainingChartSmallRoomMode.Off));
    }

    /// <summary>
    /// The choice must be applied before the check, because CheckInvalid reads the draft.
    /// </summary>
    void Change(Action apply)
    {
        CommonSeManager.Instance.PlayOk3Effect();
        apply();
        CheckInvalid();
    }

    /// <summary>
    /// Asks for what the frequency will draw from: None needs trainings, All needs exercises, and
    /// anything between needs both. With trainings but no exercises left, None can be decided,
    /// while All and the steps between can't.
    /// </summary>
    void CheckInvalid()
    {
        bool hasTrainings = TrainingModel.GetTrainingAnimationByDifficultyAndSmallRoomMode(draft).Any(),
            hasExercises = TrainingModel.GetExerciseAnimationByDifficultyAndSmallRoomMode(draft).Any();
        View.SetActiveDecide(draft.ExerciseFrequency switch
        {
            ExerciseFrequency.None => hasTrainings,
            ExerciseFrequency.All => hasExercises,
            _ => hasTrainings && hasExercises,
        });
    }

    void OnDecide()
    {
        CommonSeManager.Instance.PlayOk2Effect();
        CopyChart(draft, gameData);
        gameData.Save();
        IsTrainingChartEdited = true;
        Close();
    }

    /// <summary>
    /// Copies the choices of this dialog and nothing else of GameData. A new choice must be added
    /// here too, or it is neither shown to the check at opening nor kept on deciding.
    /// </summary>
    static void CopyChart(GameData from, GameData to)
    {
        (to.TrainingDifficulty, to.ExerciseFrequency, to.SmallRoomMode) = (from.TrainingDifficulty, from.ExerciseFrequency, from.SmallRoomMode);
        // Counts through the enum, so the parts from Arm to Trunk must have consecutive values.
        for (var part = TrainingProgramBodyParts.Arm; part <= TrainingProgramBodyParts.Trunk; part++)
            to.SetBodyPartsDifficulty(part, from.GetBodyPartsDifficulty(part));
    }
}
