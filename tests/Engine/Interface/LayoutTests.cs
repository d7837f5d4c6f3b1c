/*
 * Checks where interface elements end up once their markup has been laid out: anchored boxes,
 * grids, horizontal rows and long lists. A test builds its tree with Show or a Template, changes
 * the window, a size or a text, and then mostly asks PlaceOf for the result. PlaceOf refreshes the
 * interface first, so a change made just before it is already counted. The expected numbers are
 * sums of the sizes in the markup, so changing one of those means reckoning the results again.
 * Canvas and style sheet are static, and the base class resets them after each test.
 */
namespace Tests.Engine.Interface;

public sealed class LayoutTests : InterfaceTest
{
    /// <summary>From the canvas' upper left corner, in units.</summary>
    static Rect PlaceOf(Transform place)
    {
        global::Engine.Interface.Refresh();
        var rect = (RectTransform)place;
        var corner = rect.ToWorldPoint(new(rect.Rect.X, rect.Rect.Upper, 0));
        // World places count from the middle of the canvas and upwards, the result from the upper
        // left corner and downwards. On 1334 by 750 units a corner at (-643, 351) becomes (667 -
        // 643, 375 - 351) = (24, 24).
        return new(corner.X + Canvas.Width / 2, Canvas.Height / 2 - corner.Y, rect.Size.X, rect.Size.Y);
    }

    /// <summary>
    /// The canvas stays 750 units high in these windows and its width follows their shape: 1920 /
    /// 1080 * 750 = 1333.33, and 3900 / 1800 * 750 = 1625.
    /// </summary>
    [Theory]
    [InlineData(1000, 750, 1000)]
    [InlineData(1920, 1080, 1333.3333f)]
    [InlineData(3900, 1800, 1625)]
    public void Columns_keep_to_their_edge_in_every_window(int width, int height, float canvas)
    {
        var root = Show("""
            <Box name="Left" at="24,24 420x128"> <Box name="Inner" fill="10,20,30,40" /> </Box>
            <Box name="Right" at="R424,586 400x140" />
            <Box name="Middle" at="M-450,530 900x196" />
            <Box name="Foot" fill="0,604,0,0" />
            """).Transform;
        // The window changes only after the boxes exist, so they have to move from places they
        // already had.
        Canvas.Fit(width, height);
        Assert.Equal(canvas, Canvas.Width, .001f);
        Assert.Equal(new(24, 24, 420, 128), PlaceOf(root.Find("Left")!));
        // The margins of fill run left, top, right, bottom: 24 + 10 = 34, 24 + 20 = 44, 420 - 10 -
        // 30 = 380, 128 - 20 - 40 = 68.
        Assert.Equal(new(34, 44, 380, 68), PlaceOf(root.Find("Left/Inner")!));
        // R counts from the right edge and M from the middle, so these places depend on the canvas
        // width. With 1333.33 units the sums aren't exact, hence the tolerance.
        AssertNear(new(canvas - 424, 586, 400, 140), PlaceOf(root.Find("Right")!));
        AssertNear(new(canvas / 2 - 450, 530, 900, 196), PlaceOf(root.Find("Middle")!));
        AssertNear(new(0, 604, canvas, 146), PlaceOf(root.Find("Foot")!));

        static void AssertNear(Rect expected, Rect actual) =>
            Assert.True(Vector2.Distance(expected.Min, actual.Min) + Vector2.Distance(expected.Size, actual.Size) < .01f, $"{expected} was {actual}");
    }

    [Fact]
    public void What_was_hidden_fits_the_window_that_changed_meanwhile()
    {
        var dialog = new Template("""
            <Box fill="0"> <Box name="Layer" fill="0"> <InterfaceLayer /> <Box name="Corner" at="R100,B100 100x100" /> </Box> </Box>
            """, "Test.xml").Instantiate();
        Assert.Equal(new(1234, 650, 100, 100), PlaceOf(dialog.Transform.Find("Layer/Corner")!));
        // The layer is inactive while the canvas shrinks, so it must catch up when it is shown
        // again: 1000 - 100 = 900.
        dialog.Active = false;
        Canvas.Fit(1000, 750);
        dialog.Active = true;
        Assert.Equal(new(900, 650, 100, 100), PlaceOf(dialog.Transform.Find("Layer/Corner")!));
    }

    [Fact]
    public void A_grid_takes_as_many_columns_as_fit_and_grows_down()
    {
        var grid = Show($"""
            <Box name="Grid" at="0,100 1334x10">
              <GridLayout spacing="16,18" align="0.5,0" fitsContent="true" />
              {string.Concat(Enumerable.Range(0, 7).Select(i => $"""<Box name="{i}" at="0,0 418x168" />"""))}
            </Box>
            """).Transform.Find("Grid")!;
        // Three tiles and two gaps take 3 * 418 + 2 * 16 = 1286 of 1334 units, and a fourth
        // wouldn't fit. Half of the 48 left over goes before the first tile, so columns begin at
        // 24, 458 and 892. Rows are 168 + 18 = 186 apart, and three of them are 540 high.
        Assert.Equal(new(24, 100, 418, 168), PlaceOf(grid.Find("0")!));
        Assert.Equal(new(892, 100, 418, 168), PlaceOf(grid.Find("2")!));
        Assert.Equal(new(24, 472, 418, 168), PlaceOf(grid.Find("6")!));
        Assert.Equal(540, ((RectTransform)grid).Size.Y);
        // What is hidden leaves no gap.
        grid.Find("0")!.Object.Active = false;
        Assert.Equal(new(24, 100, 418, 168), PlaceOf(grid.Find("1")!));
        ((RectTransform)grid).Resize(new(1000, 0));
        // In 1000 units only two columns fit, 852 wide, which leaves 74 on either side. With tile
        // 0 hidden, tile 3 is the third one shown and opens the second row, at 100 + 186.
        Assert.Equal(new(74, 286, 418, 168), PlaceOf(grid.Find("3")!));
    }

