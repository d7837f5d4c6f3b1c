using System.Globalization;

namespace Vemlo;

/// <summary>What is drawn over the stage while a program plays: the exercise, the times, the beat.</summary>
[TemplatePath("UI/Templates/TrainingPlayView")]
public sealed class TrainingPlayView : TrainingRootNavigatedView
{
    const float BeatFadeSeconds = .2f;

    /// <summary>Bars grow in invisible steps, so that they aren't drawn anew for every picture.</summary>
    const float BarSteps = 400;

    /// <summary>From here on each second ticks.</summary>
    const int TickingSeconds = 6;

    [Authored] TrainingTimelineManager _timelineManager = null!;
    [Authored] Group _finishAnimation = null!;
    [Authored] Text _trainingName = null!;
    [Authored] Text _time = null!;
    [Authored] Image _timeBar = null!;
    [Authored] ButtonView _settingButton = null!;
    [Authored] Text _totalTime = null!;
    [Authored] Image _totalTimeBar = null!;
    [Authored] Group _rhythmIconRoot = null!;
    [Authored] Group _rhythmIconClaped = null!;
    [Authored] Group _rhythmIconNotClaped = null!;
    [Authored] Group _allTimeBarRoot = null!;
    [Authored] Group _trainingTimeBarRoot = null!;
    [Authored] Group _trainingNameRoot = null!;
    /// <summary>Says that the picture stands still on purpose.</summary>
    [Authored] SceneObject _paused = null!;
    /// <summary>All of it but the end.</summary>
    [Authored] SceneObject _uiRoot = null!;
    /// <summary>Covers the screen, below everything else.</summary>
    [Authored] ButtonView _tapScreenTrigger = null!;
    bool isStretch;
    int? shownSeconds;
    (int Elapsed, int Total)? shownTotal;

    /// <summary>What happens in the program. Without it all movements end, and nothing lies over the stage.</summary>
    public TrainingTimelineManager? Timeline => _timelineManager.Alive();

    public Observable<Unit> SettingEvent => _settingButton.OnClickObservable;

    /// <summary>At the press, not at the release.</summary>
    public Observable<Unit> TapEvent => _tapScreenTrigger.OnPointerDownObservable;

    public static async Task<TrainingPlayView> LoadAsync() =>
        await InstantiateWithTemplateAsync<TrainingPlayView>() ?? throw new AssetLoadFailedException("The training has no view.");

    public void Initialize(bool isStretch)
    {
        Initialize();
        this.isStretch = isStretch;
        _rhythmIconRoot.Alpha = isStretch ? 0 : 1;
        SetActiveTapScreen(false);
        _timelineManager.TrainingModelEvent.Subscribe(UpdateTrainingName);
        _timelineManager.TrainingDemoEvent.Subscribe(isDemo =>
        {
            if (isDemo) HideTrainingUI(); else ShowTrainingUI();
        });
    }

    public void SetActiveTapScreen(bool enable) => _tapScreenTrigger.Object.Active = enable;

    public void ShowPaused(bool isPaused) => _paused.Active = isPaused;

    public void SetActiveUi(bool active) => _uiRoot.Active = active;

    public void UpdateTrainingName(TrainingModel trainingModel) => _trainingName.Value = trainingModel.Name;

    /// <summary>The time that is left, and how much of it has passed. The last seconds tick.</summary>
    public void ShowTrainingTime(float currentTime, float totalTime)
    {
        Fill(_timeBar, currentTime, totalTime);
        int seconds = Math.Max((int)MathF.Ceiling(totalTime - currentTime), 0);
        if (seconds == shownSeconds) return;
        bool isTicking = !isStretch && seconds < TickingSeconds;
        _time.Paint = isTicking ? "coral" : "ink";
        if (isTicking && shownSeconds != null) Tick();
        shownSeconds = seconds;
        _time.Value = Format(seconds);
    }

    void Tick()
    {
        MusicGameSeManager.Instance.PlayCountEffect();
        Tween.Run(_time, 1.1f, 1, .3f, Ease.OutQuad, scale => _time.Transform.LocalScale = new(scale));
    }

    /// <summary>The time that has passed of the whole program.</summary>
    public void ShowTotalTime(float currentTime, float totalTime)
    {
        // The clock goes on a little after the song's end.
        currentTime = MathF.Min(currentTime, totalTime);
        Fill(_totalTimeBar, currentTime, totalTime);
        var seconds = ((int)currentTime, (int)totalTime);
        if (seconds == shownTotal) return;
        shownTotal = seconds;
        _totalTime.Value = $"{Format((int)currentTime)} / {Format((int)totalTime)}";
    }

    /// <summary>The light goes on with each beat and has faded when its time is over.</summary>
    /// <param name="sinceBeat">Seconds.</param>
    /// <param name="duration">0 lets it shine on.</param>
    public void ShowBeat(float sinceBeat, float duration)
    {
        float fade = Math.Min(BeatFadeSeconds, duration);
        float dark = fade > 0 ? Ease.OutQuad.At(Math.Clamp((sinceBeat - duration + fade) / fade, 0, 1)) : 0;
        (_rhythmIconClaped.Alpha, _rhythmIconNotClaped.Alpha) = (1 - dark, dark);
    }

    public async Task ShowFinishAnimationAsync()
    {
        _finishAnimation.Object.Active = true;
        await Fade(_finishAnimation, 0, 1);
        await Frames.Delay(1);
        await Fade(_finishAnimation, 1, 0);
        _finishAnimation.Object.Active = false;
    }

    /// <summary>The name stands where the demonstration showed it, so it alone doesn't fade.</summary>
    void ShowTrainingUI()
    {
        _trainingNameRoot.Alpha = 1;
        foreach (var part in new[] { _rhythmIconRoot, _allTimeBarRoot, _trainingTimeBarRoot }) Fade(part, 0, 1);
    }

    void HideTrainingUI() => _trainingNameRoot.Alpha = _rhythmIconRoot.Alpha = _allTimeBarRoot.Alpha = _trainingTimeBarRoot.Alpha = 0;

    static Tween Fade(Group part, float from, float to)
    {
        part.Alpha = from;
        return Tween.Run(part, from, to, .5f, Ease.OutQuad, alpha => part.Alpha = alpha);
    }

    static void Fill(Image bar, float part, float whole) => bar.FillAmount = MathF.Round(part / whole * BarSteps) / BarSteps;

    static string Format(int seconds) => string.Create(CultureInfo.InvariantCulture, $"{seconds / 60 % 60:00}:{seconds % 60:00}");
}
