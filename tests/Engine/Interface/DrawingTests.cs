/*
 * Checks the interface in captured screens: sharp edges, fading, masks, changing textures, and the
 * work and memory that drawing costs. Each test gives markup to Draw, which builds it over a white
 * ground, runs one step and captures the window. Some then change elements, step again and capture
 * or count once more. Positions in the markup are canvas units, about .48 of a pixel each, so 100
 * units end at pixel 48. The style sheet and the canvas size are shared by the whole program, so
 * the constructor and Dispose set them for each test.
 */
using SkiaSharp;
using Tests.Engine.Graphics;

namespace Tests.Engine.Interface;

/// <summary>Pictures in a window of 640 by 360, where nothing authored falls on a whole pixel by itself.</summary>
public sealed class DrawingTests : GraphicsTest, IDisposable
{
    /// <summary>
    /// The button has two layers, red wholly covered by green; red shows through only if the layers
    /// fade one by one.
    /// </summary>
    public DrawingTests() => StyleSheet.Current = StyleSheet.Read("""
        <Style>
          <Colors ink="000000" />
          <Look name="box"> <Box /> </Look>
          <Look name="button"> <Box paint="FF0000" /> <Box paint="00FF00" /> </Look>
          <Look name="path"> <Path path="FM0 0H48V48H0Z" paint="0000FF" /> </Look>
        </Style>
        """, "Style.xml");

    /// <summary>
    /// The class names IDisposable again so that disposal through the interface comes here and not
    /// to the hidden method of the base class, which therefore has to be called.
    /// </summary>
    public new void Dispose()
    {
        base.Dispose();
        StyleSheet.Current = null;
        Canvas.Fit(1334, 750);
    }

    /// <summary>
    /// The caller owns the picture and disposes it. The step has to come before the capture, so
    /// that the new elements are laid out.
    /// </summary>
    static SKBitmap Draw(string markup)
    {
        new Template($"""<Box fill="0"><InterfaceLayer /><Image fill="0" sprite="box" />{markup}</Box>""", "Test.xml").Instantiate();
        Loop.Step();
        return Screen.Capture();
    }

    [Fact]
    public void Upright_edges_fall_on_whole_pixels()
    {
        // The edges would fall at about 48.5 and 208.2 pixels. Unless they are moved to whole
        // ones, the row and the column read below contain mixtures of blue and white.
        using var picture = Draw("""<Image at="101,101 333,333" sprite="box" paint="0000FF" />""".Replace("333,333", "333x333"));
        var colors = new HashSet<SKColor>();
        for (int x = 0; x < picture.Width; x++) colors.Add(picture.GetPixel(x, 120));
        for (int y = 0; y < picture.Height; y++) colors.Add(picture.GetPixel(120, y));
        Assert.Equal([SKColors.White, SKColors.Blue], colors);
    }

    [Fact]
    public void What_is_larger_than_the_atlas_is_drawn_all_the_same()
    {
        // About 2880 by 2400 pixels, far beyond the window, from a path of 48 by 48.
        using var picture = Draw("""<Image at="0,0 6000x5000" sprite="path" />""");
        Assert.Equal(SKColors.Blue, picture.GetPixel(600, 300));
    }

    [Theory]
    [InlineData("""<Image at="100,100 200x200" sprite="button"> <Group alpha="0.5" /> </Image>""")]
    [InlineData("""<Image at="100,100 200x200" sprite="button" color="FFFFFF80" />""")]
    [InlineData("""<Box at="100,100 200x200"> <Group alpha="0.5" /> <Image fill="0" sprite="button" /> <Image fill="50" sprite="button" /> </Box>""")]
    public void Things_that_fade_together_do_not_shine_through_each_other(string markup)
    {
        using var picture = Draw(markup);
        var seen = picture.GetPixel(96, 96);
        // Green at one half over white gives (.5, 1, .5). Layers faded singly would give (.5, .75,
        // .25), with red shining through.
        AssertColor(new(.5f, 1, .5f), new(seen.Red / 255f, seen.Green / 255f, seen.Blue / 255f, 1));
    }

