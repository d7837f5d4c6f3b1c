using R3;

namespace Tests.Framework;

public sealed class ApplicationTests : WorldTest
{
    readonly TestApplication application;

    public ApplicationTests()
    {
        Content.ShipViews();
        application = TestApplication.Start();
        application.Switch<ScreenA>();
        Screen.Diary.Clear();
    }

    string History => string.Join(" ", application.TransitionHistory.Select(l => l.Name));

    Screen Current => (Screen)application.CurrentPresenter!;

    [Fact]
    public void The_way_back_is_remembered_and_gone()
    {
        application.Switch<ScreenB>();
        application.Switch<ScreenC>();
        Assert.Equal("ScreenA ScreenB", History);
        Assert.True(Loop.Wait(application.BackAsync()));
        Assert.True(Current is ScreenB && History == "ScreenA");
        Assert.True(Loop.Wait(application.BackAsync()));
        Assert.True(Loop.Wait(application.BackAsync()));
        Assert.True(Current is ScreenA && History == "");
        Assert.Equal("ScreenB ScreenC ScreenB ScreenA ScreenA", string.Join(" ", Screen.Diary));
    }

    [Fact]
    public void Leaving_a_screen_that_refuses_history_forgets_it_all()
    {
        application.Switch<Hermit>();
        application.Switch<ScreenB>();
        Assert.Equal("", History);
        application.Switch<ScreenC>();
        application.Switch<ScreenA>(clearHistory: true);
        Assert.Equal("", History);
    }

    [Fact]
    public void A_page_can_leave_for_another_screen_without_a_way_back()
    {
        Loop.Wait(application.SwitchPresenterAsync(CommonRootPresenter.GetLocator<TestPage>(), default, clearHistory: false));
        var pages = (CommonRootPresenter)application.CurrentPresenter!;
        Loop.Wait(pages.NavigateAsync(PresenterLocator.OfType<ScreenB>(), clearHistory: true));
        Loop.Wait(Frames.Until(() => application.CurrentPresenter is ScreenB).AsTask());
        Assert.Equal("", History);
    }

    [Fact]
    public void A_screen_that_may_not_be_left_stays()
    {
        Screen.CanClose = false;
        Assert.False(application.Switch<ScreenB>());
        Assert.True(Current is ScreenA && History == "" && Current.FrozenCount == 0);
    }

    [Fact]
    public void A_failed_load_tells_why_and_gives_the_old_screen_back()
    {
        var old = Current;
        Screen.Failure = "on purpose";
        var switching = application.SwitchPresenterAsync<ScreenB>(RootTransitionType.Default, clearHistory: false);
        for (int i = 0; i < 30; i++) Loop.Step();
        var dialog = Scene.Lasting.Find<ErrorDialogView>() ?? Scene.FindAnywhere<ErrorDialogView>();
        Assert.Equal(LayerDepth.ModalBase + 1, dialog!.DepthUpperBound);
        dialog.Find("Close").OnPointerClick(new());
        Assert.False(Loop.Wait(switching));
        Assert.Same(old, Current);
        Assert.Equal(0, old.FrozenCount);
        Assert.Equal("ScreenA", string.Join(" ", Screen.Diary));
    }

    [Fact]
    public void A_second_switch_fails_and_harms_nothing()
    {
        var gate = new TaskCompletionSource();
        Screen.DuringLoad = () => gate.Task;
        var first = application.SwitchPresenterAsync<ScreenB>(RootTransitionType.Default, clearHistory: false);
        var refused = Assert.Throws<InvalidOperationException>(() => application.Switch<ScreenC>());
        Assert.Equal("Cannot switch presenter during another transition.", refused.Message);
        gate.SetResult();
        Assert.True(Loop.Wait(first));
        Assert.IsType<ScreenB>(Current);
    }

