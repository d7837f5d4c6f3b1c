/*
 * Shows the home page and reports its buttons as events. Initialize hides the object and fills it;
 * the presenter later activates it and calls Enter. Fill writes date, counts, rank and goal,
 * chooses the training control for the menu state, and notes the day it was filled for. OnUpdate
 * compares that day with the clock and raises NewDayEvent until the presenter calls Fill again.
 */
using System.Globalization;

namespace Vemlo;

[TemplatePath("UI/Templates/HomeView")]
public sealed class HomeView : TrainingRootNavigatedView
{
    /// <summary>Brings in everything around the instructor.</summary>
    [Authored] Animator _animator = null!;
    [Authored] ButtonView _trainingButton = null!;
    [Authored] SceneObject _todayTrainingStartLabel = null!;
    [Authored] ButtonView _trainingContinueButton = null!;
    [Authored] ButtonView _trainingResultButton = null!;
    /// <summary>
    /// A plain scene object and no button: once the day is finished there is nothing to press.
    /// </summary>
    [Authored] SceneObject _trainingCompleteButton = null!;
    [Authored] ButtonView _shopButton = null!;
    [Authored] ButtonView _recordButton = null!;
    [Authored] ButtonView _musicAppConnectButton = null!;
    [Authored] ButtonView _goalSettingButton = null!;
    [Authored] Text _dateYear = null!;
    [Authored] Text _dateMonthDay = null!;
    [Authored] Text _trainingDayCount = null!;
    [Authored] Text _muscleRank = null!;
    [Authored] Image _rankGauge = null!;
    [Authored] Text _name = null!;
    [Authored] Text _message = null!;
    [Authored] Text _goalText = null!;
    readonly Subject<Unit> newDaySubject = new();
    /// <summary>The day of the game that the page tells of.</summary>
    DateTime day;

    /// <summary>
    /// The three buttons aren't told apart here, because the presenter asks for the menu state anew
    /// at each click.
    /// </summary>
    public Observable<Unit> TrainingEvent => Observable.Merge(
        _trainingButton.OnClickObservable, _trainingContinueButton.OnClickObservable, _trainingResultButton.OnClickObservable);

    public Observable<Unit> ShopEvent => _shopButton.OnClickObservable;
    public Observable<Unit> RecordEvent => _recordButton.OnClickObservable;
    public Observable<Unit> MusicAppConnectEvent => _musicAppConnectButton.OnClickObservable;
    public Observable<Unit> GoalSettingEvent => _goalSettingButton.OnClickObservable;

    /// <summary>In each frame in which the page tells of another day than today.</summary>
    public Observable<Unit> NewDayEvent => newDaySubject;

    public static async Task<HomeView> LoadAsync() =>
        await InstantiateWithTemplateAsync<HomeView>() ?? throw new AssetLoadFailedException("The home page has no view.");

    /// <summary>Fills the page and hides it until its turn.</summary>
    public void Initialize(int trainingDayCount, TrainingMenu.MenuState menuState, MuscleRankModel muscleRankModel, string goalText)
    {
        Object.Active = false;
        Fill(trainingDayCount, menuState, muscleRankModel, goalText);
    }

    public void Fill(int trainingDayCount, TrainingMenu.MenuState menuState, MuscleRankModel muscleRankModel, string goalText)
    {
        // Read once, so that the date shown and the day kept for comparison come from the same
        // moment.
        var today = WallClock.Now;
        // Kept in the normalised form that OnUpdate compares with; the date on the page is the
        // clock's own.
        day = GameDataUtil.NormalizeDateTime(today);
        _dateYear.Value = today.Year.ToString(CultureInfo.InvariantCulture);
        // Without leading zeros: 5 March reads 3.5.
        _dateMonthDay.Value = string.Create(CultureInfo.InvariantCulture, $"{today.Month}.{today.Day}");
        _trainingDayCount.Value = trainingDayCount.ToString(CultureInfo.InvariantCulture);
        _muscleRank.Value = muscleRankModel.MuscleRankId.ToString(CultureInfo.InvariantCulture);
        _rankGauge.FillAmount = muscleRankModel.NextRankProgress;
        SetGoalText(goalText);
        ShowState(menuState);
        // An empty link hides the button to the companion game.
        ShowCompanion(BrowserUtil.CompanionUrl != "");
    }

    protected override void OnUpdate()
    {
        // Compares for inequality, so a clock that is set back to an earlier day raises the event
        // too.
        if (GameDataUtil.NormalizeDateTime(WallClock.Now) != day) newDaySubject.OnNext(Unit.Default);
    }

    /// <summary>Without a companion game its neighbours share the room.</summary>
    void ShowCompanion(bool isThere)
    {
        _musicAppConnectButton.Object.Active = isThere;
        if (isThere) return;
        // Gives the record and shop buttons a fixed size once the third button is gone.
        foreach (var button in (ButtonView[])[_recordButton, _shopButton])
            ((RectTransform)button.Transform).SizeDelta = new(196, 104);
    }

    void ShowState(TrainingMenu.MenuState state)
    {
        // The four states exclude each other, so at most one control is visible. Started, for
        // example, hides the start button with its label and shows only the continue button.
        _trainingButton.Object.Active = _todayTrainingStartLabel.Active = state == TrainingMenu.MenuState.None;
        _trainingContinueButton.Object.Active = state == TrainingMenu.MenuState.Started;
        _trainingResultButton.Object.Active = state == TrainingMenu.MenuState.Result;
        _trainingCompleteButton.Active = state == TrainingMenu.MenuState.Finished;
    }

    public void SetTalk(string name, string message) => (_name.Value, _message.Value) = (name, message);

    /// <summary>Leaves the stage to the instructor.</summary>
    public void MakeRoom() => AnimatorExitNotifier.PlayAsync(_animator, "HomeView_start").Forget();

    /// <summary>
    /// Starts the animation without waiting for its end. ShowCharacter activates the object first,
    /// since Initialize left it inactive and an animator doesn't run on an inactive object.
    /// </summary>
    public void Enter() => AnimatorExitNotifier.PlayAsync(_animator, "HomeView_appear").Forget();

    public void SetGoalText(string goalText) => _goalText.Value = goalText;
}
