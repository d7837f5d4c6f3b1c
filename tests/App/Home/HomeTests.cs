/*
 * Plays the home page in a real scene: where its button leads, how the companion's line ends and
 * how a new medal is announced. Begin prepares the record, ComeHome enters the page and waits
 * until its view is active, and Repeat presses in frame after frame until something changes. Data
 * must be set before ComeHome. Each test disposes the root that it entered.
 */
using System.Diagnostics;
using Tavit.SceneObjectExtensions;
using Tests.App.Play;
using Vemlo;

namespace Tests.App.Home;

/// <summary>The page itself, with the companion on his stage.</summary>
public sealed class HomeTests : RealDay
{
    /// <summary>
    /// Measured in real time, not in frames. When it runs out, Repeat just ends, and the assertion
    /// after it has to tell what is wrong.
    /// </summary>
    static readonly TimeSpan Patience = TimeSpan.FromMinutes(1);

    /// <summary>A game that was closed in the middle of a day, or before its result was seen, goes on there.</summary>
    [Theory]
    [InlineData("", "talk TrainingPrepare")]
    [InlineData("begun", "TrainingStartPresenter")]
    [InlineData("begun done", "talk TrainingResult about the day")]
    public void The_large_button_leads_to_what_comes_next(string day, string next)
    {
        // The cases build on each other: an untouched menu, one that was started, and one whose
        // programs all have a result that nobody has seen yet.
        var menu = Begin().TrainingMenu!;
        if (day.Contains("begun")) menu.StartTrainingProgram();
        if (day.Contains("done"))
            foreach (var program in menu.Programs) program.SaveResult(new(1, menu.Programs.Count));

        using var root = ComeHome();
        // The page answers once the companion stands there.
        PressReturnWhile(() => root.CurrentPage is HomePresenter);
        // A talk is named by its type and by whether it carries a result; any other page by its
        // class.
        Assert.Equal(next, root.CurrentPage is not TalkPlayPresenter { TalkModel: var talk } ? root.CurrentPage!.GetType().Name
            : $"talk {(TalkType)talk.Talk.TalkTypeId}{(talk.TrainingResultModel == null ? "" : " about the day")}");
    }

    /// <summary>His line is longer than the gesture that goes with it.</summary>
    /// <param name="isTested">The line was chosen in the developer's scene, and a touch on him leads back there.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_companion_finishes_his_line_before_the_page_fades(bool isTested)
    {
        long companion = Begin().CurrentCharacter!.Id;
        var line = MasterManager.Instance.Database.HomeTalkTable.FindByCharacterId(companion).First();
        using var root = ComeHome(isTested ? new() { [HomePresenter.ParameterKeys.DebugHomeTalkId] = line.Id } : null);
        // Without speakers sound keeps step with the frames.
        Sound.Detach();
        // Music and effects would fill the recording, and the silence after the line couldn't be
        // seen.
        RecordedTraining.Hush("SystemBGM", "SystemSE");
        using var recording = Sound.Record();
        var cover = root.View!.Object.FindChildByName("fade")!.Object;
        // The cover is also up while the page comes in. Without this wait the first Repeat would
        // end at once and take that for the way out.
        Loop.Wait(Frames.Until(() => !cover.Active).AsTask());
        Action press = isTested ? TouchCompanion : PressReturn;
        Repeat(press, () => !cover.Active);
        // Splits the recording at the first frame of the fade: the voice must be heard before it
        // and be over after it.
        int covered = recording.Samples.Length;
        Repeat(press, static () => Scene.FindAnywhere<HomeView>() != null);
        Assert.Contains(recording.Samples[..covered].ToArray(), sample => MathF.Abs(sample) > .1f);
        Assert.DoesNotContain(recording.Samples[covered..].ToArray(), sample => MathF.Abs(sample) > .001f);
    }

    [Fact]
    public void A_medal_is_announced_once_even_if_the_game_is_closed_right_after()
    {
        var data = Begin();
        var medal = data.AwardModel.UnacquiredAwards.First(award => award.TypeId == (int)AwardType.ShareCount);
        // Exactly as many shares as the medal asks for, so reaching the number has to be enough.
        data.ShareCount = medal.Value!.Value;
        using var root = ComeHome(new() { [HomePresenter.ParameterKeys.IsCheckNewAward] = true });
        Loop.Wait(Frames.Until(static () => Scene.FindAnywhere<AwardGetDialogView>() != null).AsTask());
        PressReturnWhile(static () => Scene.FindAnywhere<AwardGetDialogView>() != null);
        // Both are read anew, as after a sudden end. The preferences come first, because the
        // record lies in them.
        Preferences.Reload();
        GameData.Reload();
        Assert.Equal([medal.Id], GameData.Instance.AwardModel.AcquiredAwardIds);
    }

    static TrainingRootPresenter ComeHome(Dictionary<string, object?>? parameters = null)
    {
        // Nothing else is asked.
        Preferences.Set("HomePresenter-PushNotificationAttentionShown", 1);
        var root = Enter<HomePresenter>(parameters);
        Loop.Wait(Frames.Until(static () => Scene.FindAnywhere<HomeView>() is { IsActive: true }).AsTask());
        return root;
    }

    static void PressReturnWhile(Func<bool> isSo) => Repeat(PressReturn, isSo);

    static void Repeat(Action press, Func<bool> isSo)
    {
        // The condition is asked before each press, so nothing is pressed once it has changed. A
        // press that comes too early is lost, and the next frame brings another.
        for (var patience = Stopwatch.StartNew(); isSo() && patience.Elapsed < Patience; Loop.Step()) press();
    }

    static void PressReturn()
    {
        Input.Add(new(InputKind.KeyDown, Key: "Return"));
        Input.Add(new(InputKind.KeyUp, Key: "Return"));
    }

    static void TouchCompanion()
    {
        // Aims one unit above the origin, where he stands. The viewport runs from 0 to 1 and the
        // canvas counts from its middle: .75 on a canvas 1000 wide becomes 250.
        var chest = LiveApplication.Instance.MainCamera.ToViewport(Vector3.UnitY);
        var pixel = Canvas.ToPixels(new((chest.X - .5f) * Canvas.Width, (chest.Y - .5f) * Canvas.Height));
        Input.Add(new(InputKind.PointerMoved, pixel));
        Input.Add(new(InputKind.PointerDown, pixel, 1));
        Input.Add(new(InputKind.PointerUp, pixel, 1));
    }
}
