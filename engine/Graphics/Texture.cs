using Silk.NET.OpenGL;
using SkiaSharp;

namespace Engine;

/// <summary>
/// A picture that shaders read. Rows are given from the top; for shaders u = 0 is the left edge and v = 1 the top.
/// </summary>
public class Texture : IDisposable
{
    /// <summary>Numbers of an extension that every driver has and no header lists.</summary>
    const TextureParameterName SrgbDecode = (TextureParameterName)0x8A48;
    const GLEnum Decoded = (GLEnum)0x8A49, SkipDecode = (GLEnum)0x8A4A;

    /// <summary>More a side is no picture of ours, but damage that would fill the memory.</summary>
    const int LargestPicture = 8192;

    uint name;
    /// <summary>From the lowest row up, until the card has them.</summary>
    byte[]? waiting;
    bool hasOldMipmaps, hasOldSettings = true, isReadRaw;
    TextureFilter filter = TextureFilter.Linear;
    TextureWrap wrapX, wrapY;

    /// <param name="pixels">Rows from the top, without gaps; all zero when omitted.</param>
    public Texture(int width, int height, TextureFormat format = TextureFormat.Color, ReadOnlySpan<byte> pixels = default,
        bool mipmaps = false) : this(width, height, format, mipmaps)
    {
        waiting = new byte[width * height * PixelSize];
        if (pixels.Length > 0) Update(0, 0, width, height, pixels);
    }

    private protected Texture(int width, int height, TextureFormat format, bool mipmaps)
    {
        if (width < 1 || height < 1)
            throw new ArgumentOutOfRangeException(nameof(width), $"A texture can't measure {width} × {height} pixels.");
        (Width, Height, Format, HasMipmaps) = (width, height, format, mipmaps);
        if (mipmaps) filter = TextureFilter.Trilinear;
    }

    ~Texture() => Release();

    public static Texture White { get; } = Plain("White", 255, 255);
    public static Texture Black { get; } = Plain("Black", 0, 255);
    public static Texture Clear { get; } = Plain("Clear", 0, 0);
    public static Texture Gray { get; } = Plain("Gray", 128, 255);

    public string Name { get; set; } = "";

    public int Width { get; private set; }

    public int Height { get; private set; }

    public TextureFormat Format { get; }

    /// <summary>Smaller copies are kept, for reading from afar.</summary>
    public bool HasMipmaps { get; }

    public bool IsDisposed { get; private set; }

    public TextureFilter Filter
    {
        get => filter;
        set => (filter, hasOldSettings) = (value, true);
    }

    public TextureWrap WrapX
    {
        get => wrapX;
        set => (wrapX, hasOldSettings) = (value, true);
    }

    public TextureWrap WrapY
    {
        get => wrapY;
        set => (wrapY, hasOldSettings) = (value, true);
    }

    /// <summary>Both directions at once.</summary>
    public TextureWrap Wrap
    {
        set => (WrapX, WrapY) = (value, value);
    }

    /// <summary>Shaders that want colours as on screen get light all the same: that is what it holds, or the driver knows no other way.</summary>
    internal bool GivesOnlyLight => Format switch
    {
        TextureFormat.Rgba8 => false,
        TextureFormat.Color => !GraphicsDevice.ReadsRawColors,
        _ => true,
    };

    int PixelSize => Format.Layout().Size;

