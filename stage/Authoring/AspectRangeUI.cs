namespace DALU2.Live;

/// <summary>
/// For authors of shows: the words that are sung, and how much more of the stage narrow and wide screens see, with lines around what all of them see.
/// </summary>
[Runs(Late = LateOrder.CameraManager)]
public sealed class AspectRangeUI : StageSingleton<AspectRangeUI>
{
    /// <summary>How much higher and wider than a picture of 16:9 pictures may become.</summary>
    public const float VerticalRatio = 4f / 3, HorizontalRatio = 1.21875f;

    [Authored] SceneObject _fullAspectLines = null!;
    [Authored] Text _lyricsText = null!;
    [Authored] float _lyricsTextFadeTime = .25f;
    [Authored] string _noLyricsMessage = "";

    /// <summary>Degrees: what the show wants, and what it was given for that.</summary>
    float usual, widened;

    public bool IsFullAspectRange { get; private set; }

    /// <summary>None for a song without words.</summary>
    public LyricsTimelineData? Lyrics { get; set; }

    /// <summary>As the author's preferences say.</summary>
    public void LoadSettings()
    {
        var wishes = LiveEditorSetting.LoadPreferences();
        UpdateView(wishes.DisplayAspectRangeUI, wishes.DisplayAspectRangeUILine, wishes.DisplayAspectRangeUILyrics);
    }

    public void UpdateView(bool fullAspectRange, bool showLine, bool showLyrics)
    {
        if (IsFullAspectRange && !fullAspectRange) LiveApplication.Instance.MainCamera.FieldOfView = usual;
        IsFullAspectRange = fullAspectRange;
        _fullAspectLines.Active = showLine;
        _lyricsText.Object.Active = showLyrics;
    }

    /// <summary>The show sets its lens anew with every shot.</summary>
    void Widen(Camera camera)
    {
        if (camera.FieldOfView != widened) usual = camera.FieldOfView;
        camera.FieldOfView = widened = MathF.Atan(MathF.Tan(usual * MathF.PI / 360) * VerticalRatio) * 360 / MathF.PI;
    }

    protected override void OnLateUpdate()
    {
        if (IsFullAspectRange) Widen(LiveApplication.Instance.MainCamera);
        float time = (float)LiveTimelineManager.Instance.SceneTime;
        var line = Lyrics?.Lyrics?.Find(line => time >= line.StartSeconds && time < line.EndSeconds);
        _lyricsText.Value = line?.Text ?? (Lyrics == null ? _noLyricsMessage : "");
        float alpha = line == null ? 1 : GetAlpha(time - line.StartSeconds, line.EndSeconds - line.StartSeconds, _lyricsTextFadeTime);
        _lyricsText.Color = _lyricsText.Color.WithAlpha(alpha);
    }

    /// <summary>Lines fade in and out, unless they are shorter than that takes.</summary>
    public static float GetAlpha(float time, float duration, float fade) => duration <= fade ? 1
        : time <= fade ? Math.Max(time / fade, 0) : Math.Clamp((duration - time) / fade, 0, 1);
}
