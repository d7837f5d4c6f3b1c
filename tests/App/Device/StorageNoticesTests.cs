using Tests.Framework;
using Vemlo;

namespace Tests.App.Device;

/// <summary>What the player reads when his disk fails him.</summary>
public sealed class StorageNoticesTests : SmallGame
{
    readonly TestApplication application;

    public StorageNoticesTests()
    {
        application = TestApplication.Start();
        Content.AddViews();
        application.ResourceLoader = new ResourcesResourceLoader();
        (Data.Name, Data.MuscleCoin) = ("ひなた", 5);
        // Twice, as every record was saved long before a disk fails.
        for (int i = 0; i < 2; i++, Data.MuscleCoin++) Data.Save();
    }

    string FilePath => Path.Combine(Folder, "preferences.json");

    public override void Dispose()
    {
        application.Dispose();
        base.Dispose();
    }

    static void Pass(float seconds)
    {
        for (double end = Time.Now + seconds; Time.Now < end;) Loop.Step();
    }

    string? Told() => application.TopModal is { } dialog ? string.Join(' ', dialog.View.Object.FindAll<Text>().Select(text => text.Value)) : null;

    void Tap(string text)
    {
        application.TopModal!.View.Object.FindAll<ButtonView>()
            .First(button => button.Object.FindAll<Text>().Any(label => label.Value == text)).OnPointerClick(null!);
        Pass(1);
    }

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
        Pass(1);
        Assert.Null(Told());
        application.Switch<ScreenA>();
        Pass(1);
        Assert.Contains(told, Told());
        Tap("閉じる");
        Assert.Null(Told());
    }

    [Fact]
    public void Who_has_lost_his_record_can_begin_anew_and_keeps_the_old_file()
    {
        File.Delete(SafeFile.Before(FilePath));
        string damaged = File.ReadAllText(FilePath).Replace(GameData.IvSaveKey, "nothing");
        File.WriteAllText(FilePath, damaged);
        Restart();
        StorageNotices.Instantiate();
        foreach (var (choice, goesOn) in new[] { ("閉じる", false), ("はじめから", true) })
        {
            var opening = StorageNotices.OpenRecord();
            Pass(1);
            Tap(choice);
            Assert.Equal(goesOn, Loop.Wait(opening));
        }
        Assert.Equal(0, Data.MuscleCoin);
        Assert.Contains(damaged, Directory.GetFiles(Folder, "*.damaged-*").Select(File.ReadAllText));
        // He knows all that there is to know.
        application.Switch<ScreenA>();
        Pass(1);
        Assert.Null(Told());
    }

    [Fact]
    public void Whoever_cant_save_any_more_is_told_at_once_but_not_while_he_reads_something_else()
    {
        StorageNotices.Instantiate();
        application.Switch<ScreenA>();
        var question = GlobalDialogPresenter.ShowModalAsync("質問");
        Pass(1);
        Directory.CreateDirectory(FilePath + ".new");
        Data.MuscleCoin = 7;
        Data.Save();
        Pass(1);
        Assert.Contains("質問", Told());
        Tap("閉じる");
        Assert.Contains("いま、記録を保存できません", Told());
        Tap("閉じる");
        Data.MuscleCoin = 8;
        Data.Save();
        Pass(1);
        Assert.Null(Told());
        Directory.Delete(FilePath + ".new");
        Preferences.Flush();
        Restart();
        Assert.Equal((true, 8), (question.IsCompleted, Data.MuscleCoin));
    }
}
