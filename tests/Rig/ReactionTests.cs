using Tavit.BoneCollisionReactions;

namespace Tests.Rig;

public class ReactionTests : WorldTest
{
    [Fact]
    public void A_lock_of_hair_turns_away_while_somebody_is_near()
    {
        SceneObject own = new("Own"), other = new("Other");
        Transform shoulder = new SceneObject("Spine1", own.Transform).Transform, hair = new SceneObject("Lock", own.Transform).Transform;
        var chest = new SceneObject("his:spine1", other.Transform).Transform;
        chest.LocalPosition = new(5, 0, 0);
        other.Add<CharaAnimator>();
        own.Add<SpringManager>();
        var reaction = own.Add<BoneCollisionReactorBehaviour>();
        reaction.reactors = [new([new() { transform = shoulder, radius = .1f }], [new(hair, Turn.FromAngles(0, 90, 0))])];
        own.Add<CharaAnimator>();

        // Away within 0.2 s, hidden for another 1.5 s, back within 0.6 s. The own chest never counts.
        AssertAngles(5, 0);
        AssertAngles(.1f, 45, 90, 90);
        // Nothing moves because a third one enters.
        new SceneObject("Third").Add<CharaAnimator>();
        AssertAngles(.1f, 90, 90);
        AssertAngles(5, [.. Enumerable.Repeat(90, 14)]);
        Step(6);
        AssertAngles(5, 0, 0);
        AssertAngles(.1f, 45);
        AssertMissed(isThere => other.Active = isThere);
        AssertMissed(isThere => other.Transform.LocalScale = new(isThere ? 1 : 0));
        other.Destroy();
        Step(25);
        AssertAngles(5, 0);
        // Whoever comes while it is switched off counts as well.
        reaction.Enabled = false;
        new SceneObject("Spine1", new SceneObject("Fourth").Add<CharaAnimator>().Transform);
        Step(1);
        reaction.Enabled = true;
        Step(3);
        Assert.Equal(90, hair.LocalAngles.Y, 2);
        // Touched again on its way back, it turns round where it is.
        reaction.IsForcingUnhidden = true;
        reaction.SkipUnhideDelay();
        Step(2);
        float halfway = hair.LocalAngles.Y;
        reaction.IsForcingUnhidden = false;
        Step(1);
        Assert.InRange(hair.LocalAngles.Y, halfway, 90);

        // He is touched again when he is back, whoever came in between.
        void AssertMissed(Action<bool> show)
        {
            show(false);
            new SceneObject("Passer-by").Add<CharaAnimator>();
            Step(25);
            Assert.Equal(0, hair.LocalAngles.Y, 2);
            show(true);
            Step(2);
            Assert.Equal(90, hair.LocalAngles.Y, 2);
        }

        void AssertAngles(float distance, params int[] angles)
        {
            chest.LocalPosition = new(distance, 0, 0);
            foreach (int angle in angles)
            {
                Step(1);
                Assert.Equal(angle, hair.LocalAngles.Y, 2);
            }
        }

        void Step(int frames)
        {
            for (int i = 0; i < frames; i++)
            {
                // The animation poses it anew in each frame.
                hair.LocalRotation = Quaternion.Identity;
                Loop.Step(.1f);
            }
        }
    }

    /// <summary>Like a bag on his hip.</summary>
    [Fact]
    public void What_no_animation_moves_comes_back_too()
    {
        var bag = new SceneObject("Bag", new SceneObject("Own").Transform).Transform;
        bag.LocalRotation = Turn.FromAngles(0, 30, 0);
        var reaction = bag.Parent!.Object.Add<BoneCollisionReactorBehaviour>();
        reaction.reactors = [new([], [new(bag, Turn.FromAngles(0, 90, 0))])];
        reaction.IsForcingHidden = true;
        Run(1);
        Assert.Equal(90, bag.LocalAngles.Y, 2);
        reaction.IsForcingHidden = false;
        Run(1.8);
        Assert.InRange(bag.LocalAngles.Y, 50, 70);
        Run(1);
        Assert.Equal(30, bag.LocalAngles.Y, 2);
    }
}
