using System.Runtime.Intrinsics;

namespace Engine;

/// <summary>
/// One sound on its way through the mixer. What the game asks for is noted here and takes effect at one frame for all voices; from then
/// on a voice is a function of the frame alone, so that what was mixed too early can be mixed anew.
/// </summary>
sealed class Voice
{
    public const long Never = long.MaxValue / 2;

    /// <summary>Changes of volume, beginnings amid a sound and sudden ends take 5 ms, or they would click.</summary>
    public const int Smoothing = Sound.Rate / 200;

    // Of the left channel to the left, right to right, right to left, left to right.
    Vector4 fromGain, toGain;
    long rampStart, rampEnd;

    /// <summary>Grows with each use, so that old handles know that their sound is gone.</summary>
    public int Id { get; set; }

    public Samples Samples { get; private set; } = null!;

    public SoundCategory Category { get; set; } = null!;

    /// <summary>Without the category's.</summary>
    public Vector4 Gain { get; set; }

    public bool MayStart { get; set; }

    /// <summary>Frames until silence once it was told to stop; below zero before that.</summary>
    public int Release { get; set; }

    /// <summary>The sound's frame with which it begins.</summary>
    public long From { get; private set; }

    /// <summary>The mixer's frame at which it begins, or <see cref="Never"/>.</summary>
    public long Start { get; private set; }

    /// <summary>The mixer's frame after its last one.</summary>
    public long End { get; private set; }

    public bool HasEnded { get; set; }

    public bool HasFailed => Samples.HasFailed;

    public bool IsReady => Samples.IsReadyAt(From);

    public bool IsStopped => Release >= 0;

    public void Begin(Samples samples, long from, bool isLoop)
    {
        (Samples, From, Start, End, Release) = (samples, isLoop ? from % samples.Length : from, Never, isLoop ? Never : 0, -1);
        (IsLoop, MayStart, HasEnded) = (isLoop, false, false);
    }

    public bool IsLoop { get; private set; }

    /// <summary>The frames that sound from one of the mixer's frames on.</summary>
    public int Read(long frame, Span<float> stereo)
    {
        long position = From + frame - Start;
        return Samples.Read(IsLoop ? position % Samples.Length : position, stereo);
    }

    /// <summary>The sound's frame that sounds at a frame of the mixer; it counts on through loops.</summary>
    public double PositionAt(double frame)
    {
        double position = Start == Never ? From : From + Math.Max(frame - Start, 0);
        return End == Never || Start == Never ? position : Math.Min(position, From + End - Start);
    }

    /// <summary>What was asked for since the last time takes effect from this frame on.</summary>
    public void Apply(long frame)
    {
        var wanted = Gain * Category.Volume;
        if (Start == Never)
        {
            if (IsStopped) End = frame;
            if (!MayStart || !IsReady || IsStopped) return;
            Start = frame;
            if (End != Never) End = frame + Math.Max(Samples.Length - From, 0);
            (toGain, rampEnd) = (From == 0 ? wanted : Vector4.Zero, frame);
        }
        if (IsStopped && End > frame + Release)
        {
            End = frame + Release;
            Ramp(frame, Vector4.Zero, Release);
        }
        else if (!IsStopped && wanted != toGain) Ramp(frame, wanted, Smoothing);
    }

    void Ramp(long frame, Vector4 to, int length) => (fromGain, toGain, rampStart, rampEnd) = (GainAt(frame), to, frame, frame + length);

    Vector4 GainAt(long frame) => frame >= rampEnd ? toGain
        : Vector4.Lerp(fromGain, toGain, Math.Max(frame - rampStart, 0) / (float)(rampEnd - rampStart));

    /// <summary>Adds its frames to a block that begins at one of the mixer's frames.</summary>
    public void Mix(long begin, Span<float> block)
    {
        long frame = Math.Max(begin, Start), end = Math.Min(begin + block.Length / 2, End);
        Span<float> part = stackalloc float[block.Length];
        while (frame < end)
        {
            bool isMoving = frame < rampEnd;
            int count = (int)((isMoving ? Math.Min(rampEnd, end) : end) - frame);
            count = Read(frame, part[..(count * 2)]);
            // What is decoded too late is silent meanwhile, and the rest stays in time.
            if (count == 0) return;
            var into = block.Slice((int)(frame - begin) * 2, count * 2);
            if (isMoving) AddMoving(part, into, frame); else Add(part, into, toGain);
            frame += count;
        }
    }

    void AddMoving(ReadOnlySpan<float> from, Span<float> into, long frame)
    {
        for (int i = 0; i < into.Length; i += 2)
        {
            var gain = GainAt(frame++);
            into[i] += from[i] * gain.X + from[i + 1] * gain.Z;
            into[i + 1] += from[i + 1] * gain.Y + from[i] * gain.W;
        }
    }

    static void Add(ReadOnlySpan<float> from, Span<float> into, Vector4 gain)
    {
        if (gain == Vector4.Zero) return;
        var straight = Vector256.Create(gain.X, gain.Y, gain.X, gain.Y, gain.X, gain.Y, gain.X, gain.Y);
        var across = Vector256.Create(gain.Z, gain.W, gain.Z, gain.W, gain.Z, gain.W, gain.Z, gain.W);
        bool isCrossed = gain.Z != 0 || gain.W != 0;
        int i = 0;
        for (; i + 8 <= into.Length; i += 8)
        {
            var samples = Vector256.Create(from[i..]);
            var sum = Vector256.Create<float>(into[i..]) + samples * straight;
            if (isCrossed) sum += Vector256.Shuffle(samples, Vector256.Create(1, 0, 3, 2, 5, 4, 7, 6)) * across;
            sum.CopyTo(into[i..]);
        }
        for (; i < into.Length; i += 2)
        {
            into[i] += from[i] * gain.X + from[i + 1] * gain.Z;
            into[i + 1] += from[i + 1] * gain.Y + from[i] * gain.W;
        }
    }
}
