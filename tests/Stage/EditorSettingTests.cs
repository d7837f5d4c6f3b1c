using DALU2;
using Engine;
using Tests.Engine;
using Xunit;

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
}
