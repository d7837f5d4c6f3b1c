using DALU2;

namespace Tests.Stage;

public sealed class EditorSettingTests : DeviceTest
{
    [Fact]
    public void Wishes_for_looking_at_a_show_are_kept()
    {
        var first = LiveEditorSetting.LoadPreferences();
        Assert.Equal((1f, false), (first.PlaySpeed, first.IsCharacterNormalSize));

        new LiveEditorSetting { PlaySpeed = .25f, DisplayAspectRangeUILine = true }.SavePreferences();
        Preferences.Reload();
        var kept = LiveEditorSetting.LoadPreferences();
        Assert.Equal((.25f, true, true, false), (kept.PlaySpeed, kept.IsCharacterNormalSize, kept.DisplayAspectRangeUILine, kept.DisplayAspectRangeUI));
    }

    [Theory]
    [InlineData("", "A C")]
    [InlineData("B A", "B C")]
    [InlineData("D X C", "A C D")]
    public void Variants_of_a_shader_name_only_what_is_unusual(string named, string complete)
    {
        var shader = new ShaderMetaInfoAsset
        {
            KeywordEnums = [new() { Keywords = ["A", "B"] }, new() { Keywords = ["C"] }, new() { Keywords = ["D"], AllowEmpty = true }],
        };
        Assert.Equal(complete.Split(' '), shader.IndexArrayToSortedKeywords(shader.GetIndexArray(named.Split(' '), correctMissingKeyword: true)));
    }
}
