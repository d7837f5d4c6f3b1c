/*
 * Shows on one page what an image can do: sprites at several sizes, tints, gauges, a faded group,
 * a clipped box and a masked texture. The markup makes everything but the two textures, which Draw
 * computes pixel by pixel for the image named "Masked". Fill then runs by itself and moves the
 * images named "Gauge" for as long as the page lives.
 */
namespace Gallery;

public sealed class Images : EngineExhibit
{
    /// <summary>
    /// The width and height of the drawn textures in pixels; the mask also uses it to get an edge
    /// one pixel wide.
    /// </summary>
    const int Side = 256;

    public override string About => "Looks are drawn anew for every size. Images tint, fill, fade as one, are cut off, and show textures through a mask.";

    public override Task Build()
    {
        var page = Show("""
            <Image at="40,40 130x90" sprite="bib" /> <Image at="200,40 260x150" sprite="bib" /> <Image at="490,40 420x250" sprite="bib" />
            <Image at="40,220 130x70" sprite="button.yellow" /> <Image at="200,220 260x70" sprite="button.coral" />
            <Image at="950,40 110x110" sprite="icon.star" paint="yellow" /> <Image at="1070,40 110x110" sprite="icon.heart" paint="coral" />
            <Image at="1190,40 110x110" sprite="icon.medal" paint="mint" />
            <Image name="Gauge" at="970,175 115x115" sprite="ring" /> <Image name="Gauge" at="1110,220 190x24" sprite="bar.coral" />
            <Box at="40,340 400x280"> <Group alpha="0.5" /> <Image at="0,0 260x180" sprite="bib" /> <Image at="120,90 260x180" sprite="button.coral" /> </Box>
            <Box at="490,340 360x280"> <Clip /> <Image at="-80,-60 520x400" sprite="rays" paint="yellow" /> <Image at="90,50 180x180" sprite="icon.star" paint="coral" /> </Box>
            <Image name="Masked" at="960,340 280x280" />
            """);
        // Colours run over one texture; another one lets them be seen in a circle.
        var masked = page.Transform.Find("Masked")!.Object.Get<Image>()!;
        masked.Texture = Draw((x, y) => new(x, y, 1 - x));
        // White within .48 of the middle and black outside. Multiplying by Side turns the distance
        // from the edge into pixels: at .47 it is 2.56, cut to 1; at .478 about .5, a grey; at .49
        // negative, cut to 0.
        masked.Mask = Draw(
            (x, y) => Color.Lerp(
                Color.Black, Color.White, Math.Clamp((.48f - MathF.Sqrt((x - .5f) * (x - .5f) + (y - .5f) * (y - .5f))) * Side, 0, 1)));
        var gauges = page.FindAll<Image>().Where(image => image.Object.Name == "Gauge").ToArray();
        // Not awaited, because Fill ends only with the page and Build would never return.
        Fill(page, gauges).Forget();
        return Task.CompletedTask;
    }

    /// <summary>Asks for the colour at each place; both coordinates run from 0 to 1.</summary>
    static Texture Draw(Func<float, float, Color> at) => new(Side, Side, TextureFormat.Rgba8,
        [.. Enumerable.Range(0, Side * Side).SelectMany(i => BitConverter.GetBytes(at(i % Side / (Side - 1f), i / Side / (Side - 1f)).Packed))]);

    static async Task Fill(SceneObject page, Image[] gauges)
    {
        // Asked before each round of three seconds, in which both gauges go from empty to full;
        // the next round starts from empty again.
        while (page.IsAlive)
            await Tween.Run(page, 3, Ease.InOutSine, share =>
            {
                foreach (var gauge in gauges) gauge.FillAmount = share;
            });
    }
}
