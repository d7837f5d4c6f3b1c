using Engine;
using Tavit;
using Tests.Engine;
using Xunit;

namespace Tests.Rig;

public sealed class ToolInterfaceTests : WorldTest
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
        var text = new SceneObject("field", transform: new RectTransform()).Add<TextField>();
        var number = new NumberField<int>(text, 5);
        text.Value = "5a";
        Assert.Equal((5, "5a"), (number.Value, text.Value));
        text.Value = "12";
        Assert.Equal(12, number.Value);
    }
}
