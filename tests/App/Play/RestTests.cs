using R3;
using Tavit.SceneObjectExtensions;
using Vemlo;

namespace Tests.App.Play;

/// <summary>What the player sees between two exercises.</summary>
public sealed class RestTests
{
    [Fact]
    public void After_push_ups_seen_from_the_side_he_rests_face_to_face_with_the_player()
    {
        using var play = new RecordedTraining(exercise: 112);
        play.PlayTo(play.Training.Layout.Demos[1].ActualStartSecond - 1);
        var camera = LiveApplication.Instance.MainCamera;
        var head = play.Training.Stage.CurrentCharacterAnimator!.Object.FindChildByName("Head")!;

        // Right of the panel with the next exercise's name, below the words.
        var place = camera.ToViewport(head.Position);
        Assert.InRange(place.X, .5f, .67f);
        Assert.InRange(place.Y, .5f, .72f);
        var toPlayer = Vector3.Normalize(camera.Transform.Position - head.Position);
        Assert.InRange(Vector3.Dot(head.ToWorldDirection(Vector3.UnitZ), toPlayer), .85f, 1);
    }

    [Fact]
    public void The_screen_counts_down_to_an_exercise_and_to_its_end()
    {
        using var play = new RecordedTraining();
        float start = play.Training.Layout.Demos[0].ActualEndSecond, end = play.Training.Layout.TrainingFinishSeconds[0];
        foreach (var (time, place, shown) in new[] { (start - 2.5f, "count", "3"), (start - .5f, "count", "1"), (end - 5.5f, "time", "00:06"), (end - .5f, "time", "00:01") })
        {
            play.PlayTo(time);
            Assert.Equal(shown, play.Training.View!.Object.FindChildByName(place)!.Object.Find<Text>()!.Value);
        }
    }

    [Fact]
    public void What_he_trains_with_is_gone_while_he_rests()
    {
        using var play = new RecordedTraining(exercise: 116);
        var bottle = DALU2.LiveTimelineManager.Instance.CurrentTimelineBranch!.PropManager.GetPropViewFromAll(0)!.Animator.Transform;
        float next = play.Training.Layout.Demos[1].ActualStartSecond;
        foreach (var (time, isThere) in new[] { (play.Training.Layout.TrainingStartSeconds[0] + 1, true), (next - .5f, false), (next + 1, true) })
        {
            play.PlayTo(time);
            Assert.Equal(isThere, bottle.LocalScale.X > 0);
        }
    }

    [Fact]
    public void The_cover_is_heard_as_soon_as_it_is_seen()
    {
        using var play = new RecordedTraining();
        RecordedTraining.Hush("MusicGameSong", "MusicGameVoice");
        play.PlayTo(play.Training.Layout.TrainingFinishSeconds[0] - 1);
        var cover = play.Training.View!.Object.FindChildByName("blind")!.Object;
        Assert.False(cover.Active);
        while (!cover.Active) play.Step();
        int seen = play.Heard.Length;
        play.Wait(.5f);
        float late = Array.FindIndex(play.Heard[seen..], sample => sample != 0) / (float)Sound.Rate;
        Assert.InRange(late, 0, .04f);
    }

    /// <summary>A program that was put away while it loaded waits there, too.</summary>
    [Fact]
    public void Who_pauses_behind_a_cover_reads_how_to_go_on()
    {
        using var play = new RecordedTraining();
        play.PlayTo(play.Training.Layout.Demos[1].ActualStartSecond - .05f);
        play.Tap();
        Graphic[] drawn = [.. play.Training.View!.Object.FindAll<Graphic>()];
        int hint = Array.FindIndex(drawn, part => part is Text { Value: "ひとやすみ中　タップで再開" });
        var middle = drawn[hint].Rectangle.ToWorldPoint(new(drawn[hint].Rectangle.Rect.Center, 0));
        Assert.DoesNotContain(drawn[(hint + 1)..], part => part.Rectangle.Contains(new(middle.X, middle.Y)));
    }

    /// <summary>Nilo's sign is a finger in the air.</summary>
    [Theory, InlineData(101, true), InlineData(113, false), InlineData(116, false)]
    public void He_gives_his_sign_after_an_exercise_unless_he_sits_on_the_floor_or_holds_bottles(long exercise, bool isGiven)
    {
        using var play = new RecordedTraining(exercise);
        play.PlayTo(play.Training.Layout.ActualKeySeconds.First(s => s.PlayingAnimationType == BeatKeyAsset.ActualKeySecond.AnimationType.WithEnd).End - .2f);
        var him = play.Training.Stage.CurrentCharacterAnimator!.Object;
        Assert.Equal(isGiven, him.FindChildByName("RightHand")!.Position.Y > him.FindChildByName("Head")!.Position.Y + .2f);
    }

    [Fact]
    public void A_clock_that_steps_back_a_little_doesnt_end_the_explanation_that_has_just_begun()
    {
        using var play = new RecordedTraining();
        float start = play.Training.Layout.Demos[1].ActualStartSecond;
        play.PlayTo(start - .3f);
        var timeline = play.Training.View!.Timeline!;
        List<bool> demonstrations = [];
        timeline.TrainingDemoEvent.Subscribe(demonstrations.Add);
        foreach (float time in (float[])[start + .05f, start - .05f, start + .1f]) timeline.PlayTo(time);
        Assert.Equal([true], demonstrations);
    }

    /// <summary>His sign to the player begins while he still stands with his legs apart.</summary>
    [Fact]
    public void After_a_wide_exercise_he_steps_together_and_does_not_slide()
    {
        using var play = new RecordedTraining(exercise: 103);
        var end = play.Training.Layout.ActualKeySeconds
            .First(segment => segment.PlayingAnimationType == BeatKeyAsset.ActualKeySecond.AnimationType.WithEnd);
        var him = play.Training.Stage.CurrentCharacterAnimator!.Object;
        play.PlayTo(end.Start);
        Transform[] toes = [.. new[] { "LeftToeBase", "RightToeBase" }.Select(name => him.FindChildByName(name)!)];
        // What stands is no higher than now.
        float[] heights = [.. toes.Select(toe => toe.Position.Y + .008f)], slides = new float[2];
        while (play.Time < end.End - .1f)
        {
            Vector3[] before = [.. toes.Select(toe => toe.Position)];
            play.Step();
            for (int i = 0; i < 2; i++)
                if (toes[i].Position.Y < heights[i]) slides[i] += Vector3.Distance(before[i] with { Y = 0 }, toes[i].Position with { Y = 0 });
        }
        Assert.All(slides, slide => Assert.InRange(slide, 0, .08f));
    }
}
