using Content.Cast;
using Content.Costumes;
using Content.Stage;

namespace Tests.Costumes;

/// <summary>What the viewer saves changes just that in the content's text.</summary>
public sealed class SavedTextTests
{
    [Theory]
    [InlineData("away", "away home third")]
    [InlineData("third", "third home away")]
    [InlineData("default", "home away third")]
    public void The_costume_that_was_chosen_comes_first(string costume, string order)
    {
        string[] kits = ["home", "away", "third"], rest = ["# Emeric", "outfit top tank"];
        string[] lines = CostumeTables.WithUsual([.. rest, .. kits.Select(kit => $"kit    name {kit}  top 1F7A78")], costume, ["default", "away", "third"]);
        Assert.Equal([.. rest, .. order.Split(' ').Select(kit => $"kit    name {kit}  top 1F7A78")], lines);
    }

    [Fact]
    public void A_look_keeps_its_text_but_for_the_numbers_that_were_turned()
    {
        const string Text = "<!-- Day -->\n<StageLook Sky=\"Day\" KeyStrength=\"1.2\"\n  RimStrength=\"0.50\" />";
        var look = new StageLook { KeyStrength = 1.5f, RimStrength = .5f, BackRim = .25f };
        Assert.Equal("<!-- Day -->\n<StageLook BackRim=\"0.25\" Sky=\"Day\" KeyStrength=\"1.5\"\n  RimStrength=\"0.5\" />",
            LookText.Write(Text, look, ["KeyStrength", "RimStrength", "BackRim", "HeightGradation"]));
    }

    [Fact]
    public void A_man_keeps_his_text_but_for_the_number_that_was_changed()
    {
        const string Text = "# A man of 173 cm\nman    id 15  height 173  yaw 18\nbuild  muscle .1\n";
        Assert.Equal("# A man of 173 cm\nman    id 15  height 180  yaw 18\nbuild  muscle .1  head 1.05\n",
            InstructorText.With(InstructorText.With(Text, "man", "height", 180), "build", "head", 1.05f));
    }
}