    [Theory]
    [InlineData(0, false)]
    // Long enough for the abandoned screen to be loading behind the overlay.
    [InlineData(20, false)]
    // How that ends doesn't matter any more.
    [InlineData(20, true)]
    public void A_forced_switch_overtakes_a_running_one(int frames, bool fails)
    {
        application.Switch<ScreenB>();
        var gate = new TaskCompletionSource();
        Screen.DuringLoad = () => gate.Task;
        var abandoned = application.SwitchPresenterAsync<ScreenA>(RootTransitionType.Default, clearHistory: false);
        for (int i = 0; i < frames; i++) Loop.Step();
        new TestDialog().ShowModalAsync().Forget();
        Screen.DuringLoad = null;
        var forced = application.ForceRedirectAsync(PresenterLocator.OfType<ScreenC>());
        for (int i = 0; i < 60; i++) Loop.Step();
        if (fails) gate.SetException(new IOException("on purpose")); else gate.SetResult();
        Assert.False(Loop.Wait(abandoned, 300));
        Assert.True(Current is ScreenC { FrozenCount: 0 } && History == "" && application.TopModal == null && !forced.IsCompleted);
        Assert.Null(Scene.Lasting.Find<RootTransitionView>());
        Assert.True(application.Switch<ScreenA>());
    }

    [Fact]
    public void A_forced_switch_that_fails_gives_back_the_screen_that_the_overtaken_one_was_leaving()
    {
        var old = Current;
        var never = new TaskCompletionSource();
        Screen.DuringLoad = () => never.Task;
        application.SwitchPresenterAsync<ScreenB>(RootTransitionType.Default, clearHistory: false).Forget();
        for (int i = 0; i < 20; i++) Loop.Step();
        (Screen.DuringLoad, Screen.Failure) = (null, "on purpose");
        var forced = application.ForceRedirectAsync(PresenterLocator.OfType<ScreenC>());
        for (int i = 0; i < 30; i++) Loop.Step();
        (Scene.Lasting.Find<ErrorDialogView>() ?? Scene.FindAnywhere<ErrorDialogView>())!.Find("Close").OnPointerClick(new());
        Loop.Wait(forced);
        Assert.Same(old, Current);
        Assert.Equal(0, old.FrozenCount);
    }

    [Fact]
    public void A_switch_to_nonsense_leaves_the_screen_usable()
    {
        Assert.Throws<ArgumentException>(() => Loop.Wait(application.SwitchPresenterAsync(PresenterLocator.OfType<string>(), default, clearHistory: false)));
        Assert.Equal(0, Current.FrozenCount);
        Assert.True(application.Switch<ScreenB>());
    }

    [Fact]
    public void A_screen_whose_entrance_fails_can_be_used()
    {
        Screen.Entrance = () => throw new IOException("on purpose");
        Assert.True(application.Switch<ScreenB>());
        Screen.Entrance = null;
        Assert.True(Current is ScreenB { FrozenCount: 0 });
        Assert.Null(Scene.Lasting.Find<RootTransitionView>());
        Assert.True(application.Switch<ScreenC>());
    }

    [Fact]
    public void Whoever_waits_for_a_dialog_that_a_switch_drops_waits_no_longer()
    {
        var old = Current;
        old.Do(() => new TestDialog().ShowModalAsync());
        Loop.Step();
        Screen.CanClose = false;
        Assert.False(application.Switch<ScreenB>());
        for (int i = 0; i < 5; i++) Loop.Step();
        Assert.Equal(0, old.FrozenCount);
    }

    [Fact]
    public void Dialogs_stack_and_free_what_they_froze()
    {
        var (lower, upper) = (new TestDialog(), new TestDialog());
        var first = lower.ShowModalAsync();
        var second = upper.ShowModalAsync();
        Loop.Step();
        Assert.Equal((100, 102), (lower.Depth, upper.Depth));
        Assert.Equal((1, 1), (Current.FrozenCount, lower.FrozenCount));
        lower.Close();
        Loop.Step();
        Assert.False(first.IsCompleted);
        upper.Close();
        Loop.Wait(second);
        lower.Close();
        Loop.Wait(first);
        Assert.Equal(0, Current.FrozenCount);
        upper.Dispose();
        lower.Dispose();
        Loop.Step();
        var next = new TestDialog();
        next.ShowModalAsync().Forget();
        Assert.Equal(100, next.Depth);
    }

