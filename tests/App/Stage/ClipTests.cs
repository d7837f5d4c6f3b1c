using Gallery;
using Tests.Engine.Graphics;

namespace Tests.App.Stage;

/// <summary>Tracks that no song plays yet, on the gallery's scenes.</summary>
public sealed class ClipTests : GraphicsTest
{
    [Theory]
    [InlineData("older screens")]
    [InlineData("screen clips")]
    [InlineData("light clips")]
    public async Task Every_clip_changes_the_picture_and_leaves_it_as_it_was(string name)
    {
        Content.ShipBuilt();
        var faults = new List<string>();
        Log.Written += faults.Add;
        var exhibit = (ClipsExhibit)Exhibit.Find(name)!;
        await LoadAtFullHour(async () =>
        {
            await exhibit.Build();
            return exhibit;
        });
        var quality = LiveApplication.Instance.QualitySetting;
        quality.Resolution = 240;
        LiveMainCameraEffect.Instance!.Initialize(quality);
        // It begins with one of its clips, and his hair has to come to rest.
        Loop.Step(0);
        exhibit.Play(null);
        for (int i = 0; i < 30; i++) Loop.Step(0);
        byte[] before = See();
        // Words are for authors only, and while the stage stands still, so does what a lens sees of it.
        foreach (var track in exhibit.Tracks.Where(static track => track is not (LyricsTimelineTrack or LiveGrabPassTimelineTrack)))
        {
            exhibit.Play(track, 1);
            byte[] during = See();
            exhibit.Play(null);
            byte[] after = See();
            if (Difference(before, during) == 0) faults.Add($"{track.Name} changes nothing.");
            if (Difference(before, after) is > 0 and var left) faults.Add($"{track.Name} leaves something behind: {left} parts of pixels.");
        }
        Log.Written -= faults.Add;
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    static int Difference(byte[] one, byte[] other) => one.Zip(other).Count(static pair => Math.Abs(pair.First - pair.Second) > 1);

    /// <summary>Screens that show the stage show that of the frame before.</summary>
    static byte[] See()
    {
        for (int i = 0; i < 3; i++) Loop.Step(0);
        using var picture = LiveMainCameraEffect.Instance!.RenderTexture!.Read();
        return picture.Bytes;
    }
}
