using System.Globalization;
using SkiaSharp;

namespace Vemlo;

/// <summary>Hands a result over to the player: a copy of the picture among his own, the text in the clipboard.</summary>
public static class SocialShareUtil
{
    const string DirectoryName = "SocialShare", TemporaryImageName = "TemporaryShareImage.png";

    static string Folder => Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.MyPictures) is { Length: > 0 } pictures
        ? pictures : DataFolder.Persistent, "Vemlo");

    public static string DirectoryPath() => Path.Combine(DataFolder.Persistent, DirectoryName);

    /// <summary>Where a texture lies while it is shared, and until the next one.</summary>
    public static string ImagePath() => Path.Combine(DirectoryPath(), TemporaryImageName);

    /// <summary>The picture may be deleted as soon as this returns.</summary>
    public static void Share(string text, string? url, string? textureUrl)
    {
        if (Game.Window != null) Window.Clipboard = url == null ? text : $"{text} {url}";
        if (textureUrl == null || !File.Exists(textureUrl)) return;
        Directory.CreateDirectory(Folder);
        File.Copy(textureUrl, Path.Combine(Folder, string.Create(CultureInfo.InvariantCulture, $"vemlo-{WallClock.Now:yyyyMMdd-HHmmss}.png")), overwrite: true);
        Desktop.ShowFolder(Folder);
    }

    /// <summary>Does nothing without the picture.</summary>
    public static void ShareTextAndImage(string text, string imagePath)
    {
        if (File.Exists(imagePath)) Share(text, null, imagePath);
    }

    public static void ShareTextAndTexture(string text, Texture texture)
    {
        ExpireTemporaryFile();
        Directory.CreateDirectory(DirectoryPath());
        using (var picture = CreateReadableTexture2D(texture)) SafeFile.Write(ImagePath(), picture.ToPng());
        ShareTextAndImage(text, ImagePath());
    }

    public static void ExpireTemporaryFile()
    {
        if (File.Exists(ImagePath())) File.Delete(ImagePath());
    }

    /// <summary>A copy of what the graphics card holds. It belongs to the caller.</summary>
    public static SKBitmap CreateReadableTexture2D(Texture texture)
    {
        var copy = RenderTexturePool.Rent(texture.Width, texture.Height, TextureFormat.Color);
        Drawing.Copy(texture, copy);
        var pixels = copy.Read(SKAlphaType.Unpremul);
        RenderTexturePool.Return(copy);
        return pixels;
    }
}
