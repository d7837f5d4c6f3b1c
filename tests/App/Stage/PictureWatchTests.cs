/*
 * Checks how the number of lines and samples follows the measured speed of the graphics card.
 * PictureBudget decides what a card can afford and fits a quality setting to it, while
 * PictureWatch observes the frames and changes the picture only when Reconsider is called. The
 * constructor runs before each test, so each starts from a new decision for the full picture.
 */
using Tests.Engine.Graphics;

namespace Tests.App.Stage;

public sealed class PictureWatchTests : SmallStage
{
    /// <summary>The picture is that of a machine with a graphics card.</summary>
    public PictureWatchTests()
    {
        Preferences.Set("StagePicture", "full");
        PictureBudget.Decide();
    }

    [Fact]
    public void A_strong_card_draws_all_lines_of_a_large_window_unless_it_was_too_slow_for_them_once()
    {
        // The window has twice as many, which takes four times as long.
        const int lines = 375;
        // Zero means that nothing was measured, so it must not pass for a very fast card.
        Assert.False(PictureBudget.Refine(0, lines));
        Assert.False(PictureBudget.Refine(.003f, lines));
        Assert.True(PictureBudget.Refine(.002f, lines));
        // The outline grows with the lines, 750 / 375 = 2, and so keeps its share of the picture.
        Assert.Equal((750, 2), Fitted());
        PictureBudget.Reduce();
        Assert.Equal((lines, 1), Fitted());
        // The same time was good enough before. Reduce is remembered and outweighs it.
        Assert.False(PictureBudget.Refine(.002f, lines));

        static (int Lines, float Outline) Fitted()
        {
            var quality = new LiveQualitySetting { Resolution = lines, CharacterOutlineSize = 1 };
            PictureBudget.Fit(quality);
            return (quality.Resolution, quality.CharacterOutlineSize);
        }
    }

    [Fact]
    public void A_slow_card_gets_fewer_samples_then_fewer_lines_and_never_during_a_scene()
    {
        var watch = LiveMainCameraEffect.Instance!.Object.Find<PictureWatch>()!;
        watch.Initialize();
        // As many lines as the window has.
        Assert.Equal((4, 750), AfterFrames(1 / 60f));
        // Loading is no slowness.
        Assert.Equal((4, 750), AfterFrames(.1f));
        // Neither is a game that was put away.
        var (window, width) = (HiddenWindow.Open(), typeof(Window).GetProperty(nameof(Window.Width))!);
        int shown = window.Width;
        width.SetValue(window, 0);
        Game.Open(window);
        Assert.Equal((4, 750), AfterFrames(1 / 20f));
        Game.Open(null);
        width.SetValue(window, shown);
        Assert.Equal((2, 750), AfterFrames(1 / 45f));
        // Good speed doesn't bring the samples back.
        Assert.Equal((2, 750), AfterFrames(1 / 60f));
        Assert.Equal((2, 720), AfterFrames(1 / 45f));
        // Still slow, but 720 lines are kept.
        Assert.Equal((2, 720), AfterFrames(1 / 45f));

        (int Samples, int Lines) AfterFrames(float seconds)
        {
            var before = Picture();
            for (int i = 0; i < 150; i++) Loop.Step(seconds);
            // However slow the frames were, nothing may change before Reconsider.
            Assert.Equal(before, Picture());
            watch.Reconsider();
            return Picture();
        }

        static (int, int) Picture() => LiveMainCameraEffect.Instance!.QualitySetting is var quality ? (quality.OpaqueMsaa, quality.Resolution) : default;
    }
}
