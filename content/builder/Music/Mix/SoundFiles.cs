using OggVorbisEncoder;

namespace Content.Music;

/// <summary>Finished sound as the bytes of a file.</summary>
public static class SoundFiles
{
    const int Block = 1024, LongMeetsLong = 0b1010;

    /// <summary>16 bits, for sounds so short that an Ogg's headers would outweigh them.</summary>
    public static byte[] Wav(Stereo sound)
    {
        var stream = new MemoryStream();
        using var file = new BinaryWriter(stream);
        int bytes = sound.Length * 4;
        file.Write("RIFF"u8);
        file.Write(36 + bytes);
        file.Write("WAVEfmt "u8);
        file.Write(16);
        file.Write((short)1);
        file.Write((short)2);
        file.Write(Tone.Rate);
        file.Write(Tone.Rate * 4);
        file.Write((short)4);
        file.Write((short)16);
        file.Write("data"u8);
        file.Write(bytes);
        for (int i = 0; i < sound.Length; i++)
        {
            file.Write(Sample(sound.Left[i]));
            file.Write(Sample(sound.Right[i]));
        }
        return stream.ToArray();

        static short Sample(float x) => (short)Math.Clamp(MathF.Round(x * 32767), -32768, 32767);
    }

    /// <remarks>
    /// The encoder swallows the first 1024 samples, which would make every beat 23 ms early: it gets 1024 more. It also gets more than
    /// the end, so that its last blocks are whole; decoders stop at the length that stands in the last packet. Around a loop lies the
    /// loop itself, which keeps the seam smooth.
    /// </remarks>
    public static byte[] Ogg(Stereo sound, float quality, bool loop = false)
    {
        const int after = 8 * Block;
        var padded = new Stereo(Block + sound.Length + after);
        padded.Add(sound, 1, Block);
        if (loop)
        {
            padded.Add(sound.Part(sound.Length - Block, sound.Length));
            padded.Add(sound.Part(0, after), 1, Block + sound.Length);
        }

        var info = VorbisInfo.InitVariableBitRate(2, Tone.Rate, quality);
        var stream = new OggStream(1);
        stream.PacketIn(HeaderPacketBuilder.BuildInfoPacket(info));
        stream.PacketIn(HeaderPacketBuilder.BuildCommentsPacket(new Comments()));
        stream.PacketIn(HeaderPacketBuilder.BuildBooksPacket(info));
        var file = new MemoryStream();
        Flush(force: true);
        var state = ProcessingState.Create(info);
        bool placed = false;
        for (int at = 0; at + Block <= padded.Length && !stream.Finished; at += Block)
        {
            state.WriteData([padded.Left[at..(at + Block)], padded.Right[at..(at + Block)]], Block);
            while (!stream.Finished && state.PacketOut(out var packet))
            {
                bool last = packet.GranulePosition >= sound.Length;
                stream.PacketIn(last ? new(packet.PacketData, true, sound.Length, packet.PacketNumber) : packet);
                // Our decoder finds its place at the end of the first page, and errs by 10 ms when a long block meets a short one there.
                bool place = !placed && (packet.PacketData[0] & LongMeetsLong) == LongMeetsLong;
                placed |= place;
                Flush(force: last || place);
            }
        }
        return file.ToArray();

        void Flush(bool force)
        {
            while (stream.PageOut(out var page, force))
            {
                file.Write(page.Header);
                file.Write(page.Body);
            }
        }
    }
}