    [Fact]
    public void What_grows_and_fades_leaves_nothing_for_the_collector()
    {
        using var first = Draw("""<Image name="Bar" at="100,100 200x40" sprite="button"> <Group alpha="0.5" /> </Image>""");
        var bar = Scene.Active.Roots[0].Transform.Find("Bar")!.Object.Get<Image>()!;
        long before = 0;
        for (int i = 0; i < 40; i++)
        {
            // The first 20 rounds may allocate while buffers and caches fill; only the later ones
            // are measured, and only on this thread.
            if (i == 20) before = GC.GetAllocatedBytesForCurrentThread();
            // Another width in each round makes the bar be drawn anew, so the test does not
            // measure a standing picture.
            bar.Rectangle.SizeDelta = new(200 + i, 40);
            Loop.Step();
        }
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    [Fact]
    public void A_camera_picture_covers_its_rectangle_and_is_cut_by_its_mask()
    {
        // Four times as wide as high, without any alpha: red, green, and blue twice.
        byte[] pixels = [255, 0, 0, 0, 0, 255, 0, 0, 0, 0, 255, 0, 0, 0, 255, 0];
        var source = new Texture(4, 1, TextureFormat.Rgba8, pixels) { Filter = TextureFilter.Nearest };
        // Both halves have full alpha and differ in colour only, so the mask must be read from its
        // colour.
        var mask = new Texture(1, 2, TextureFormat.Rgba8, [255, 255, 255, 255, 0, 0, 0, 255]) { Filter = TextureFilter.Nearest };
        using var first = Draw("""<Image name="Picture" at="100,100 200x100" fit="Cover" />""");
        var image = Scene.Active.Roots[0].Transform.Find("Picture")!.Object.Get<Image>()!;
        (image.Texture, image.Mask) = (source, mask);
        // The texture is 4:1 and the rectangle 2:1, so covering it cuts one texel off each side
        // and leaves green and blue. On screen it spans 48 to 144 across and 48 to 96 down, with
        // the mask's border at 72.
        Loop.Step();
        using var picture = Screen.Capture();
        // The middle half of the texture fills the rectangle; its lower half is masked away.
        Assert.Equal([new SKColor(0, 255, 0), new SKColor(0, 0, 255), SKColors.White, SKColors.White],
            [picture.GetPixel(60, 55), picture.GetPixel(130, 55), picture.GetPixel(60, 90), picture.GetPixel(130, 90)]);
    }

    [Fact]
    public void All_of_a_picture_is_seen_when_it_becomes_finer_meanwhile()
    {
        using var first = Draw("""<Image name="Picture" at="0,0 200x100" /> <Image name="Other" at="300,0 10x10" />""");
        var parts = Scene.Active.Roots[0].Transform;
        using var source = new RenderTexture(2, 1, TextureFormat.Rgba8);
        parts.Find("Picture")!.Object.Get<Image>()!.Texture = source;
        Loop.Step();
        // The image has already been drawn with the size 2 by 1. If it kept that size, it would
        // show just the left half of the new picture, and both pixels read below would be red.
        source.Resize(4, 2);
        Drawing.Copy(new Texture(2, 1, TextureFormat.Rgba8, [255, 0, 0, 255, 0, 0, 255, 255]) { Filter = TextureFilter.Nearest }, source);
        // Changes the interface without touching the image whose texture was resized.
        parts.Find("Other")!.Object.Active = false;
        Loop.Step();
        using var picture = Screen.Capture();
        Assert.Equal([new SKColor(255, 0, 0), new SKColor(0, 0, 255)], [picture.GetPixel(20, 25), picture.GetPixel(80, 25)]);
    }

    [Fact]
    public void A_busy_screen_takes_few_calls_and_a_standing_one_no_work()
    {
        // Fifteen columns and ten rows, each with a button of two layers and a text of its own;
        // the last column ends at 1196, just before the fading button added below.
        string elements = string.Concat(Enumerable.Range(0, 150).Select(i => $"""
            <Image at="{i % 15 * 80},{i / 15 * 70} 76x60" sprite="button"> <Text fill="0" text="{i}回目" fontSize="20" /> </Image>
            """));
        Draw($"""{elements} <Image at="1200,0 100x100" sprite="button"> <Group alpha="0.5" /> </Image>""").Dispose();
        // The full name is needed because inside this namespace Engine means Tests.Engine. At
        // least one call proves that something was drawn.
        Assert.InRange(global::Engine.Interface.Cost.Draws, 1, 8);
        // Lets what is still being prepared settle before counting.
        for (int i = 0; i < 3; i++) Loop.Step();
        int rebuilds = global::Engine.Interface.Rebuilds;
        long allocated = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 10; i++) Loop.Step();
        // Ten steps without a change must neither rebuild anything nor allocate a byte on this
        // thread.
        Assert.Equal((0, 0), (global::Engine.Interface.Rebuilds - rebuilds, GC.GetAllocatedBytesForCurrentThread() - allocated));
    }
}