    /// <summary>Reads an encoded picture (PNG, WebP, JPEG).</summary>
    /// <param name="name">
    /// Words after a dot change how it is read: "noise.data.repeat" holds plain numbers and repeats, "dots.sharp" has hard pixels.
    /// </param>
    /// <exception cref="InvalidDataException">The bytes are no picture.</exception>
    public static Texture Decode(ReadOnlySpan<byte> picture, string name)
    {
        using var data = SKData.CreateCopy(picture);
        using var codec = Open(data, name);
        using var bitmap = new SKBitmap(new SKImageInfo(codec.Info.Width, codec.Info.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        if (codec.GetPixels(bitmap.Info, bitmap.GetPixels()) is not (SKCodecResult.Success or SKCodecResult.IncompleteInput))
            throw new InvalidDataException($"The picture \"{name}\" is damaged.");
        string[] words = name[(name.LastIndexOf('/') + 1)..].Split('.')[1..];
        var texture = new Texture(bitmap.Width, bitmap.Height, words.Contains("data") ? TextureFormat.Rgba8 : TextureFormat.Color,
            bitmap.GetPixelSpan(), mipmaps: !words.Contains("sharp")) { Name = name };
        if (words.Contains("sharp")) texture.Filter = TextureFilter.Nearest;
        if (words.Contains("repeat")) texture.Wrap = TextureWrap.Repeat;
        return texture;
    }

    /// <summary>A few bytes may claim to be more pixels than there is memory for.</summary>
    internal static SKCodec Open(SKData picture, string name)
    {
        var codec = SKCodec.Create(picture) ?? throw new InvalidDataException($"\"{name}\" is no picture.");
        if (Math.Max(codec.Info.Width, codec.Info.Height) <= LargestPicture) return codec;
        using (codec) throw new InvalidDataException($"The picture \"{name}\" claims to measure {codec.Info.Width} × {codec.Info.Height} pixels.");
    }

    /// <summary>Replaces a part, measured from the upper left corner.</summary>
    /// <param name="pixels">Its rows from the top, without gaps.</param>
    public unsafe void Update(int x, int y, int width, int height, ReadOnlySpan<byte> pixels)
    {
        if (x < 0 || y < 0 || width < 0 || height < 0 || x + width > Width || y + height > Height)
            throw new ArgumentOutOfRangeException(nameof(x), $"{width} × {height} pixels at {x}, {y} reach beyond {this}.");
        int row = width * PixelSize;
        if (pixels.Length != row * height)
            throw new ArgumentException($"{row * height} bytes are needed, not {pixels.Length}.", nameof(pixels));
        if (pixels.Length == 0) return;
        int bottom = Height - y - height;
        if (waiting != null)
        {
            for (int i = 0; i < height; i++)
                pixels.Slice((height - 1 - i) * row, row).CopyTo(waiting.AsSpan(((bottom + i) * Width + x) * PixelSize));
            return;
        }
        byte[] flipped = System.Buffers.ArrayPool<byte>.Shared.Rent(pixels.Length);
        for (int i = 0; i < height; i++) pixels.Slice((height - 1 - i) * row, row).CopyTo(flipped.AsSpan(i * row));
        var (_, channels, type, _) = Format.Layout();
        Pipeline.Edit(Use());
        fixed (byte* data = flipped)
            GraphicsDevice.Gl.TexSubImage2D(TextureTarget.Texture2D, 0, x, bottom, (uint)width, (uint)height, channels, type, data);
        System.Buffers.ArrayPool<byte>.Shared.Return(flipped);
        hasOldMipmaps = HasMipmaps;
    }

    /// <summary>The card's name for the texture, with everything in it up to date; 0 when it is disposed.</summary>
    /// <param name="raw">Colours are read as on screen, not as light.</param>
    internal virtual uint Use(bool raw = false)
    {
        if (IsDisposed) return 0;
        if (name == 0) Create();
        if (hasOldMipmaps)
        {
            Pipeline.Edit(name);
            GraphicsDevice.Gl.GenerateMipmap(TextureTarget.Texture2D);
            hasOldMipmaps = false;
        }
        if (hasOldSettings || raw != isReadRaw) ApplySettings(raw);
        return name;
    }

    unsafe void Create()
    {
        GraphicsDevice.Sweep();
        name = GraphicsDevice.Gl.GenTexture();
        Pipeline.Edit(name);
        fixed (byte* data = waiting) Allocate(data);
        waiting = null;
        (hasOldMipmaps, hasOldSettings) = (HasMipmaps, true);
    }

    private protected virtual unsafe void Allocate(void* data)
    {
        var (stored, channels, type, _) = Format.Layout();
        GraphicsDevice.Gl.TexImage2D(TextureTarget.Texture2D, 0, stored, (uint)Width, (uint)Height, 0, channels, type, data);
    }

    /// <summary>What was in it is gone.</summary>
    private protected void ChangeSize(int width, int height)
    {
        Release();
        (Width, Height) = (width, height);
    }

    /// <summary>The smaller copies are made anew before the next reading.</summary>
    private protected void RenewMipmaps() => hasOldMipmaps = HasMipmaps;

    void ApplySettings(bool raw)
    {
        Pipeline.Edit(name);
        Set(TextureParameterName.TextureMagFilter, filter == TextureFilter.Nearest ? GLEnum.Nearest : GLEnum.Linear);
        Set(TextureParameterName.TextureMinFilter, (filter, HasMipmaps) switch
        {
            (TextureFilter.Nearest, _) => GLEnum.Nearest,
            (TextureFilter.Linear, true) => GLEnum.LinearMipmapNearest,
            (TextureFilter.Trilinear, true) => GLEnum.LinearMipmapLinear,
            _ => GLEnum.Linear,
        });
        if (!HasMipmaps) Set(TextureParameterName.TextureMaxLevel, 0);
        Set(TextureParameterName.TextureWrapS, Edge(wrapX));
        Set(TextureParameterName.TextureWrapT, Edge(wrapY));
        if (GraphicsDevice.ReadsRawColors && Format == TextureFormat.Color)
            Set(SrgbDecode, raw ? SkipDecode : Decoded);
        (hasOldSettings, isReadRaw) = (false, raw);

        static void Set(TextureParameterName parameter, GLEnum value) =>
            GraphicsDevice.Gl.TexParameter(TextureTarget.Texture2D, parameter, (int)value);

        static GLEnum Edge(TextureWrap wrap) => wrap switch
        {
            TextureWrap.Repeat => GLEnum.Repeat,
            TextureWrap.Mirror => GLEnum.MirroredRepeat,
            _ => GLEnum.ClampToEdge,
        };
    }

    /// <summary>Frees the card's memory soon; otherwise it is freed some time after the last reference is gone.</summary>
    public void Dispose()
    {
        if (IsDisposed) return;
        IsDisposed = true;
        Release();
        GC.SuppressFinalize(this);
    }

    private protected virtual void Release()
    {
        GraphicsDevice.Release(GraphicsObject.Texture, name);
        name = 0;
    }

    static Texture Plain(string name, byte light, byte alpha) =>
        new(1, 1, TextureFormat.Rgba8, [light, light, light, alpha]) { Name = name };

    public override string ToString() => $"{(Name == "" ? GetType().Name : Name)} ({Width} × {Height})";
}
