/*
 * Checks that preferences reach their file and come back from it, also when the culture changes,
 * the game closes, the file is damaged or a write fails. The tests set values, cause a write by
 * Flush, by stepping the loop or by closing the game, and then look at the file or call Reload.
 * Reload matters: without it, Get could answer from memory and prove nothing about the file.
 */
using System.Globalization;
using System.Text.Json;
using Tests.Engine.Graphics;

namespace Tests.Engine;

public sealed class PreferencesTests : DeviceTest
{
    string FilePath => Path.Combine(Folder, "preferences.json");

    [Fact]
    public void Values_outlive_the_program_in_every_language()
    {
        var culture = CultureInfo.CurrentCulture;
        try
        {
            // German writes .1 as "0,1". Writing under one culture and reading under another shows
            // that the stored numbers depend on neither.
            CultureInfo.CurrentCulture = CultureInfo.GetCultureInfo("de-DE");
            Preferences.Set("count", -7);
            Preferences.Set("volume", .1f);
            Preferences.Set("name", "さゆる\n\"x\"");
            Preferences.Set("old", 1);
            Preferences.Delete("old");
            Preferences.Flush();
            CultureInfo.CurrentCulture = CultureInfo.GetCultureInfo("ar-SA");
            Preferences.Reload();
            Assert.Equal(-7, Preferences.Get("count", 0));
            Assert.Equal(.1f, Preferences.Get("volume", 0f));
            Assert.Equal("さゆる\n\"x\"", Preferences.Get("name", ""));
            Assert.False(Preferences.Has("old"));
            // The stored text is no number, so asking for an int gives the fallback.
            Assert.Equal(5, Preferences.Get("name", 5));
        }
        finally
        {
            CultureInfo.CurrentCulture = culture;
        }
    }

    [Fact]
    public void Changes_are_written_by_themselves_soon_after()
    {
        Loop.Begin();
        long start = Environment.TickCount64;
        Preferences.Set("volume", .1f);
        Loop.Step();
        Preferences.Set("volume", .2f);
        // On a busy machine the first change may have waited long enough already.
        bool areTogether = Environment.TickCount64 - start < 500;
        Loop.Wait(Frames.Until(() => File.Exists(FilePath) && Written() == "0.2").AsTask());
        // Two changes made within half a second must share one write. An earlier version of the
        // file beside it would show that there were two.
        Assert.False(areTogether && File.Exists(SafeFile.Before(FilePath)));

        // Numbers are stored as JSON strings, hence GetString and the comparison with "0.2".
        string? Written() => JsonDocument.Parse(File.ReadAllText(FilePath)).RootElement.GetProperty("volume").GetString();
    }

    [Fact]
    public void What_was_changed_just_before_the_window_closes_is_kept()
    {
        Preferences.Set("volume", 3);
        // There is no further frame.
        Game.Quit();
        Game.Run(HiddenWindow.Open(), static () => { });
        Game.Open(null);
        Preferences.Reload();
        Assert.Equal(3, Preferences.Get("volume", 0));
    }

    [Fact]
    public void A_file_that_is_damaged_from_outside_is_kept_aside()
    {
        File.WriteAllText(FilePath, "{\"SaveData_Key_V\": \"abc");
        Assert.False(Preferences.Has("SaveData_Key_V"));
        Preferences.Set("volume", 1);
        Preferences.Flush();
        // Single also demands that the damaged file was set aside exactly once.
        Assert.Equal("{\"SaveData_Key_V\": \"abc", File.ReadAllText(Directory.GetFiles(Folder, "*.damaged-*").Single()));
    }

    [Fact]
    public void What_a_full_disk_refused_is_written_when_there_is_room()
    {
        // A directory in the place of the ".new" file makes the write fail, as a full disk would.
        Directory.CreateDirectory(FilePath + ".new");
        Preferences.Set("coins", 3);
        Assert.ThrowsAny<Exception>(Preferences.Flush);
        Directory.Delete(FilePath + ".new");
        // Nothing was set since the failure, so the refused change must still count as unwritten.
        Preferences.Flush();
        Preferences.Reload();
        Assert.Equal(3, Preferences.Get("coins", 0));
    }
}
