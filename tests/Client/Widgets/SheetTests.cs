/*
 * Drives three interface widgets with small markup scenes, simulated pointer input and steps of
 * the game loop. Show builds a scene, Find fetches the widget, and the tests compare positions,
 * counts and fill amounts with values that follow from the sizes in the markup.
 */
using DALU2;
using R3;
using Tests.Engine.Interface;

namespace Tests.Client;

public sealed class SheetTests : InterfaceTest
{
    [Fact]
    public void A_sheet_is_pushed_away_by_speed_and_else_comes_back()
    {
        var sheet = Show(
            """<Box fill="0"> <HalfModal _content="#content" /> <Image id="content" at="0,300 600x450" sprite="box" /> </Box>""")
                .Find<HalfModal>()!;
        var content = (RectTransform)sheet.Transform.Find("content")!;
        float rest = content.AnchoredPosition.Y;
        int swipes = 0;
        sheet.OnSwipeObservable.Subscribe(_ => swipes++);

        Press(100, 400);
        Move(100, 380);
        Move(100, 200);
        // Upwards the sheet gives way only a little: the pointer has gone up 200, the content 30.
        Assert.Equal(rest + 30, content.AnchoredPosition.Y);
        // Far down, but held still before it is let go.
        Move(100, 700);
        Assert.True(content.AnchoredPosition.Y < rest - 200);
        // Holding still lets the speed of the drag die away, so distance alone doesn't count as a
        // swipe.
        for (int i = 0; i < 60; i++) Loop.Step();
        Release(100, 700);
        for (int i = 0; i < 10; i++) Loop.Step();
        Assert.Equal((rest, 0), (content.AnchoredPosition.Y, swipes));

        Press(100, 400);
        // Now the pointer is let go while still moving, with no step in between. That raises one
        // swipe, and switching the object off and on puts the content back at rest.
        for (int y = 420; y <= 520; y += 20) Move(100, y);
        Release(100, 520);
        Assert.Equal(1, swipes);
        sheet.Object.Active = false;
        sheet.Object.Active = true;
        Assert.Equal(rest, content.AnchoredPosition.Y);
    }

    [Theory]
    [InlineData(10, 3, -330)]
    // The last one can't come to the top, and a short list doesn't move at all.
    [InlineData(10, 9, -790)]
    [InlineData(2, 1, 0)]
    public void A_list_opens_at_an_item(int count, int focus, float expected)
    {
        var list = Show("""
            <Image at="0,0 200x300" sprite="box">
              <ScrollArea content="#items" /> <ListScrollView />
              <Box id="items" at="0,0 200x0"> <VerticalLayout spacing="10" fitsContent="true" /> <Box at="0,0 200x500" /> </Box>
            </Image>
            """).Find<ListScrollView>()!;
        var row = new Template("""<Image at="0,0 200x100" sprite="box" />""", "Row.xml");
        var items = Enumerable.Range(0, count).Select(_ => row.Instantiate().Get<Image>()!).ToArray();
        list.Initialize(items, items[focus]);
        // Rows are 110 apart, so item 3 lies at 330. Ten rows are 10 * 100 + 9 * 10 = 1090 high
        // and the window 300, which limits scrolling to 790; two rows need 210 and stay at 0. The
        // box of 500 already in the list doesn't count. The position must hold at once and after
        // the layout has run.
        Assert.Equal(new(0, expected), list.ScrollPosition);
        for (int i = 0; i < 30; i++) Loop.Step();
        Assert.Equal((new Vector2(0, expected), count), (list.ScrollPosition, list.ActiveItems.Count));
    }

    [Fact]
    public void Progress_beyond_its_end_fills_the_gauge_and_no_more()
    {
        var view = Show("""
            <Box> <MusicGameLoadingTransitionView _percentageTexts="#first #second" _progressGauges="#one #two" />
              <Text id="first" at="0,0 90x30" /> <Text id="second" at="0,30 90x30" />
              <Image id="one" at="90,0 300x30" sprite="box" fillAmount="0" /> <Image id="two" at="90,30 300x30" sprite="box" fillAmount="0" />
            </Box>
            """).Find<MusicGameLoadingTransitionView>()!;
        view.OnProgressUpdate(.5f, 0);
        // The second argument picks the text and gauge. The text shows the raw 125%, while the
        // fill stops at 1.
        view.OnProgressUpdate(1.25f, 1);
        Assert.Equal(["50%", "125%"], view.Object.FindAll<Text>().Select(text => text.Value));
        Assert.Equal([.5f, 1], view.Object.FindAll<Image>().Select(gauge => gauge.FillAmount));
    }
}
