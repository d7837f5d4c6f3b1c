using DALU2.Live;
using Xunit;

namespace Tests.App.Stage;

public sealed class PictureWatchTests : SmallStage
{
    [Fact]
    public void A_slow_card_gets_fewer_samples_then_fewer_lines_and_never_during_a_scene()
    {
        var watch = LiveMainCameraEffect.Instance!.Object.Find<PictureWatch>()!;
        // As with a graphics card.
        Preferences.Set("StagePicture", "full");
        PictureBudget.Decide();
        watch.Initialize();
        // As many lines as the window has.
        Assert.Equal((4, 750), AfterFrames(1 / 60f));
        // Loading is no slowness.
        Assert.Equal((4, 750), AfterFrames(.1f));
        Assert.Equal((2, 750), AfterFrames(1 / 45f));
        Assert.Equal((2, 750), AfterFrames(1 / 60f));
        Assert.Equal((2, 720), AfterFrames(1 / 45f));
        Assert.Equal((2, 720), AfterFrames(1 / 45f));

        (int Samples, int Lines) AfterFrames(float seconds)
        {
            var before = Picture();
            for (int i = 0; i < 150; i++) Loop.Step(seconds);
            Assert.Equal(before, Picture());
            watch.Reconsider();
            return Picture();
        }

        static (int, int) Picture() => LiveMainCameraEffect.Instance!.QualitySetting is var quality ? (quality.OpaqueMsaa, quality.Resolution) : default;
    }
}
