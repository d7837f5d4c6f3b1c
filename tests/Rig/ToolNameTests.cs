using Tavit.Props;

namespace Tests.Rig;

/// <summary>Names and paths by which tools find things.</summary>
public sealed class ToolNameTests
{
    [Fact]
    public void The_usual_costume_comes_first() =>
        Assert.Equal(["Default", "common", "away", "Zoo"], new[] { "Zoo", "common", "away", "Default" }.Order(new CostumeNameComparer()));

    [Theory]
    [InlineData("Assets/HM/Game/Model/chara/Emeric/Hair/TiedBack/x.model", "Emeric", "Emeric/Hair/TiedBack")]
    [InlineData("Chara/Emeric/Hair", "Emeric", null)]
    [InlineData("Assets/Chara", null, null)]
    [InlineData("Assets/Emeric", null, null)]
    public void A_path_tells_whose_part_it_is(string path, string? character, string? part) =>
        Assert.Equal((character, part), (GamePathUtil.GetCharacterNameFromPath(path), GamePathUtil.GetCostumeLocationFromPath(path)?.ToString()));

    [Theory]
    [InlineData("Emeric", "away", "cup", "Template/Prop/Chara/tea/cup")]
    [InlineData(" emeric ", "AWAY ", "Cup", "Template/Prop/Chara/tea/cup")]
    [InlineData("Nilo", "default", "mic", "Template/Prop/Chara/common/mic")]
    [InlineData("Nilo", "away", "mic", "Template/Prop/Chara/Nilo/away/awaymicNilo")]
    [InlineData("Nilo", "Default", "cup", "Template/Prop/Chara/Nilo/Default/cupNilo")]
    public void Props_lie_where_their_table_says_or_where_their_names_lead(string character, string costume, string prop, string path)
    {
        var props = CharacterPropLocationDatabase.CreateInstance(
            [new("Emeric", "away", " cup", "tea/cup.template"), new("*", "default", "mic", "common/mic.template")]);
        Assert.Equal(path, props.FindTemplateResourcePath(character, costume, prop));
    }

    [Fact]
    public void Names_are_found_by_the_first_two_parts_of_an_identifier()
    {
        var names = CharaNameDatabase.LoadFromCSVText("abc_001,一,One\n// abc_001,二,Two\nabc_002,,Gap\nABC_001\t三\tThree\tmore\n[rest]\nabc_003,四,Four")!;
        Assert.Equal(
            ["Three", "Three", null, null],
            new[] { "abc_001", "abc_001_02", "abc_002", "abc_003" }.Select(id => names.FindEntryByID(id)?.alphabetName));
    }
}
