/*
 * Shows how places are written and how layouts arrange children, all in one piece of markup. Build
 * puts it together from strings: Tile writes a labelled box, Tiles a run of numbered ones. Since
 * the markup holds the rules, no code has to run when the window changes.
 */
namespace Gallery;

public sealed class Layouts : EngineExhibit
{
    public override string About => "Things keep to an edge or to the middle; rows, columns and grids place their children. Pull at the window.";

    public override Task Build()
    {
        // A place from the right counts to the left side: R224 with a width of 200 leaves 24 free.
        // M-100 centres the same width. The 0 in "0x90" and "200x0" is the side that fitsContent
        // finds: the column's tiles are 40, 52 and 64 high, which with two gaps and the padding
        // makes 208.
        Show($"""
            {Tile("24,24 200x70", "24,24")} {Tile("M-100,24 200x70", "M-100,24")} {Tile("R224,24 200x70", "R224,24")}
            <Image fill="24,120,24,360" sprite="tile" color="FFFFFF40">
              <Box fill="0"> <GridLayout spacing="12,12" align="0.5,0.5" /> {Tiles(18, i => "0,0 150x54")} </Box>
            </Image>
            <Image at="24,420 0x90" sprite="tile" color="FFFFFF40">
              <HorizontalLayout spacing="12" padding="14,14,14,14" fitsContent="true" />
              {string.Concat(new[] { "a row", "is as wide", "as what stands in it" }.Select(words => $"""<FittingTape at="0,0 10x62" kind="coral" text="{words}" type="24" />"""))}
            </Image>
            <Image at="R224,420 200x0" sprite="tile" color="FFFFFF40">
              <VerticalLayout spacing="12" padding="14,14,14,14" fitsContent="true" /> {Tiles(3, i => $"0,0 172x{40 + i * 12}")}
            </Image>
            {Tile("24,B160 200x70", "24,B160")}
            """);
        return Task.CompletedTask;
    }

    /// <summary>
    /// The text goes into an attribute as it is, so it mustn't contain a double quote.
    /// </summary>
    static string Tile(string at, string text) =>
        $"""<Image at="{at}" sprite="tile" paint="white"> <Text fill="0" text="{text}" fontSize="24" align="0.5,0.5" /> </Image>""";

    static string Tiles(int count, Func<int, string> at) => string.Concat(Enumerable.Range(0, count).Select(i => Tile(at(i), $"{i + 1}")));
}
