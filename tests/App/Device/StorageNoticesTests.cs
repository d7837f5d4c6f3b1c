/*
 * Checks what a player is told when his record is missing, damaged or can't be written. The
 * constructor leaves a saved record behind, each test then harms the files in Folder, and Restart
 * makes the game read them again. StorageNotices has to be instantiated before the record is
 * opened or saved, and frames must pass before Told can see a dialog.
 */
using Tests.Framework;
using Vemlo;

namespace Tests.App.Device;

/// <summary>What the player reads when his disk fails him.</summary>
public sealed class StorageNoticesTests : TappedGame
{
    /// <summary>
    /// The two saves write 5 and then 6 coins, and memory goes on to 7, so the three states can be
    /// told apart.
    /// </summary>
    public StorageNoticesTests()
    {
        (Data.Name, Data.MuscleCoin) = ("ひなた", 5);
        // Twice, as every record was saved long before a disk fails.
        for (int i = 0; i < 2; i++, Data.MuscleCoin++) Data.Save();
    }

    string FilePath => Path.Combine(Folder, "preferences.json");

    /// <summary>
    /// Null means that no dialog is open, which the tests read as "nothing was told".
    /// </summary>
    string? Told() => Application.TopModal is { } dialog ? string.Join(' ', Texts(dialog.View)) : null;

    /// <summary>He is at home with the record of the time before, and is told once a page stands.</summary>
    [Theory]
    [InlineData(true, "見つかりませんでした")]
    [InlineData(false, "こわれていました")]
    public void A_record_that_was_mended_is_told_when_a_page_stands(bool isGone, string told)
    {
        if (isGone) File.Delete(FilePath); else File.WriteAllText(FilePath, "{");
        Restart();
        StorageNotices.Instantiate();
        Assert.True(Loop.Wait(StorageNotices.OpenRecord()));
        Assert.Equal("ひなた", Data.Name);
        Pass();
        // The record is mended already, but without a page the notice has to wait.
        Assert.Null(Told());
        Application.Switch<ScreenA>();
        Pass();
        Assert.Contains(told, Told());
        Tap("閉じる");
        Assert.Null(Told());
    }

    [Fact]
    public void Who_has_lost_his_record_can_begin_anew_and_keeps_the_old_file()
    {
        // Without the earlier copy nothing can be mended, so he has to be asked.
        File.Delete(SafeFile.Before(FilePath));
        string damaged = File.ReadAllText(FilePath).Replace(GameData.IvSaveKey, "nothing");
        File.WriteAllText(FilePath, damaged);
        Restart();
        StorageNotices.Instantiate();
        foreach (var (choice, goesOn) in new[] { ("閉じる", false), ("はじめから", true) })
        {
            var opening = StorageNotices.OpenRecord();
            Pass();
            // He wants to begin, and doesn't read yet.
            Interface.Refresh();
            // Return must not answer the question: Tap needs the dialog still open, and the choice
            // decides the result.
            Press("Return");
            Tap(choice);
            Assert.Equal(goesOn, Loop.Wait(opening));
        }
        Assert.Equal(0, Data.MuscleCoin);
        Assert.Contains(damaged, Directory.GetFiles(Folder, "*.damaged-*").Select(File.ReadAllText));
        // He knows all that there is to know.
        Application.Switch<ScreenA>();
        Pass();
        Assert.Null(Told());
    }

    [Fact]
    public void Whoever_cant_save_any_more_is_told_at_once_but_not_while_he_reads_something_else()
    {
        StorageNotices.Instantiate();
        Application.Switch<ScreenA>();
        var question = GlobalDialogPresenter.ShowModalAsync("質問");
        Pass();
        // A folder under this name makes saving fail until it is deleted.
        Directory.CreateDirectory(FilePath + ".new");
        Data.MuscleCoin = 7;
        Data.Save();
        Pass();
        Assert.Contains("質問", Told());
        Tap("閉じる");
        Assert.Contains("いま、記録を保存できません", Told());
        Tap("閉じる");
        Data.MuscleCoin = 8;
        // This save fails as well, but he was told once and isn't told again.
        Data.Save();
        Pass();
        Assert.Null(Told());
        Directory.Delete(FilePath + ".new");
        // With the folder gone, the 8 coins that couldn't be saved reach the disk, and Restart
        // reads them.
        Preferences.Flush();
        Restart();
        Assert.Equal((true, 8), (question.IsCompleted, Data.MuscleCoin));
    }
}
