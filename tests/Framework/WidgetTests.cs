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
