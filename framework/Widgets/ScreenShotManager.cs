using SkiaSharp;

namespace DaluFramework;

/// <summary>Keeps the next finished picture of the screen as a file.</summary>
public static class ScreenShotManager
{
    const float Portrait = 9f / 16;
    static readonly SKImageInfo PortraitSize = new(675, 1200);

    /// <summary>Only the upright middle of the picture, always in the same size, as phones show it.</summary>
    public static Task TakeScreenShot(string path) => TakeAsync(path, CutPortrait);

    /// <summary>All of it. A file of that name appears only when it is complete; the one from before is gone at once.</summary>
    /// <returns>Ended when the picture is taken: nothing of what comes then is in it.</returns>
    public static Task TakeWholeAsync(string path) => TakeAsync(path, picture => picture);

    /// <summary>The largest upright part in the middle of a picture.</summary>
    public static SKRectI PortraitOf(int width, int height)
    {
        bool isNarrow = (float)width / height < Portrait;
        int partWidth = isNarrow ? width : (int)(height * Portrait), partHeight = isNarrow ? (int)(width / Portrait) : height;
        return SKRectI.Create((width - partWidth) / 2, (height - partHeight) / 2, partWidth, partHeight);
    }

    static async Task TakeAsync(string path, Func<SKBitmap, SKBitmap> cut)
    {
        SafeFile.TryDelete(path);
        // What was changed in this frame is seen in the next.
        await Frames.Next();
        if (Game.Window is not { Width: > 0 }) return;
        var picture = Screen.Capture();
        // Packing it takes longer than a frame.
        Task.Run(() => Write(picture, cut, path)).Forget();
    }

    static void Write(SKBitmap picture, Func<SKBitmap, SKBitmap> cut, string path)
    {
        try
        {
            using (picture)
            using (var part = cut(picture)) SafeFile.Write(path, part.ToPng());
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error($"The picture \"{path}\" could not be kept.", e);
        }
    }

    static SKBitmap CutPortrait(SKBitmap picture)
    {
        using var part = new SKBitmap();
        picture.ExtractSubset(part, PortraitOf(picture.Width, picture.Height));
        return part.Resize(PortraitSize, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
    }
}
