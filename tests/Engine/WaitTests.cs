using R3;

namespace Tests.Engine;

public sealed class WaitTests : WorldTest
{
    [Fact]
    public void An_await_with_nothing_to_wait_for_goes_on_at_once()
    {
        bool done = false;
        Work().Forget();
        Assert.True(done);

        async Task Work()
        {
            await Frames.Until(() => true);
            await Frames.Delay(0);
            await Tween.Run(null, 1, Ease.Linear, _ => { }).Killed();
            done = true;
        }
    }

    [Fact]
    public void A_frame_wait_ends_after_the_next_frames_updates()
    {
        int frames = 0;
        Count().Forget();
        for (int i = 1; i <= 3; i++)
        {
            Loop.Step();
            Assert.Equal(i, frames);
        }

        async Task Count()
        {
            while (true)
            {
                await Frames.Next();
                frames++;
            }
        }
    }

    [Fact]
    public void Whoever_awaits_a_tween_goes_on_when_it_is_killed_or_its_owner_destroyed()
    {
        var owner = new SceneObject("owner");
        int ended = 0;
        var killed = Tween.Run(null, 10, Ease.Linear, _ => { });
        Await(killed).Forget();
        Await(Tween.Run(owner, 10, Ease.Linear, _ => { })).Forget();
        killed.Kill();
        Assert.Equal(1, ended);
        owner.DestroyNow();
        Loop.Step();
        Assert.Equal(2, ended);

        async Task Await(Tween tween)
        {
            await tween;
            ended++;
        }
    }

    [Fact]
    public void Work_elsewhere_comes_back_to_the_games_thread()
    {
        int home = Environment.CurrentManagedThreadId;
        Loop.Wait(Work());

        async Task Work()
        {
            await Task.Run(() => Assert.NotEqual(home, Environment.CurrentManagedThreadId));
            Assert.Equal(home, Environment.CurrentManagedThreadId);
        }
    }

    [Fact]
    public void Timers_of_streams_count_game_time()
    {
        int rings = 0;
        using var timer = Observable.Interval(TimeSpan.FromSeconds(.5)).Subscribe(_ => rings++);
        for (int i = 0; i < 61; i++) Loop.Step(1 / 60f);
        Assert.Equal(2, rings);
    }
}

static class Tweens
{
    public static Tween Killed(this Tween tween)
    {
        tween.Kill();
        return tween;
    }
}
