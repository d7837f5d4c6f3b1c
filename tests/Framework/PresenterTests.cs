using R3;

namespace Tests.Framework;

public sealed class PresenterTests : WorldTest
{
    sealed class Actor : Presenter
    {
        public void Do(Func<Task> action) => ExecuteTask(action);
        public void DoLater(Func<Task> action) => ExecuteTaskLater(action);
        public void Listen(Observable<Unit>? stream, Func<Task> action) => SubscribeEventToTask(stream, _ => action());
        public void Adopt(Presenter child) => AddChild(child);
    }

    readonly Actor actor = new();
    readonly List<string> diary = [];

    string Told()
    {
        string told = string.Join(" ", diary);
        diary.Clear();
        return told;
    }

    Func<Task> Write(string word, Task? until = null) => async () =>
    {
        diary.Add(word);
        if (until != null) await until;
        diary.Add($"{word}!");
    };

    [Fact]
    public void A_second_tap_is_dropped_while_the_first_ones_action_runs()
    {
        var clicks = new Subject<Unit>();
        var gate = new TaskCompletionSource();
        actor.Listen(clicks, Write("a", gate.Task));
        actor.Listen(null, Write("never"));
        clicks.OnNext(Unit.Default);
        clicks.OnNext(Unit.Default);
        Assert.Equal("a", Told());
        gate.SetResult();
        clicks.OnNext(Unit.Default);
        Assert.Equal("a! a a!", Told());
    }

    [Fact]
    public void Deferred_actions_run_one_after_the_other_when_the_last_freeze_ends()
    {
        var gate = new TaskCompletionSource();
        actor.Freeze();
        actor.Freeze();
        actor.Do(Write("dropped"));
        actor.DoLater(Write("1", gate.Task));
        actor.DoLater(Write("2"));
        actor.DoLater(Write("3"));
        actor.Unfreeze();
        Assert.Equal("", Told());
        actor.Unfreeze();
        Assert.Equal("1", Told());
        gate.SetResult();
        Assert.Equal("1! 2 2! 3 3!", Told());
        actor.Unfreeze();
        Assert.Equal(0, actor.FrozenCount);
    }

    [Fact]
    public void A_failing_action_leaves_the_presenter_usable_and_its_queue_for_the_next_moment()
    {
        actor.Do(() =>
        {
            actor.DoLater(Write("later"));
            throw new InvalidOperationException("on purpose");
        });
        Assert.Equal(0, actor.FrozenCount);
        actor.Do(Write("next"));
        Assert.Equal("next next! later later!", Told());
    }

    [Fact]
    public void Freezing_reaches_children_and_frees_them_first()
    {
        var child = new Actor();
        actor.Adopt(child);
        actor.Freeze();
        actor.DoLater(() =>
        {
            diary.Add($"child {child.FrozenCount}");
            return Task.CompletedTask;
        });
        Assert.Equal(1, child.FrozenCount);
        actor.Unfreeze();
        Assert.Equal("child 0", Told());
    }

    [Fact]
    public void Parameters_are_taken_in_any_fitting_form()
    {
        var parameters = new Dictionary<string, object?>
        {
            ["number"] = 7L, ["big"] = 1L << 40, ["name"] = "Modal1Main", ["wrong"] = "nonsense", ["raw"] = 101, ["none"] = null,
        };
        Assert.True(Presenter.TryGetParameter(parameters, "number", out int number) && number == 7);
        Assert.True(Presenter.TryGetParameter(parameters, "big", out long big) && big == 1L << 40);
        Assert.True(Presenter.TryGetParameter(parameters, "name", out LayerDepth named) && named == LayerDepth.Modal1Main);
        Assert.True(Presenter.TryGetParameter(parameters, "raw", out named) && named == LayerDepth.Modal1Main);
        Assert.False(Presenter.TryGetParameter(parameters, "wrong", out named));
        Assert.True(Presenter.TryGetParameter(parameters, "none", out number) && number == 0);
        Assert.False(Presenter.TryGetParameter(parameters, "missing", out number));
        Assert.Throws<OverflowException>(() => Presenter.TryGetParameter(parameters, "big", out int _));
    }
}
