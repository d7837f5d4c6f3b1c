namespace Engine;

/// <summary>
/// Everything that is heard. Until <see cref="Open"/> is called, sound keeps step with the frames and is silent, as tests and tools
/// want it.
/// </summary>
public static class Sound
{
    /// <summary>Frames a second of everything that is mixed.</summary>
    public const int Rate = 48_000;

    internal static readonly Mixer Mixer = new();

    static readonly Dictionary<string, SoundCategory> Categories = [];
    static Speakers? speakers;
    static Recording? recording;
    static string[]? known;
    static double owed;

    /// <summary>Lets everything go on without being heard. It fades away and comes back.</summary>
    public static bool IsSilent
    {
        set
        {
            if (speakers != null) speakers.IsSilent = value;
        }
    }

    /// <summary>How far music steps back while a voice speaks: no further than it takes to understand it at these volumes.</summary>
    public static float MusicBesideSpeech(float musicVolume, float speechVolume) => Math.Clamp(.23f * speechVolume / Math.Max(musicVolume, .01f), .2f, .7f);

    /// <summary>Sends everything to the player's speakers from now on; without any, it goes on silently in real time.</summary>
    /// <param name="watch">Keeps the device's time, if that isn't everybody's.</param>
    public static void Open(TimeProvider? watch = null) => speakers ??= new(Mixer, watch ?? TimeProvider.System);

    /// <summary>It is silent from now on; what plays goes on in step with the frames.</summary>
    public static void Detach()
    {
        speakers?.Close();
        speakers = null;
    }

    /// <summary>Everything is as before the first sound: nothing plays, the speakers are closed, and no category is set.</summary>
    public static void Close()
    {
        Detach();
        known = null;
        Mixer.MakeRoom(null, null);
        Mixer.StopAll();
        foreach (var category in Categories.Values) category.Volume = 1;
    }

    /// <summary>Keeps what is heard in the coming frames.</summary>
    public static Recording Record() => recording = new();

    internal static void End(Recording ended)
    {
        if (recording == ended) recording = null;
    }

    /// <summary>From now on only these categories exist.</summary>
    public static void SetUp(SoundSetup setup)
    {
        known = setup.Categories;
        Mixer.MakeRoom(setup.Music == null ? null : Category(setup.Music), setup.Speech == null ? null : Category(setup.Speech));
    }

    /// <exception cref="KeyNotFoundException">The game's setup has no such category.</exception>
    public static SoundCategory Category(string name)
    {
        if (Categories.TryGetValue(name, out var category)) return category;
        if (known?.Contains(name) == false) throw new KeyNotFoundException($"There is no sound category \"{name}\".");
        return Categories[name] = new(name);
    }

    /// <summary>A part of the frame: as much sound as time has passed, whether the game counts it or not.</summary>
    internal static void Advance()
    {
        if (speakers != null) return;
        if (Mixer.IsTouched) Mixer.Return(Mixer.Head);
        owed += (Time.Delta + Time.Lost) * (double)Rate;
        int frames = (int)owed;
        owed -= frames;
        if (recording != null) Mixer.Mix(recording.Next(frames)); else Mixer.Skip(frames);
        Mixer.Settle(Mixer.Head);
        Mixer.Clock.Hold(Mixer.Head);
    }
}
