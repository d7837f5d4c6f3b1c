/*
 * Opens the record pages in a running scene, taps through them and compares the texts that they
 * show. The constructor ships five awards of its own, and the tests fill Data before they call
 * Open, which starts at the top page and may tap one button to go further. Touch leaves the game
 * in the middle of its answer, so a second input can follow at once, while Tap is used where the
 * result is read next. The statistics are checked as rows, without a page.
 */
using Tests.Framework;
using Vemlo;

namespace Tests.App.Records;

/// <summary>The real pages, opened and tapped, over a record of the test's choice.</summary>
public sealed class RecordPageTests : TappedGame
{
    public RecordPageTests()
    {
        var facts = Facts().ToImmutableBuilder();
        // Awards 1 and 2 share the order number 5, so their ids have to decide. The first name
        // holds a backslash and an n, which the list shows as a line break.
        facts.ReplaceAll<Award>(
        [
            Award(1, 1, "さ\\nき", 5), Award(2, 1, "あと", 5), Award(3, 1, "最初", 1), Award(4, 2, "べつ", 1), Award(5, 3, "もう一つ", 1),
        ]);
        Ship(facts.Build());
    }

    static Award Award(int id, int category, string name, int order) =>
        new(id, $"賞{id}", name, $"条件{id}", TypeId: 1, CategoryId: category, OrderNum: order);

    static TView? Page<TView>() where TView : RecordNavigatedView => Scene.FindAnywhere<TView>();

    /// <summary>Opens the first page, and from there another one.</summary>
    TView Open<TView>(string? button = null) where TView : RecordNavigatedView
    {
        // The history is cleared, so a page opened from here has only the top page behind it.
        var first = CommonRootPresenter.GetLocator<RecordTopPresenter>();
        Assert.True(Loop.Wait(Application.SwitchPresenterAsync(first, RootTransitionType.Default, clearHistory: true)));
        Pass();
        if (button != null) Tap(button);
        return Page<TView>()!;
    }

    [Fact]
    public void A_page_that_stands_in_the_scene_opens_first()
    {
        var pack = new AssetPack();
        pack.AddMarkup("Scenes/CommonRootScene", """
            <Scene> <Box name="root">
              <CommonRootView _background="#ground" /> <Box id="ground" /> <Box name="mine"> <RecordDailyGraphView /> </Box>
            </Box> </Scene>
            """);
        Resources.Add(pack);
        // The top page is asked for, yet the page found has to be the one in the box of the
        // markup.
        Assert.Equal("mine", Open<RecordDailyGraphView>().Object.Name);
    }

    static void AddCards(int count)
    {
        // The trainers take turns: cards 1 and 3 belong to trainer 1, cards 2 and 4 to trainer 2.
        for (int i = 0; i < count; i++) GameDataUtil.AddStampCard(i % 2 + 1);
    }

    [Fact]
    public void A_page_that_is_still_opening_takes_no_keys()
    {
        var complaints = new List<string>();
        Log.Written += complaints.Add;
        var opening = Application.SwitchPresenterAsync(CommonRootPresenter.GetLocator<RecordTopPresenter>(), RootTransitionType.Default, clearHistory: true);
        // The back key comes in every frame of the opening, so no moment of it is left out.
        while (!opening.IsCompleted)
        {
            Application.CurrentPresenter?.OnBackKey();
            Loop.Step();
        }
        Log.Written -= complaints.Add;
        Assert.Empty(complaints);
        Assert.NotNull(Page<RecordTopView>());
    }

    [Fact]
    public void A_second_tap_opens_nothing_and_back_leads_to_the_top()
    {
        AddCards(1);
        Open<RecordTopView>();
        // No frame passes between the two touches, so the second comes while the first page is
        // still leaving.
        Touch("アワード");
        // Where the status was until now.
        Touch(new Vector2(1100, 500));
        Pass();
        Assert.NotNull(Page<RecordAwardListView>());
        Assert.Null(Page<RecordStatusView>());
        Tap("Back");
        Assert.NotNull(Page<RecordTopView>());
        Assert.Null(Page<RecordAwardListView>());
    }

    [Fact]
    public void A_page_from_which_no_way_leads_on_is_seen_again()
    {
        var page = Open<RecordTopView>();
        // The setting is static and would reach later tests, so it is taken back below.
        Framework.Screen.Failure = "on purpose";
        var leaving = Application.SwitchPresenterAsync<ScreenB>(RootTransitionType.Default, clearHistory: false);
        Pass(2);
        Tap("閉じる");
        // The change of pages ends only after the dialog is closed, and false says that it failed.
        Assert.False(Loop.Wait(leaving));
        Framework.Screen.Failure = null;
        // The page had begun to fade; at any alpha below 1 he would be left with a page that is
        // partly or wholly invisible.
        Assert.Equal(1, page.Object.Get<Group>()!.Alpha);
    }

