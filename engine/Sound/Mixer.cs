namespace Engine;

/// <summary>
/// Adds up all voices. It mixes ahead of what is heard; when the game asks for a change, the speakers return to the first frame
/// that isn't on its way yet and mixes anew from there, so that everything is heard at once.
/// </summary>
sealed class Mixer
{
    const int Block = 128;

    /// <summary>Frames in which music steps back beside speech, and returns: slowly, or it would pump between counts.</summary>
    const int StepBack = Sound.Rate / 16, Comeback = Sound.Rate * 6 / 5;

    readonly Lock gate = new();
    readonly List<Voice> voices = new(64);
    readonly Queue<Voice> idle = new(64);
    readonly Limiter limiter = new();
    float[] block = new float[Block * 2], next = new float[Block * 2];
    SoundCategory? music, speech;
    long begin;
    bool isTouched;

    public Mixer()
    {
        for (int i = 0; i < 64; i++) idle.Enqueue(new());
        Return(0);
    }

    public SoundClock Clock { get; } = new();

    /// <summary>The frame that is mixed next.</summary>
    public long Head { get; private set; }

    /// <summary>Something was asked for that only takes effect after <see cref="Return"/>.</summary>
    public bool IsTouched => Volatile.Read(ref isTouched);

    public bool IsIdle => voices.Count == 0;

    /// <summary>Called on the asking thread after each change.</summary>
    public Action Touched { get; set; } = static () => { };

    public void Touch()
    {
        Volatile.Write(ref isTouched, true);
        Touched();
    }

    /// <summary>From now on music steps back while a voice speaks.</summary>
    public void MakeRoom(SoundCategory? music, SoundCategory? speech)
    {
        lock (gate) (this.music, this.speech) = (music, speech);
        Touch();
    }

    /// <summary>A voice that waits until it may start.</summary>
    public Voice Add(Samples samples, long from, bool isLoop, SoundCategory category, Vector4 gain)
    {
        Voice? voice;
        lock (gate)
        {
            if (!idle.TryDequeue(out voice)) voice = new();
            voice.Id++;
            voice.Begin(samples, from, isLoop);
            (voice.Category, voice.Gain) = (category, gain);
            voices.Add(voice);
        }
        Touch();
        return voice;
    }

    public void Start(Voice voice)
    {
        voice.MayStart = true;
        Touch();
    }

    public void Stop(Voice voice, int release)
    {
        if (!voice.IsStopped) voice.Release = release;
        Touch();
    }

    public void StopAll()
    {
        lock (gate)
            foreach (var voice in voices) Stop(voice, 0);
    }

    public void Change(Voice voice, SoundCategory category, Vector4 gain)
    {
        lock (gate) (voice.Category, voice.Gain) = (category, gain);
        Touch();
    }

    /// <summary>Lets all that was asked for begin at a frame and goes on mixing from there.</summary>
    public void Return(long frame)
    {
        lock (gate)
        {
            Volatile.Write(ref isTouched, false);
            foreach (var voice in voices) voice.Apply(frame);
            Head = frame;
            begin = frame / Block * Block;
            Fill(next, begin);
            limiter.Return(begin / Block, next);
            Finish();
        }
    }

    /// <summary>The next frames of the sum, as interleaved stereo.</summary>
    public void Mix(Span<float> samples)
    {
        while (!samples.IsEmpty)
        {
            if (Head == begin + Block)
            {
                lock (gate)
                {
                    begin = Head;
                    Finish();
                }
            }
            int from = (int)(Head - begin) * 2, count = Math.Min(samples.Length, block.Length - from);
            block.AsSpan(from, count).CopyTo(samples);
            samples = samples[count..];
            Head += count / 2;
        }
    }

    /// <summary>Lets time pass unheard.</summary>
    public void Skip(int frames)
    {
        Head += frames;
        Volatile.Write(ref isTouched, true);
    }

    /// <summary>Sounds that end before this frame are over for good.</summary>
    public void Settle(long frame)
    {
        lock (gate)
        {
            for (int i = voices.Count - 1; i >= 0; i--)
            {
                var voice = voices[i];
                // It was told to start before it was decoded.
                if (voice.Start == Voice.Never && voice.MayStart && voice.IsReady) Volatile.Write(ref isTouched, true);
                if (voice.End > frame && !voice.HasFailed || voice.Start == Voice.Never && !voice.IsStopped && !voice.HasFailed) continue;
                voice.HasEnded = true;
                // The music is still on its way back.
                if (voice.Category == speech && !voice.HasFailed && voice.End + Comeback > frame) continue;
                voices.RemoveAt(i);
                idle.Enqueue(voice);
            }
        }
    }

    /// <summary>The block that was mixed ahead becomes the current one.</summary>
    void Finish()
    {
        (block, next) = (next, block);
        Fill(next, begin + Block);
        limiter.Apply(begin / Block, block, next);
    }

    void Fill(float[] samples, long from)
    {
        samples.AsSpan().Clear();
        foreach (var voice in voices)
            if (voice.Category == music) voice.Mix(from, samples);
        float besideSpeech = music == null || speech == null ? 1 : Sound.MusicBesideSpeech(music.Volume, speech.Volume);
        for (int i = 0; i < samples.Length && besideSpeech < 1; i += 2)
        {
            float gain = float.Lerp(1, besideSpeech, SpeechAt(from + i / 2));
            samples[i] *= gain;
            samples[i + 1] *= gain;
        }
        foreach (var voice in voices)
            if (voice.Category != music) voice.Mix(from, samples);
    }

    /// <summary>How much room speech takes at a frame, 0 to 1.</summary>
    float SpeechAt(long frame)
    {
        float room = 0;
        foreach (var voice in voices)
            if (voice.Category == speech && voice.Start != Voice.Never)
                room = Math.Max(room, Math.Min((frame - voice.Start) / (float)StepBack, (voice.End + Comeback - frame) / (float)Comeback));
        return Math.Min(room, 1);
    }
}