    /// <summary>
    /// Five tiles of 100 by 50 in a box of 220 by 110. Two fixed rows need three columns, so the
    /// width grows to 300 and the height stays. One fixed column needs 5 * 50 = 250 in height. With
    /// fillsParent the three rows need only 150, and the parent's 600 wins.
    /// </summary>
    [Theory]
    [InlineData("fitsContent='true' constraint='FixedRowCount' constraintCount='2'", 300, 110)]
    [InlineData("fitsContent='true' constraint='FixedColumnCount' constraintCount='1' startAxis='Vertical'", 220, 250)]
    [InlineData("fillsParent='true'", 220, 600)]
    public void What_scrolls_in_a_grid_has_room_for_all_of_it(string settings, int width, int height)
    {
        string tiles = string.Concat(Enumerable.Repeat("<Box at='0,0 100x50' />", 5));
        var grid = Show($"<Box at='0,0 800x600'> <Box at='0,0 220x110'> <GridLayout {settings} /> {tiles} </Box> </Box>").Find<GridLayout>()!;
        global::Engine.Interface.Refresh();
        Assert.Equal(new(width, height), grid.Rectangle.Size);
    }

    [Fact]
    public void Lines_of_things_follow_their_contents_from_the_inside_out()
    {
        var row = Show("""
            <Box name="Row" at="R24,24 0x50">
              <HorizontalLayout spacing="10" padding="5,0,5,0" fitsContent="true" />
              <Box name="Tape" at="0,0 0x50"> <TextFrame text="#label" padding="20" /> <Text id="label" fill="0" text="あい" fontSize="20" /> </Box>
              <Box name="Button" at="0,0 100x50" />
            </Box>
            """).Transform.Find("Row")!;
        Loop.Step();
        // Two characters of 20 and the padding of 20 make the tape 60 wide, and the row is 5 + 60
        // + 10 + 100 + 5 = 180. X is overwritten, so it isn't compared. The button starts at 5 +
        // 60 + 10 = 75 within the row.
        Assert.Equal(new(1165, 24, 180, 50), PlaceOf(row) with { X = 1165 });
        Assert.Equal(PlaceOf(row).X + 75, PlaceOf(row.Find("Button")!).X);
        row.Find("Tape/label")!.Object.Get<Text>()!.Value = "あいうえ";
        Loop.Step();
        // Two more characters widen the tape by 40, and the row has to follow although only the
        // innermost text was touched.
        Assert.Equal(220, PlaceOf(row).Width);
    }

    [Theory]
    [InlineData(300, 1)]
    [InlineData(140, 2)]
    public void Long_lists_use_few_rows(int width, int columns)
    {
        var list = Show($"""
            <Image name="View" at="0,0 300x400" sprite="box">
              <ScrollArea content="#rows" />
              <Box id="rows" at="0,0 300x0"> <RowList spacing="20,0" margin="0,30" /> <Text at="0,0 {width}x100" /> </Box>
            </Image>
            """).Find<RowList>()!;
        list.Show(500 * columns, (row, item) => row.Get<Text>()!.Value = $"{item}");
        var content = (RectTransform)list.Transform;
        var area = list.Object.FindAbove<ScrollArea>()!;
        // 500 rows of 100 and a margin of 30, less the 400 that the view shows. Two columns of 140
        // with a gap of 20 fill the same 300 units, so twice the items give the same height.
        Assert.Equal(49_630, area.MaxPosition.Y);
        // The jumps go far ahead and back again, so rows that were used for one place must be
        // filled anew for another.
        foreach (int first in new[] { 0, 3, 250, 496, 7 })
        {
            area.Position = new(0, first * 100);
            Loop.Step();
            var shown = content.Children.Where(c => c.Object.Active).OrderBy(c => PlaceOf(c).Y)
                .ThenBy(c => PlaceOf(c).X).Select(c => c.Object.Get<Text>()!.Value);
            Assert.Equal(Enumerable.Range(first * columns, 4 * columns).Select(i => $"{i}"), shown);
        }
        // Rows that scroll out are used again: the list holds at most one row more than the four
        // that are seen.
        Assert.InRange(content.Children.Count, 4 * columns, 5 * columns);
        list.Reveal(100 * columns);
        // Reveal centres the row: its upper edge at 10000, plus half its height, less half the
        // view.
        Assert.Equal(100 * 100 + 50 - 200, area.Position.Y);
        Assert.Equal(
            [.. Enumerable.Range(0, columns).Select(i => i * 160f)],
            content.Children.Select(c => PlaceOf(c).X - PlaceOf(content).X).Distinct().Order());
    }

    /// <summary>
    /// Nothing is asserted, as a clash of names would have to make Show throw. If {self} were a
    /// bare running number, "part" with 11 and "part1" with 1 would both read "part11", and 120
    /// elements are enough to get there.
    /// </summary>
    [Fact]
    public void Elements_of_the_style_sheet_never_share_their_parts_names()
    {
        StyleSheet.Current = StyleSheet.Read("""
            <Style>
              <Recipe name="One"> <Box> <Box id="part{self}" /> </Box> </Recipe>
              <Recipe name="Two"> <Box> <Box id="part1{self}" /> </Box> </Recipe>
            </Style>
            """, "Style.xml");
        Show(string.Concat(Enumerable.Repeat("<One /> <Two />", 60)));
    }
}
