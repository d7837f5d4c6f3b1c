using Engine;

namespace Vemlo;

/// <summary>Hands a result over to the player: a copy of the picture among his own, the text in the clipboard.</summary>
public static class SocialShareUtil
{
    static string Folder => Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.MyPictures) is { Length: > 0 } pictures
        ? pictures : DataFolder.Persistent, "Vemlo");

    /// <summary>The picture may be deleted as soon as this returns.</summary>
    public static void Share(string text, string? url, string? textureUrl)
    {
        if (Game.Window != null) Window.Clipboard = url == null ? text : $"{text} {url}";
        if (textureUrl == null || !File.Exists(textureUrl)) return;
        Directory.CreateDirectory(Folder);
        File.Copy(textureUrl, Path.Combine(Folder, $"vemlo-{WallClock.Now:yyyyMMdd-HHmmss}.png"), overwrite: true);
        Desktop.ShowFolder(Folder);
    }
}
