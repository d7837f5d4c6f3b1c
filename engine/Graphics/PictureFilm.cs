using System.Globalization;
using SkiaSharp;

namespace Engine;

/// <summary>
/// A film whose pictures are packed one by one, so that each can be shown at once: it needs no clock of its own and follows whatever time it
/// is given, also backwards.
/// </summary>
public sealed class PictureFilm : IDisposable
{
    /// <summary>Pictures a second, where nobody says otherwise.</summary>
    public const int Framerate = 24;

    readonly AssetPack pack;
    readonly Texture texture;
    readonly byte[][] buffers;
    Task<bool>? coming;
    int shown = -1, next = -1, free;

    /// <exception cref="InvalidDataException">The bytes are no film.</exception>
    public PictureFilm(ReadOnlyMemory<byte> file, string name)
    {
        pack = AssetPack.Read(file);
        Count = pack.Entries.Count();
        using var first = Open(0);
        var size = first.Info;
        texture = new(size.Width, size.Height) { Name = name };
        buffers = [new byte[size.Width * size.Height * 4], new byte[size.Width * size.Height * 4]];
    }

    /// <summary>Of its pictures.</summary>
    public int Count { get; }

    /// <summary>Always the same; <see cref="Show"/> changes what is on it.</summary>
    public Texture Texture => texture;

    /// <param name="pictures">Encoded, and all of one size.</param>
    public static void Pack(AssetPack pack, IEnumerable<byte[]> pictures)
    {
        foreach (var (i, picture) in pictures.Index()) pack.Add(NameOf(i), AssetType.Picture, picture);
    }

    static string NameOf(int picture) => picture.ToString(CultureInfo.InvariantCulture);

    /// <summary>
    /// Numbers beyond the film show its first or last picture, and a damaged one leaves the one before. The one after it is made ready meanwhile.
    /// </summary>
    public void Show(int picture)
    {
        picture = Math.Clamp(picture, 0, Count - 1);
        if (picture == shown) return;
        bool isReady = coming is { Result: true } && next == picture;
        (shown, next) = (picture, picture + 1);
        if (isReady || TryDecode(picture, buffers[free]))
        {
            texture.Update(0, 0, texture.Width, texture.Height, buffers[free]);
            free = 1 - free;
        }
        int number = next;
        byte[] buffer = buffers[free];
        coming = number < Count ? Task.Run(() => TryDecode(number, buffer)) : null;
    }

    SKCodec Open(int picture)
    {
        if (!pack.TryGet(NameOf(picture), AssetType.Picture, out var data)) throw new InvalidDataException($"The film has no picture {picture}.");
        return Texture.Open(SKData.CreateCopy(data.Span), NameOf(picture));
    }

    bool TryDecode(int picture, byte[] pixels)
    {
        try
        {
            Decode(picture, pixels);
            return true;
        }
        catch (InvalidDataException e)
        {
            Log.Warning($"{texture.Name}: {e.Message}");
            return false;
        }
    }

    unsafe void Decode(int picture, byte[] pixels)
    {
        using var codec = Open(picture);
        var info = new SKImageInfo(texture.Width, texture.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        fixed (byte* start = pixels)
            if (codec.GetPixels(info, (nint)start) is not (SKCodecResult.Success or SKCodecResult.IncompleteInput))
                throw new InvalidDataException($"Picture {picture} of the film is damaged.");
    }

    public void Dispose()
    {
        coming?.Wait();
        texture.Dispose();
    }
}
