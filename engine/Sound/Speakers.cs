using SDL;

namespace Engine;

/// <summary>
/// Brings the mix to the player's device. A thread of its own keeps a good tenth of a second queued, more than a garbage collection can
/// hold it up; the device takes it without asking us. Where there is no device, or it is lost, time goes on silently.
/// </summary>
sealed unsafe class Speakers
{
    const int Ahead = Sound.Rate / 8, AtOnce = 2048, Part = 256, SecondsBetweenTries = 3;
    /// <summary>What the device takes at once. With half as much the music has holes where four processors also draw the picture.</summary>
    const int DeviceFrames = 1024;
    readonly Mixer mixer;
    readonly TimeProvider watch;
    readonly AutoResetEvent wakes = new(false);
    readonly Thread feeder;
    readonly float[] part = new float[Part * 2];
    SDL_AudioStream* device;
    volatile bool isClosing;
    // How loud it was at the frame from which on it fades to or from silence.
    float fadeFrom = 1;
    long fadeBegin;
    bool isFadedOut;
    // The frames that the device has taken, and when we last looked.
    long taken, lastLook, lastTaking, nextSearch, nextTry;
    int devicesThatFailed;
    /// <summary>Milliseconds until the next look at the device: few while it is about to take a buffer, more when it has just done so.</summary>
    int pause;

    public Speakers(Mixer mixer, TimeProvider watch)
    {
        (this.mixer, this.watch, mixer.Clock.Watch) = (mixer, watch, watch);
        SDL3.SDL_SetHint(SDL3.SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, DeviceFrames.ToString());
        if (!SDL3.SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO)) Log.Warning($"There is no sound: {SDL3.SDL_GetError()}");
        mixer.Touched = () => wakes.Set();
        taken = mixer.Head;
        mixer.Clock.Run(taken);
        feeder = new(Feed) { Name = "sound", IsBackground = true, Priority = ThreadPriority.Highest };
        feeder.Start();
    }

    public bool IsSilent { private get; set; }

    public void Close()
    {
        isClosing = true;
        wakes.Set();
        feeder.Join();
        mixer.Touched = static () => { };
        SDL3.SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }

    void Feed()
    {
        while (!isClosing)
        {
            long now = watch.GetTimestamp();
            try
            {
                if (now >= nextSearch) SearchDevice(now);
                if (device != null) Play(); else PassTime();
            }
            catch (Exception e)
            {
                // No training stops because a sound is missing.
                Log.Error("The sound failed for a moment.", e);
                pause = 1000;
            }
            lastLook = now;
            wakes.WaitOne(pause);
        }
        if (device != null) SDL3.SDL_DestroyAudioStream(device);
    }

    void SearchDevice(long now)
    {
        nextSearch = now + watch.TimestampFrequency;
        using var list = SDL3.SDL_GetAudioPlaybackDevices();
        // The dummy device keeps no proper time.
        int devices = SDL3.SDL_GetCurrentAudioDriver() == "dummy" ? 0 : list?.Count ?? 0;
        if (device == null)
        {
            // When a computer has just been woken, its sound may take some seconds longer than the game.
            if (devices > 0 && (devices != devicesThatFailed || now >= nextTry)) Open(now);
            devicesThatFailed = device == null ? devices : 0;
        }
        else if (devices == 0 || now - lastTaking > watch.TimestampFrequency * 2)
        {
            Log.Info("The sound device is gone.");
            SDL3.SDL_DestroyAudioStream(device);
            device = null;
            mixer.Clock.Run(mixer.Clock.Now);
        }
    }

    void Open(long now)
    {
        nextTry = now + watch.TimestampFrequency * SecondsBetweenTries;
        var format = new SDL_AudioSpec { format = SDL3.SDL_AUDIO_F32, channels = 2, freq = Sound.Rate };
        device = SDL3.SDL_OpenAudioDeviceStream(SDL3.SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, null, 0);
        if (device == null) return;
        PassTime();
        mixer.Return(taken);
        lastTaking = now;
        SDL3.SDL_ResumeAudioStreamDevice(device);
    }

    /// <summary>Without a device the clock tells how much would have been heard.</summary>
    void PassTime()
    {
        taken = Math.Max(taken, (long)mixer.Clock.Now);
        if (mixer.IsTouched) mixer.Return(taken);
        mixer.Settle(taken);
        pause = 5;
    }

    void Play()
    {
        pause = mixer.IsIdle ? 10 : 1;
        Look();
        if (mixer.IsTouched || IsSilent != isFadedOut)
        {
            // What is queued is old now. The device waits for this lock, so only the next moments are mixed inside.
            SDL3.SDL_LockAudioStream(device);
            try
            {
                Look();
                if (IsSilent != isFadedOut) (fadeFrom, fadeBegin, isFadedOut) = (LoudnessAt(taken), taken, IsSilent);
                GoOnFrom(taken);
            }
            finally
            {
                SDL3.SDL_UnlockAudioStream(device);
            }
        }
        Put((int)(taken + Ahead - mixer.Head));
    }

    void GoOnFrom(long frame)
    {
        SDL3.SDL_ClearAudioStream(device);
        mixer.Return(frame);
        Put(AtOnce);
    }

    void Put(int frames)
    {
        for (; frames > 0; frames -= Part)
        {
            long frame = mixer.Head;
            mixer.Mix(part);
            if (isFadedOut || frame < fadeBegin + Ahead)
                for (int i = 0; i < part.Length; i++) part[i] *= LoudnessAt(frame + i / 2);
            fixed (float* samples = part) SDL3.SDL_PutAudioStreamData(device, (nint)samples, part.Length * sizeof(float));
        }
    }

    float LoudnessAt(long frame) => Math.Clamp(fadeFrom + (frame - fadeBegin) / (float)(isFadedOut ? -Ahead : Ahead), 0, 1);

    /// <summary>Sees whether the device has taken a buffer. The one before it has been heard by then, so the new one begins.</summary>
    void Look()
    {
        long now = watch.GetTimestamp(), seen = mixer.Head - SDL3.SDL_GetAudioStreamQueued(device) / (2 * sizeof(float)), begins = taken;
        if (seen > taken) (taken, lastTaking) = (seen, now);
        if (mixer.Clock.Now - begins > Ahead)
        {
            // The device stands still, or did. The game does not, so what is missed is left out.
            taken = (long)mixer.Clock.Now;
            GoOnFrom(taken);
        }
        else if (taken > begins && now - lastLook < watch.TimestampFrequency / 250)
        {
            // It happened between the last look and this one; were that longer ago, it would tell nothing.
            mixer.Clock.See((now + lastLook) / 2, begins);
            pause = 8;
        }
        mixer.Settle(taken);
    }
}
