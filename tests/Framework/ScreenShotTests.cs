using SkiaSharp;
using Tests.Engine.Graphics;
using Vemlo;

namespace Tests.Framework;

public sealed class ScreenShotTests : PictureTest
{
    /// <summary>The screen is red with blue sides, which a phone's shape leaves out.</summary>
    [Fact]
    public void An_upright_picture_shows_the_middle_of_the_screen()
    {
        Camera.Target = null;
        (Camera.IsOnScreen, Camera.ClearColor) = (true, Blue);
        AddSquare(2, Red);
        Loop.Step();
        string file = Path.Combine(Directory.CreateTempSubdirectory("vemlo").FullName, "picture.png");
        Loop.Wait(ScreenShotManager.TakeScreenShot(file));
        Assert.True(SpinWait.SpinUntil(() => File.Exists(file), 60_000));
        using var picture = SKBitmap.Decode(file);
        Directory.Delete(Path.GetDirectoryName(file)!, recursive: true);
        Assert.Equal((675, 1200), (picture.Width, picture.Height));
        Assert.Equal([SKColors.Red, SKColors.Red], [picture.GetPixel(2, 2), picture.GetPixel(672, 1197)]);
    }

    [Theory]
    [InlineData(1080, 2340, 0, 210, 1080, 1920)]
    [InlineData(1536, 2048, 192, 0, 1152, 2048)]
    public void It_is_as_large_as_the_screen_allows(int width, int height, int x, int y, int partWidth, int partHeight) =>
        Assert.Equal(SKRectI.Create(x, y, partWidth, partHeight), ScreenShotManager.PortraitOf(width, height));

    [Fact]
    public void A_texture_can_be_read_back_as_it_was()
    {
        var texture = new Texture(1, 2, TextureFormat.Color, [200, 100, 50, 255, 10, 20, 30, 255]);
        using var copy = SocialShareUtil.CreateReadableTexture2D(texture);
        Assert.Equal([new(200, 100, 50), new(10, 20, 30)], copy.Pixels);
    }
}
