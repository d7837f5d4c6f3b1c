using System.Buffers.Binary;
using System.Runtime.InteropServices;
using NVorbis;

namespace Engine;

/// <summary>An encoded sound in memory, Ogg Vorbis or WAV. Several readers may be at work in it; none has to be closed.</summary>
public sealed class SoundFile
{
    /// <summary>Seconds. A damaged file may claim years, and decoding them would never end.</summary>
    const int Longest = 3600;
    readonly ReadOnlyMemory<byte> bytes;

    /// <exception cref="InvalidDataException">The bytes are neither Ogg Vorbis nor a WAV file of whole numbers or floats.</exception>
    public SoundFile(ReadOnlyMemory<byte> bytes)
    {
        this.bytes = bytes;
        var reader = Open();
        (Channels, Rate, Frames) = (reader.Channels, reader.Rate, reader.Frames);
        if (Channels is not (1 or 2)) throw new InvalidDataException($"A sound has one or two channels, not {Channels}.");
        if (Rate < 1 || Frames / Rate > Longest) throw new InvalidDataException($"{Frames} frames, {Rate} a second, are no sound.");
    }

    public int Channels { get; }

    /// <summary>Frames a second.</summary>
    public int Rate { get; }

    public long Frames { get; }

    internal Reader Open()
    {
        try
        {
            return bytes.Span.StartsWith("RIFF"u8) ? new WavReader(bytes) : new OggReader(bytes);
        }
        catch (Exception e) when (e is ArgumentException or EndOfStreamException or InvalidOperationException or IndexOutOfRangeException)
        {
            throw new InvalidDataException("The sound is damaged.", e);
        }
    }

    /// <summary>Decodes from the beginning to the end.</summary>
    internal abstract class Reader
    {
        public int Channels { get; protected init; }

        public int Rate { get; protected init; }

        public long Frames { get; protected init; }

        /// <returns>How many frames were read into the interleaved samples; none at the end.</returns>
        public abstract int Read(Span<float> samples);
    }

    sealed class OggReader : Reader
    {
        readonly VorbisReader vorbis;

        public OggReader(ReadOnlyMemory<byte> bytes)
        {
            var array = MemoryMarshal.TryGetArray(bytes, out var segment) ? segment : new(bytes.ToArray());
            vorbis = new(new MemoryStream(array.Array!, array.Offset, array.Count, false)) { ClipSamples = false };
            (Channels, Rate, Frames) = (vorbis.Channels, vorbis.SampleRate, vorbis.TotalSamples);
        }

        public override int Read(Span<float> samples) => vorbis.ReadSamples(samples) / Channels;
    }

    sealed class WavReader : Reader
    {
        readonly ReadOnlyMemory<byte> data;
        readonly int bits;
        readonly bool isFloat;
        long position;

        public WavReader(ReadOnlyMemory<byte> bytes)
        {
            for (int at = 12; at + 8 <= bytes.Length;)
            {
                var head = bytes.Span.Slice(at, 8);
                int length = BinaryPrimitives.ReadInt32LittleEndian(head[4..]);
                var chunk = bytes.Slice(at + 8, Math.Min(length, bytes.Length - at - 8));
                if (head.StartsWith("fmt "u8))
                {
                    Channels = BinaryPrimitives.ReadInt16LittleEndian(chunk.Span[2..]);
                    Rate = BinaryPrimitives.ReadInt32LittleEndian(chunk.Span[4..]);
                    bits = BinaryPrimitives.ReadInt16LittleEndian(chunk.Span[14..]);
                    isFloat = chunk.Span[0] == 3;
                }
                else if (head.StartsWith("data"u8)) data = chunk;
                at += 8 + length + (length & 1);
            }
            if (Channels == 0 || !(isFloat ? bits == 32 : bits is 16 or 24)) throw new InvalidDataException("This kind of WAV is not read.");
            Frames = data.Length / (bits / 8 * Channels);
        }

        public override int Read(Span<float> samples)
        {
            int frames = (int)Math.Min(samples.Length / Channels, Frames - position), size = bits / 8;
            var from = data.Span[(int)(position * Channels * size)..];
            for (int i = 0; i < frames * Channels; i++)
            {
                var sample = from.Slice(i * size, size);
                samples[i] = isFloat ? BinaryPrimitives.ReadSingleLittleEndian(sample)
                    : size == 2 ? BinaryPrimitives.ReadInt16LittleEndian(sample) / 32768f
                    : (sample[0] << 8 | sample[1] << 16 | sample[2] << 24) / 2147483648f;
            }
            position += frames;
            return frames;
        }
    }
}
