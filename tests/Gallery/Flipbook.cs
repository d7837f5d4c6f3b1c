using SkiaSharp;

namespace Gallery;

/// <summary>Keeps how screens come and go: a picture every tenth of a second for a while after something has happened.</summary>
sealed class Flipbook(string folder)
{
    const float SecondsBetweenPictures = .1f, SecondsWatched = 1.6f;
    string cause = "start";
    double since, next;
    int kept;

    /// <summary>From now on something moves.</summary>
    public void Begin(string cause) => (this.cause, since, next) = (cause, Time.Now, Time.Now);

    /// <summary>To be called after each frame.</summary>
    public void Watch(FrameStep drawing)
    {
        if (Time.Now < next || Time.Now > since + SecondsWatched) return;
        next += SecondsBetweenPictures;
        drawing.Run();
        using var picture = Screen.Capture();
        using var file = File.Create(Path.Combine(folder, $"moving {++kept:0000} {cause} {Time.Now - since:0.0}.jpg"));
        picture.Encode(file, SKEncodedImageFormat.Jpeg, 85);
    }
}
