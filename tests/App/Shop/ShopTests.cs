/*
 * Drives the shop page through its own buttons and checks what is shown, what is saved and what is
 * heard. Open ships a small set of tables, saves the coins and switches to the page; Tap then
 * clicks a button several times and lets frames pass. Preferences and GameData are reloaded before
 * the record is checked, so the checks see what was saved and not what was only in memory. Each
 * sound is published at a level of its own, by which the tests tell from the output what is
 * playing.
 */
using Tests.Client;
using Tests.Framework;
using Vemlo;
using Vemlo.Tables;

namespace Tests.App;

/// <summary>The real shop with its views, sounds and record, tapped faster than anybody should.</summary>
public sealed class ShopTests : AudioTest, IDisposable
{
    const int Taps = 3;
    readonly TestApplication application;

    public ShopTests()
    {
        application = TappedGame.Start();
        Preferences.Reload();
        GameData.Reload();
        // Page music sounds at .1 and songs 1 to 3 at .2, .4 and .6. The catalog is loaded last,
        // when all of them are published.
        Publish("system_bgm/bgm_main_page", .1f);
        foreach (int song in new[] { 1, 2, 3 }) Publish($"songs/{song}", .2f * song, cue: "preview");
        LoadCatalog();
    }

    /// <summary>
    /// Hides the base method. Because the class names IDisposable again, a call through that
    /// interface arrives here; without that it would reach the base alone and leave the application
    /// running.
    /// </summary>
    public new void Dispose()
    {
        application.Dispose();
        base.Dispose();
        Preferences.Reload();
        GameData.Reload();
    }

    /// <summary>
    /// Asks for the instance at each use, so that no test holds on to one from before a Reload.
    /// </summary>
    static GameData Data => GameData.Instance;

    /// <summary>
    /// The price is asked without a separator, while balances have one. In the row with 500 coins
    /// and a price of 1200 the dialog shows -700, but 500 are left because nothing is bought.
    /// </summary>
    [Theory]
    [InlineData("song", 1200, 1200, "1200", "1,200", "0", 0)]
    [InlineData("song", 9999, 1500, "1500", "9,999", "8,499", 8499)]
    [InlineData("song", 500, 1200, "1200", "500", "-700", 500)]
    [InlineData("song", 0, 0, "0", "0", "0", 0)]
    [InlineData("instructor", 1200, 250, "250", "1,200", "950", 950)]
    [InlineData("instructor", 249, 250, "250", "249", "-1", 249)]
    public void An_exchange_happens_once_or_not_at_all(string kind, int coins, int price, string asked, string before, string after, int left)
    {
        bool isMusic = kind == "song";
        Open(coins, price);
        if (!isMusic) application.CurrentPresenter!.View!.Object.Find<ShopView>()!.SwitchTab(1);
        Tap("Exchange");

        var question = Assert.IsType<ShopConfirmDialogPresenter>(application.TopModal).View;
        string[] texts = [.. question.Object.FindAll<Text>().Select(text => text.Value)];
        Assert.Contains(before, texts);
        Assert.Contains(after, texts);
        Assert.Contains(texts, text => text.StartsWith($"{asked}枚"));
        // Having exactly the price is enough, and a price of 0 can be paid with no coins.
        bool isAffordable = price <= coins;
        Assert.Equal(isAffordable, question.Find("Decide").Object.Active);
        Tap(isAffordable ? "Decide" : "Cancel");

        // A purchase leaves a dialog on top, while Cancel leads back to the bare page.
        Assert.Equal(isAffordable, application.TopModal != null);
        Assert.Contains(isAffordable ? after : before, application.CurrentPresenter!.View!.Object.FindAll<Text>().Select(text => text.Value));
        Preferences.Reload();
        GameData.Reload();
        Assert.Equal(left, Data.MuscleCoin);
        // Counting instead of searching shows an item that repeated taps unlocked twice.
        Assert.Equal(isAffordable ? 1 : 0, (isMusic ? Data.UnlockedMusicIds : Data.UnlockedCharacterIds).Count(id => id == 1));
    }

    [Fact]
    public void Impatient_taps_buy_nothing()
    {
        Open(coins: 300, price: 100);
        // The first click on Decide comes 38 frames after the first on Exchange: 3 within Tap and
        // 35 of rest. That is too early to count, so the same dialog is still open 60 frames
        // later.
        Tap("Exchange", restingFrames: 35);
        Tap("Decide");
        Assert.IsType<ShopConfirmDialogPresenter>(application.TopModal);
        Assert.Equal(300, Data.MuscleCoin);
    }

