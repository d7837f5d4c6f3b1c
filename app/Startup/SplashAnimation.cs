namespace Vemlo;

/// <summary>The scene that follows the splash.</summary>
public sealed class SplashSetting : DataAsset
{
    [Authored] public string SceneName = "";
    /// <summary>Large pictures of that scene, which get ready meanwhile.</summary>
    [Authored] public Picture[] Coming = [];
}

/// <summary>Makes its object one picture of the splash. Times are seconds, fades not counted.</summary>
public sealed class SplashEntry : Component
{
    [Authored] public float Duration;
    [Authored] public Color Background = Color.White;
    [Authored] public bool FadeIn, FadeOut;
    /// <summary>Can't be skipped by a tap; others can after <see cref="ImportantSeconds"/>.</summary>
    [Authored] public bool Important;
    [Authored] public float ImportantSeconds;
    /// <summary>Plays the splash's sound with this picture.</summary>
    [Authored] public bool Audio;
    /// <summary>Names a film that ships with the game. The screen shows it in place of its own picture; it stands still during the fades.</summary>
    [Authored] public string Film = "";
    /// <summary>Only a film needs it.</summary>
    [Authored] Image? _screen;

    PictureFilm? film;
    int round = -1;

    public float Alpha { set => Object.GetOrAdd<Group>().Alpha = value; }

    protected override void OnCreated()
    {
        if (Resources.Load<byte[]>(Film) is not { } file) return;
        film = new(file, Film);
        film.Show(0);
        _screen!.Texture = film.Texture;
    }

    /// <summary>Goes to a second of it. A film that is over by then begins anew.</summary>
    /// <returns>Whether it has begun since the last call.</returns>
    public bool Play(float time)
    {
        int before = round;
        (round, int picture) = film == null ? (0, 0) : Math.DivRem((int)(time * PictureFilm.Framerate), film.Count);
        film?.Show(picture);
        return round != before;
    }

    public void ShowLastPicture() => film?.Show(film.Count - 1);

    protected override void OnDestroyed() => film?.Dispose();
}

/// <summary>Shows the splash's pictures one after the other and then loads the next scene in place of this one.</summary>
public sealed class SplashAnimation : Component
{
    const float FadeTime = .2f;

    [Authored] Graphic _background = null!;
    SplashSetting setting = null!;
    SplashEntry[] entries = [];
    int step;
    float time;
    /// <summary>Kept until the next scene uses them.</summary>
    Task<object>[] coming = [];

    /// <summary>Until its last picture stands.</summary>
    public bool IsMoving { get; private set; } = true;

    protected override void OnEnabled()
    {
        setting = Resources.Load<SplashSetting>("SplashSetting") ?? throw new FileNotFoundException("There is no \"SplashSetting\".");
        entries = [.. Object.FindAll<SplashEntry>()];
        foreach (var entry in entries) entry.Alpha = 0;
        coming = [.. setting.Coming.Select(picture => picture.PrepareAsync())];
    }

    protected override void OnUpdate()
    {
        // Everything gets ready meanwhile, which must not make it longer.
        time += Time.Delta + Time.Lost;
        float t = time;
        for (; step < entries.Length; step++)
        {
            var entry = entries[step];
            if (entry.FadeIn && t < FadeTime)
            {
                entry.Alpha = t / FadeTime;
                _background.Color = Color.Lerp(_background.Color, entry.Background, t / FadeTime);
                return;
            }
            if (entry.FadeIn) t -= FadeTime;
            if (t < entry.Duration)
            {
                Show(entry, t);
                return;
            }
            t -= entry.Duration;
            if (entry.FadeOut && t < FadeTime)
            {
                entry.Alpha = 1 - t / FadeTime;
                return;
            }
            if (entry.FadeOut) t -= FadeTime;
            // The last picture stays until the next scene stands, unless it fades.
            if (entry.FadeOut || entry != entries[^1]) entry.Alpha = 0;
            // What is left of the time belongs to the next picture.
            time = t;
        }
        Enabled = IsMoving = false;
        Scene.LoadAloneAsync(setting.SceneName).Forget();
    }

    void Show(SplashEntry entry, float t)
    {
        if (!entry.Important && t >= entry.ImportantSeconds && Input.WasPressed)
        {
            time += entry.Duration - t;
            entry.ShowLastPicture();
            return;
        }
        entry.Alpha = 1;
        _background.Color = entry.Background;
        IsMoving = entry != entries[^1];
        if (entry.Play(t) && entry.Audio) OneshotSeManager.Instance.PlaySplashSE().Forget();
    }
}
