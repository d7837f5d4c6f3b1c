/*
 * Carries an author's viewing choices over to the next use by copying them to and from the
 * Preferences. LoadPreferences builds a fresh object from the stored values; SavePreferences
 * writes the fields of one object back and then asks for a flush. Changing a field stores nothing
 * by itself, so a change lasts only once SavePreferences has run. A new choice needs a key, a
 * field, and a place in both methods.
 */
namespace DALU2;

/// <summary>How an author wants to look at a show; kept in the <see cref="Preferences"/>.</summary>
public sealed class LiveEditorSetting
{
    /// <summary>
    /// Loading and saving both go through these names, so each value is looked for where it was
    /// written. With another text behind a key, what is already stored under the old text would no
    /// longer be read.
    /// </summary>
    public static class PrefsKeys
    {
        public const string SceneViewAutoCameraSwitch = "LiveEditorSetting.SceneViewAutoCameraSwitch",
            SceneViewCamera = "LiveEditorSetting.SceneViewCamera", PlaySpeed = "LiveEditorSetting.PlaySpeed",
            // The name is older than the meaning.
            IsCharacterNormalSize = "LiveEditorSetting.IsCharacterActualSize",
            DisplayAspectRangeUI = "LiveEditorSetting.DisplayAspectRangeUI", DisplayAspectRangeUILine = "LiveEditorSetting.DisplayAspectRangeUILine",
            DisplayAspectRangeUILyrics = "LiveEditorSetting.DisplayAspectRangeUILyrics", PlaySPPNearTime = "LiveEditorSetting.PlaySPPFromNearTime",
            PlayTimelineBranchNearTime = "LiveEditorSetting.PlayTimelineBranchNearTime";
    }

    public bool SceneViewAutoCameraSwitch, SceneViewCamera;
    public float PlaySpeed = 1;
    /// <summary>All performers are as tall as the man for whom the show was made.</summary>
    public bool IsCharacterNormalSize = true;
    public bool DisplayAspectRangeUI, DisplayAspectRangeUILine, DisplayAspectRangeUILyrics;
    /// <summary>Playing begins shortly before the section, not with the song.</summary>
    public bool PlaySPPNearTime, PlayTimelineBranchNearTime;

    public static LiveEditorSetting LoadPreferences()
    {
        return new()
        {
            SceneViewAutoCameraSwitch = IsOn(PrefsKeys.SceneViewAutoCameraSwitch), SceneViewCamera = IsOn(PrefsKeys.SceneViewCamera),
            PlaySpeed = Preferences.Get(PrefsKeys.PlaySpeed, 1f), IsCharacterNormalSize = IsOn(PrefsKeys.IsCharacterNormalSize),
            DisplayAspectRangeUI = IsOn(PrefsKeys.DisplayAspectRangeUI), DisplayAspectRangeUILine = IsOn(PrefsKeys.DisplayAspectRangeUILine),
            DisplayAspectRangeUILyrics = IsOn(PrefsKeys.DisplayAspectRangeUILyrics), PlaySPPNearTime = IsOn(PrefsKeys.PlaySPPNearTime),
            PlayTimelineBranchNearTime = IsOn(PrefsKeys.PlayTimelineBranchNearTime),
        };

        // Switches are kept as whole numbers: 1 is on, while 0, a missing key or another number,
        // such as 2, is off.
        static bool IsOn(string key) => Preferences.Get(key, 0) == 1;
    }

    public void SavePreferences()
    {
        foreach (var (key, isOn) in new (string, bool)[]
            {
                (PrefsKeys.SceneViewAutoCameraSwitch, SceneViewAutoCameraSwitch), (PrefsKeys.SceneViewCamera, SceneViewCamera),
                (PrefsKeys.IsCharacterNormalSize, IsCharacterNormalSize), (PrefsKeys.DisplayAspectRangeUI, DisplayAspectRangeUI),
                (PrefsKeys.DisplayAspectRangeUILine, DisplayAspectRangeUILine), (PrefsKeys.DisplayAspectRangeUILyrics, DisplayAspectRangeUILyrics),
                (PrefsKeys.PlaySPPNearTime, PlaySPPNearTime), (PrefsKeys.PlayTimelineBranchNearTime, PlayTimelineBranchNearTime),
            })
            Preferences.Set(key, isOn ? 1 : 0);
        // Stands outside the loop because it is a float and not a switch; loading takes 1 when
        // nothing is stored.
        Preferences.Set(PrefsKeys.PlaySpeed, PlaySpeed);
        Preferences.TryFlush();
    }
}
