namespace Tests.Rig;

public sealed class ActionTests : WorldTest
{
    [Fact]
    public void One_action_follows_the_other_and_ways_take_their_time()
    {
        var thing = new SceneObject("thing");
        var queue = thing.Add<ActionQueue>();
        var way = thing.Add<InterpolateTransform>();
        var goal = new Vector3(4, 0, 0);
        queue.AddAction(new TimeDelayAction(.5f));
        queue.AddAction(new InterpolateTransformAction(way, () => (goal, Quaternion.Identity), 1, Ease.Linear));
        queue.AddAction(new GenericAction(() => goal = default));
        Run(.5f);
        Assert.Equal(0, thing.Transform.Position.X, .2f);
        Run(.5f);
        Assert.Equal(2, thing.Transform.Position.X, .2f);
        goal.X = 8;
        Run(.25f);
        Assert.Equal(6, thing.Transform.Position.X, .3f);
        Run(.3f);
        Assert.Equal((8, 0, false), (thing.Transform.Position.X, goal.X, queue.HasActiveAction));
    }

    [Theory]
    [InlineData(.25f, 1, 1, 1, 1, 1)]
    [InlineData(.5f, 2, 2, 2, 2, 2)]
    [InlineData(.375f, 2, 1, 2, 1, 2)]
    // Even a frame that is too short takes a step.
    [InlineData(.125f, 1, 1, 1, 1, 1)]
    public void Steps_cover_the_time_of_all_frames(float frameTime, params int[] expected)
    {
        var stepper = new SteppedUpdater();
        Assert.Equal(expected, expected.Select(_ =>
        {
            int steps = 0;
            stepper.Update(_ => steps++, frameTime, .25f);
            return steps;
        }));
    }

    [Fact]
    public void Breaking_off_leads_things_to_their_place_and_leaves_values_alone()
    {
        var thing = new SceneObject("thing");
        var queue = thing.Add<ActionQueue>();
        float value = 0;
        queue.AddAction(new InterpolateTransformAction(thing.Add<InterpolateTransform>(), () => (Vector3.UnitX, Quaternion.Identity), 1, Ease.Linear));
        queue.AddAction(new GenericAction(() => value = 7));
        Run(.2f);
        queue.Clear();
        Assert.Equal((1, 0, 0), (thing.Transform.Position.X, queue.Count, value));
        queue.AddAction(new InterpolateAction(thing.Add<Interpolator>(), 1, Ease.Linear, share => value = share));
        Run(.5f);
        queue.Clear();
        Run(.2f);
        Assert.Equal(.5f, value, .05f);
    }
}