    [Theory]
    [InlineData("song")]
    [InlineData("instructor")]
    public void Hearts_are_kept_until_they_are_taken_back(string kind)
    {
        bool isMusic = kind == "song";
        Open(100, 100);
        var shop = application.CurrentPresenter!.View!.Object.Find<ShopView>()!;
        if (!isMusic) shop.SwitchTab(1);
        // A heart is known by its two children, On and Off. The first one belongs to item 1.
        var heart = shop.Object.FindAll<ButtonView>()
            .First(button => button.Object.Transform.Find("On") != null && button.Object.Transform.Find("Off") != null);
        foreach (bool isLiked in new[] { true, false })
        {
            heart.OnPointerClick(null!);
            Step(60);
            Assert.Equal(isLiked, heart.Object.Transform.Find("On")!.Object.Active);
            Preferences.Reload();
            GameData.Reload();
            Assert.Equal(isLiked ? [1] : [], isMusic ? Data.FavoritedMusicIds : Data.FavoritedCharacterIds);
            // Song and instructor share the number 1, so a heart put into the wrong list would
            // show here.
            Assert.Empty(isMusic ? Data.FavoritedCharacterIds : Data.FavoritedMusicIds);
        }
    }

    /// <summary>Only what really plays looks so, and two songs never sound together.</summary>
    [Fact]
    public void Songs_can_be_heard_in_a_hurry()
    {
        Open(100, 100);
        ButtonView[] previews = [.. application.CurrentPresenter!.View!.Object.FindAll<PreviewButtonView>()];
        // On, off and on again while it loads.
        for (int i = 0; i < 3; i++) previews[0].OnPointerClick(null!);
        // Three clicks in one frame end with the preview on, and .2 is the level of song 1.
        Await(() => MathF.Abs(Now - .2f) < .001f);

        foreach (var button in previews[1..]) button.OnPointerClick(null!);
        Await(() => Now > .59f);
        Assert.Equal(3, SongPreview.CurrentId);
        Assert.Equal([false, false, true], previews.Select(button => button.Object.Transform.Find("Stop")!.Object.Active));

        // Off and on again, before the first has faded.
        previews[2].OnPointerClick(null!);
        previews[2].OnPointerClick(null!);
        Await(() => Now > .59f);
        // Looks at the whole recording: song 3 over the page music would reach .7, and over song 2
        // it would reach 1.
        Assert.InRange(Recording.Samples.ToArray().Max(), .59f, .61f);

        // Opening the dialog ends the preview, and the page music comes back at .1. An id of 0
        // means that no song is chosen.
        Tap("Exchange");
        Await(() => MathF.Abs(Now - .1f) < .001f);
        Assert.Equal(0, SongPreview.CurrentId);
    }

    [Fact]
    public void Songs_that_cant_be_had_give_the_page_its_music_back()
    {
        Open(100, 100);
        // The gate starts with no permits and holds the answers back, so both songs are tapped
        // before either one fails.
        using var slow = new ContentServer(Host("")) { Gate = new(0) };
        slow.Faults["/songs/"] = Answer.Missing;
        Manager.SetHost(slow.Address);
        foreach (var button in application.CurrentPresenter!.View!.Object.FindAll<PreviewButtonView>().Take(2)) button.OnPointerClick(null!);
        Assert.Equal(2, SongPreview.CurrentId);
        slow.Gate.Release(100);
        Await(() => SongPreview.CurrentId == 0 && MathF.Abs(Now - .1f) < .001f);
    }

    /// <summary>Three songs and an instructor, whose numbers are no one's gift.</summary>
    void Open(int coins, int price)
    {
        SmallGame.Ship(new(new CharacterTable([new(1, "テオ", MuscleCoin: price)]),
            new MusicTable([.. new[] { 1, 2, 3 }.Select(id => new Music(id, $"曲{id}", MuscleCoin: price))])));
        // Saved before the page opens, so that the balance survives the reloads even in tests that
        // buy nothing.
        Data.MuscleCoin = coins;
        Data.Save();
        Loop.Wait(application.SwitchPresenterAsync<ShopPresenter>(RootTransitionType.Default, clearHistory: true));
        Step(30);
    }

    /// <summary>Several taps on the topmost button of that name, some in one frame; then everything comes to rest.</summary>
    void Tap(string button, int restingFrames = 60)
    {
        // An open dialog goes before the page. Among buttons of one name the first is taken, which
        // on the shop page is that of item 1.
        var view = application.TopModal?.View ?? (View)application.CurrentPresenter!.View!;
        var target = view.Object.FindAll<ButtonView>().First(b => b.Object.Name == button);
        for (int i = 0; i < Taps; i++)
        {
            // Two clicks in one frame, over three frames, make six in all. They go to the same
            // button even after the first has opened or closed something.
            target.OnPointerClick(null!);
            target.OnPointerClick(null!);
            Step(1);
        }
        Step(restingFrames);
    }
}
