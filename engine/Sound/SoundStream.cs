namespace Engine;

/// <summary>A long sound that is decoded while it plays. It holds the next second, and a little of what was heard.</summary>
sealed class SoundStream : Source
{
    const int Capacity = 1 << 16, Behind = 1 << 14, Chunk = 1024;
    readonly SoundFile file;
    readonly bool isLoop;
    readonly long from;
    readonly float[] ring = new float[Capacity * 2];
    Resampler? reader;
    long read, needed;

    public SoundStream(SoundFile file, long from, bool isLoop)
    {
        (this.file, this.from, this.isLoop) = (file, from, isLoop);
        read = needed = from;
        Length = Resampler.LengthOf(file);
    }

    public override long Length { get; }

    /// <summary>Enough is there to begin.</summary>
    public bool IsReady { get; private set; }

    public bool HasFailed { get; private set; }

    /// <summary>What lies before this frame won't be asked for again, but for the little that is kept.</summary>
    public void Release(long frame) => Volatile.Write(ref needed, frame);

    public override int Read(long frame, Span<float> stereo)
    {
        long end = Volatile.Read(ref read);
        if (frame < from || frame >= end || frame < end - Capacity) return 0;
        int at = (int)(frame % Capacity), count = (int)Math.Min(Math.Min(end - frame, Capacity - at), stereo.Length / 2);
        ring.AsSpan(at * 2, count * 2).CopyTo(stereo);
        return count;
    }

    /// <summary>Decodes on until the ring is full. One thread calls this, any other may read meanwhile.</summary>
    /// <returns>Whether it has just become ready.</returns>
    public bool Fill()
    {
        if (HasFailed) return false;
        try
        {
            if (reader == null)
            {
                reader = new(file);
                reader.Seek(isLoop ? from % Length : from);
            }
            // A part at a time, so that no other stream runs dry meanwhile.
            for (int parts = 0; parts < 16 && read + Chunk <= Volatile.Read(ref needed) + Capacity - Behind; parts++)
            {
                int at = (int)(read % Capacity), count = reader.Read(ring.AsSpan(at * 2, Math.Min(Chunk, Capacity - at) * 2));
                if (count > 0) Volatile.Write(ref read, read + count);
                else if (isLoop) reader.Seek(0);
                else break;
            }
        }
        catch (Exception e)
        {
            Log.Error("A sound can't be read on.", e);
            HasFailed = true;
            return true;
        }
        if (IsReady) return false;
        return IsReady = true;
    }
}