    [Fact]
    public void A_dialog_closes_only_when_its_own_action_has_ended()
    {
        var dialog = new TestDialog();
        var shown = dialog.ShowModalAsync();
        var gate = new TaskCompletionSource();
        dialog.CloseWith(() => gate.Task);
        for (int i = 0; i < 5; i++) Loop.Step();
        Assert.False(shown.IsCompleted);
        gate.SetResult();
        Loop.Wait(shown);
    }

    [Fact]
    public void A_dialog_can_be_closed_once_and_only_when_it_stands()
    {
        var dialog = new TestDialog { Seconds = .1f };
        var shown = dialog.ShowModalAsync();
        dialog.Close();
        for (int i = 0; i < 9; i++) Loop.Step();
        Assert.False(shown.IsCompleted);
        dialog.Close();
        for (int i = 0; i < 3; i++) Loop.Step();
        dialog.Close();
        Loop.Wait(shown);
        Assert.Equal(2, dialog.Closings);
    }

    [Fact]
    public void A_dialog_that_is_shown_again_stands_where_it_stood()
    {
        using var dialog = new ErrorDialogPresenter();
        Loop.Wait(dialog.LoadAsync("on purpose", canRetry: false));
        var places = new List<Vector3>();
        for (int i = 0; i < 2; i++)
        {
            var shown = dialog.ShowModalAsync();
            Run(.5);
            var button = dialog.View.Find("Close");
            places.Add(button.Transform.Position);
            button.OnPointerClick(new());
            Loop.Wait(shown);
        }
        Assert.Equal(places[0], places[1]);
    }

    [Fact]
    public void Who_presses_escape_twice_leaves_dialogs_but_not_the_screen_behind_them()
    {
        int heard = 0;
        using var keys = BackKeyHandler.Instantiate();
        using var listening = keys.BackKeyEvent.Subscribe(_ => heard++);
        TestDialog[] dialogs = [new(), new()];
        Task[] shown = [.. dialogs.Select(dialog => dialog.ShowModalAsync())];
        Loop.Step();
        foreach (var (dialog, expected) in new[] { (1, 1), (0, 1) })
        {
            dialogs[dialog].Close();
            Loop.Wait(shown[dialog]);
            PressEscape();
            Assert.Equal(expected, heard);
        }
        Run(.3);
        PressEscape();
        Assert.Equal(2, heard);

        static void PressEscape()
        {
            Input.Add(new(InputKind.KeyDown, Key: "Escape"));
            Loop.Step();
        }
    }

    [Fact]
    public void A_dialog_that_a_switch_drops_leaves_nothing_frozen_and_takes_no_others_place()
    {
        var dropped = new TestDialog();
        var shown = dropped.ShowModalAsync();
        Screen.Failure = null;
        Screen.CanClose = false;
        application.Switch<ScreenB>();
        Assert.Equal(0, Current.FrozenCount);
        var other = new TestDialog();
        other.ShowModalAsync().Forget();
        application.EndModal(dropped);
        Assert.Same(other, application.TopModal);
        Assert.Equal(1, Current.FrozenCount);
    }

    [Fact]
    public void The_touch_effect_stays_on_when_it_is_wanted_again_before_it_has_gone()
    {
        foreach (bool isOn in (bool[])[true, false, true]) TouchEffector.Instance.SetActive(isOn);
        for (int i = 0; i < 120; i++) Loop.Step();
        Assert.True(TouchEffector.Instance.Object.Active);
        TouchEffector.Instance.SetActive(false);
        for (int i = 0; i < 120; i++) Loop.Step();
        Assert.False(TouchEffector.Instance.Object.Active);
    }
}
