/*
 * Reports the player's choices as indexes and shows those that the presenter hands back. Tab bars
 * and buttons offer observables themselves, while the slider and the toggle are passed on through
 * subjects. Two indexes are converted here: the slider runs against the order of
 * ExerciseFrequency, and the tab bars of the body parts are counted from Arm.
 */
namespace Vemlo;

[TemplatePath("UI/Templates/Training/TrainingMenuDialogView")]
public sealed class TrainingMenuDialogView : DialogView
{
    /// <summary>At the left end of the slider everything is exercise.</summary>
    const int MostFrequent = (int)ExerciseFrequency.All;

    [Authored] ButtonView _decideButton = null!;
    [Authored] ButtonView _cancelButton = null!;
    [Authored] TabBar _tabMenuTabBar = null!;
    [Authored] SceneObject _stressRoot = null!;
    [Authored] SceneObject _optionRoot = null!;
    [Authored] TabBar _trainingDifficultyTabBar = null!;
    /// <summary>Arms, legs, belly, back and trunk.</summary>
    [Authored] TabBar[] _partTabBars = [];
    [Authored] Slider _exerciseSlider = null!;
    /// <summary>One for each place of the slider.</summary>
    [Authored] SceneObject[] _exerciseTexts = [];
    [Authored] Toggle _smallRoomToggle = null!;
    readonly Subject<int> exerciseFrequencySubject = new();
    readonly Subject<bool> smallRoomSubject = new();

    public Observable<Unit> DecideEvent => _decideButton.OnClickObservable;
    public Observable<Unit> CancelEvent => _cancelButton.OnClickObservable;
    public Observable<int> SwitchTabMenuEvent => _tabMenuTabBar.OnClickObservable;
    public Observable<int> SwitchTrainingDifficultyEvent => _trainingDifficultyTabBar.OnClickObservable;
    public Observable<int> SwitchExerciseFrequencyEvent => exerciseFrequencySubject;
    public Observable<bool> SwitchSmallRoomEvent => smallRoomSubject;

    /// <summary>
    /// The place of a bar in the array tells its part, so the array must keep the order of the
    /// enum. A click on tab 2 of the second bar gives (Arm + 1, 2).
    /// </summary>
    public Observable<(TrainingProgramBodyParts Part, int Index)> SwitchPartDifficultyEvent =>
        Observable.Merge(_partTabBars.Select((bar, i) => bar.OnClickObservable.Select(index => (TrainingProgramBodyParts.Arm + i, index))).ToArray());

    /// <summary>
    /// Slider and toggle get their stored values before their handlers are added, so that filling
    /// the view isn't reported as a choice. Call it once: a second call would add the handlers
    /// again, and each change would be reported twice.
    /// </summary>
    public void Initialize(GameData gameData)
    {
        _tabMenuTabBar.Initialize(0);
        SwitchTabMenu(0);
        _trainingDifficultyTabBar.Initialize((int)gameData.TrainingDifficulty);
        for (int i = 0; i < _partTabBars.Length; i++)
            _partTabBars[i].Initialize((int)gameData.GetBodyPartsDifficulty(TrainingProgramBodyParts.Arm + i));
        SwitchExerciseFrequency((int)gameData.ExerciseFrequency);
        // Undoes the mirroring of SwitchExerciseFrequency, so that subscribers get the enum's
        // value and not the slider's place.
        _exerciseSlider.Changed += value => exerciseFrequencySubject.OnNext((int)(MostFrequent - value));
        _smallRoomToggle.SetSilently(gameData.SmallRoomMode == TrainingChartSmallRoomMode.On);
        _smallRoomToggle.Changed += smallRoomSubject.OnNext;
    }

    /// <summary>
    /// Index 0 shows the stress page and any other index the options, so exactly one of the two is
    /// active.
    /// </summary>
    public void SwitchTabMenu(int index)
    {
        _tabMenuTabBar.ChangeFocus(index);
        (_stressRoot.Active, _optionRoot.Active) = (index == 0, index != 0);
    }

    public void SwitchTrainingDifficulty(int index) => _trainingDifficultyTabBar.ChangeFocus(index);

    /// <summary>
    /// Mirrors the index: All lands on place 0, and index 0 on place MostFrequent. The text with
    /// the same place is shown and the others are hidden. The slider is set silently, as this also
    /// runs in answer to its own change.
    /// </summary>
    public void SwitchExerciseFrequency(int index)
    {
        _exerciseSlider.SetSilently(MostFrequent - index);
        for (int i = 0; i < _exerciseTexts.Length; i++) _exerciseTexts[i].Active = i == MostFrequent - index;
    }

    /// <summary>
    /// The distance from Arm is the bar's place, the reverse of what SwitchPartDifficultyEvent
    /// adds.
    /// </summary>
    public void SwitchPartDifficulty(TrainingProgramBodyParts part, int index) =>
        _partTabBars[part - TrainingProgramBodyParts.Arm].ChangeFocus(index);

    public void SetActiveDecide(bool active) => _decideButton.IsInteractable = active;
}
