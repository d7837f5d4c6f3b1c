using R3;
using Tests.Engine.Interface;

namespace Tests.Framework;

public sealed class WidgetTests : InterfaceTest
{
    // Widths are counted in characters.
    [Theory]
    [InlineData(3, "あいう。えお", "あいう。|えお")]
    [InlineData(3, "あい（うえ", "あい|（うえ")]
    // Too narrow for a bracket and what it opens.
    [InlineData(1, "（あい", "（あ|い")]
    [InlineData(3, @"あ\nいうえお", "あ|いうえ|お")]
    public void A_text_that_breaks_itself_keeps_marks_and_brackets_where_they_belong(int width, string text, string expected)
    {
        var written = Show($"""<HyphenationText at="0,0 {width * 20 + 1}x100" fontSize="20" />""").Find<HyphenationText>()!;
        written.Value = text;
        Assert.Equal(expected.Split('|'), written.Lines);
    }

    /// <summary>It shrinks under a press, away from a pointer at its edge.</summary>
    [Theory]
    [InlineData("nothing", true)]
    [InlineData("the hand trembles", true)]
    [InlineData("the button moves", true)]
    [InlineData("the pointer leaves", false)]
    [InlineData("the button vanishes", false)]
    [InlineData("something covers it", false)]
    public void A_button_is_clicked_at_every_edge_and_corner_by_who_presses_and_releases_in_one_place(string meanwhile, bool isClick)
    {
        foreach (int x in (int[])[101, 300, 499])
            foreach (int y in (int[])[101, 150, 199])
            {
                if ((x, y) == (300, 150)) continue;
                var view = Show("""<Image at="100,100 400x100" sprite="box"> <ButtonView /> </Image>""");
                var button = view.Find<ButtonView>()!;
                int clicks = 0;
                using var listening = button.OnClickObservable.Subscribe(_ => clicks++);
                Press(x, y);
                Run(.3);
                int way = meanwhile switch { "the hand trembles" => 2, "the pointer leaves" => 20, _ => 0 };
                if (meanwhile == "the button moves") button.Transform.LocalPosition += new Vector3(0, 150, 0);
                if (meanwhile == "the button vanishes") button.Object.Active = false;
                var cover = meanwhile == "something covers it" ? Show("""<Image fill="0" sprite="box" />""", depth: 1) : null;
                Run(.3);
                Release(x + Math.Sign(x - 300) * way, y + Math.Sign(y - 150) * way);
                Assert.Equal((x, y, isClick ? 1 : 0), (x, y, clicks));
                cover?.Destroy();
                view.Destroy();
            }
    }

    [Fact]
    public void A_held_button_repeats_until_it_is_left()
    {
        var button = Show("""<Image at="0,0 100x100" sprite="box"> <ButtonView /> </Image>""").Find<ButtonView>()!;
        int repeats = 0, longPresses = 0;
        using var listening = button.OnPointerDownRepeatObservable(holdTime: .5f, interval: .1f).Subscribe(_ => repeats++);
        using var waiting = button.OnClickLongObservable.Subscribe(_ => longPresses++);
        Click(50, 50);
        Run(1);
        Assert.Equal((1, 0), (repeats, longPresses));
        Press(50, 50);
        Run(.85);
        Assert.Equal((5, 1), (repeats, longPresses));
        Move(300, 50);
        Run(1);
        Assert.Equal(5, repeats);
    }
}