    [Fact]
    public void The_album_opens_with_the_newest_card_and_follows_quick_taps()
    {
        AddCards(4);
        var album = Open<RecordStampCardView>("スタンプカード");
        Assert.Contains("4/4", Texts(album));
        Assert.Contains("vol.004", Texts(album));
        // The card is still turning when the first "left" comes, and still changing when the
        // second does: from 4 over 3 to 2.
        Touch("うらがえす");
        Pass(.1);
        Touch("left");
        Pass(.05);
        Tap("left");
        // The card that was asked for last, with its front and its trainer.
        Assert.Contains("2/4", Texts(album));
        Assert.Contains("vol.002", Texts(album));
        Assert.Contains("C51", Texts(album));
        Tap("left");
        // There is nothing before the first one.
        Press("Left");
        Assert.Contains("1/4", Texts(album));
        Tap("right");
        Assert.Contains("2/4", Texts(album));
        // Each tap turns it.
        Touch("うらがえす");
        Tap("うらがえす");
        Assert.Contains("vol.002", Texts(album));
    }

    [Fact]
    public void Awards_stand_in_their_tabs_and_hide_when_they_are_earned()
    {
        // One earned award in each of two tabs: award 1 beside two others, award 4 alone in its
        // own.
        foreach (long id in (long[])[1, 4]) Data.AwardModel.AcquiredAwardTimes[id] = new(2024, 5, 2, 2, 30, 0);
        var list = Open<RecordAwardListView>("アワード");
        // Order number 1 comes first, then the two with 5 by their ids, 1 before 2.
        Assert.Equal(["最初", "さ\nき", "あと"], Names());
        Assert.Contains("1/3", Texts(list));
        Touch("獲得ずみをかくす");
        Assert.Equal(["最初", "あと"], Names());
        // The switch holds in every tab.
        Touch("インストラクター");
        Assert.Equal([], Names());
        Assert.Contains(Texts(list), text => text.Contains("ぜんぶ獲得ずみ"));
        Touch("獲得ずみをかくす");
        Assert.Equal(["べつ"], Names());

        // Hidden items can stay in the scene, so inactive ones are left out. The first text of an
        // item is its award's name.
        string[] Names() => [.. list.Object.FindAll<AwardListItemView>().Where(item => item.IsActive).Select(item => Texts(item)[0])];
    }

    [Theory]
    [InlineData("最初", "賞3 条件3 ")]
    [InlineData("さ\nき", "賞1 条件1 獲得日：2024/05/01")]
    public void A_tap_tells_how_an_award_is_earned_and_on_which_day_it_was(string award, string told)
    {
        // The day lasts until four in the morning.
        Data.AwardModel.AcquiredAwardTimes[1] = new(2024, 5, 2, 2, 30, 0);
        Open<RecordAwardListView>("アワード");
        Tap(award);
        var dialog = Scene.FindAnywhere<AwardListItemDialogView>()!;
        // The first three texts are name, condition and day. Without a day the third is empty,
        // which leaves the space at the end of the first case.
        Assert.Equal(told, string.Join(' ', Texts(dialog)[..3]));
        Tap("閉じる");
        Assert.Null(Scene.FindAnywhere<AwardListItemDialogView>());
    }

    [Fact]
    public void The_statistics_tell_what_the_record_holds()
    {
        AddCards(3);
        // The last card gets 2 stamps and the others 10, which makes 22 days but only 2 full
        // cards, one for each trainer. Only the icons are set, so the days in a row stay at 0.
        foreach (var card in Data.StampCardDatas)
            for (int i = 0; i < (card == Data.StampCardDatas[^1] ? 2 : 10); i++) card.StampDatas[i].StampIcon = TrainingResultStampIcon.Star;
        // 90,059.9996 seconds are 25 hours and 59.9996 seconds. Rounded to whole seconds that is
        // one minute; cut off, it would be none.
        var counts = Data.TrainingData;
        (counts.TrainingTime, Data.ShareCount) = (90_059.9996, 4);
        (counts.TrainingAnimationCount[1], counts.TrainingAnimationCount[21]) = (12, 40);
        // An exercise that came to the game after the record was begun.
        counts.TrainingAnimationCount.Remove(2);
        (counts.InstructorTrainingCount[24], counts.InstructorTrainingCount[9]) = (3, 7);
        string[] rows = [.. RecordStatusPresenter.Rows().Select(row => $"{row.Label}|{row.Value}")];
        Assert.Equal(
        [
            "筋肉ランク|1", "総運動時間|25時間1分", "運動日数|22日 (現在0日連続)", "スタンプカード枚数|2枚", "|C15　1枚", "|C51　1枚", "シェア回数|4回", "各メニューを行った回数|",
            "|　12回", "|　0回",
        ], rows[..10]);
        Assert.Contains("|　40秒", rows);
        // The trainer with the most songs leads, and those with equal counts follow by id, as the
        // three with 0 show.
        Assert.Equal(["インストラクター別曲数|", "|C9　7曲", "|C24　3曲", "|C6　0曲", "|C15　0曲", "|C51　0曲"], rows[^6..]);
    }
}
