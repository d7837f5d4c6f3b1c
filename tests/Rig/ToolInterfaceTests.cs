using Tests.Engine.Interface;

namespace Tests.Rig;

public sealed class ToolInterfaceTests : InterfaceTest
{
    [Theory]
    [InlineData(400, 234)]
    [InlineData(150, 20)]
    public void One_element_of_a_row_takes_what_the_others_leave(float width, float rest)
    {
        var row = GUIUtilities.GetRowElementRects(new(5, 7, width, 30), 8, [100, GUIUtilities.ElementAutoSize, 50], 20);
        Assert.Equal([new Rect(5, 7, 100, 30), new(113, 7, rest, 30), new(121 + rest, 7, 50, 30)], row);
    }

    [Fact]
    public void A_number_stays_until_another_one_is_written()
    {
        var text = Show("<TextField at='0,0 100x40' />").Find<TextField>()!;
        var number = new NumberField<int>(text, 5);
        text.Value = "5a";
        Assert.Equal((5, "5a"), (number.Value, text.Value));
        text.Value = "12";
        Assert.Equal(12, number.Value);
    }

    [Fact]
    public void A_number_that_was_corrected_while_it_was_written_stands_in_its_field_afterwards()
    {
        var text = Show("<TextField at='0,0 100x40' />").Find<TextField>()!;
        var number = new NumberField<int>(text, 5);
        number.Changed += written => number.Value = Math.Max(written, 3);
        Click(20, 20);
        Type(InputKind.Text, "1");
        Assert.Equal((3, "1"), (number.Value, text.Value));
        Key("Return");
        Assert.Equal("3", text.Value);
    }

    [Fact]
    public void A_search_follows_what_is_written_and_can_be_emptied()
    {
        var search = Show("""
            <Image at="0,0 300x50" sprite="box"> <SearchUI _field="#text" _clearButton="#clear" />
              <TextField id="text" at="0,0 240x50" /> <Image id="clear" at="250,0 50x50" sprite="box" /> </Image>
            """).Find<SearchUI>()!;
        Assert.True(search.IsMatch("cheer"));
        Click(20, 20);
        Type(InputKind.Text, "Wa");
        Loop.Step();
        Assert.Equal((true, false), (search.IsMatch("wave_51"), search.IsMatch("cheer")));
        Click(270, 20);
        Assert.Equal(("", true), (search.FilterText, search.HasFocus));
    }
}
