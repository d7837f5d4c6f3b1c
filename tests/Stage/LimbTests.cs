/*
 * Tests the solver that bends an arm until its hand meets a wished place. The constructor hangs
 * upper arm, lower arm and hand below one another. Reach files a wish under a numbered setting,
 * ResolveIK moves the joints, and AssertAt checks the hand and that both bones kept their length.
 * Wishes stay set from one solve to the next, and ResetJoints comes first where a solve must start
 * from the animated pose again.
 */
using DALU2.Live.Character;

namespace Tests.Stage;

/// <summary>An arm of 30 and 25 cm that hangs a little bent from the origin.</summary>
public sealed class LimbTests : WorldTest
{
    readonly Transform upper, lower, hand;
    readonly CharacterIKSolver limb;

    public LimbTests()
    {
        upper = new SceneObject("Upper").Transform;
        lower = Add("Lower", upper, .3f * Vector3.Normalize(new(0, -1, .1f)));
        hand = Add("Hand", lower, .25f * Vector3.Normalize(new(0, -1, -.2f)));
        limb = hand.Object.Add<CharacterIKSolver>();
    }

    static Transform Add(string name, Transform parent, Vector3 position) =>
        new SceneObject(name, parent) { Transform = { LocalPosition = position } }.Transform;

    void Reach(Vector3 target, int setting = 0, float weight = 1, float motion = 1, bool onlyRoot = false, Vector3? hint = null)
    {
        // The count grows to the highest setting used and doesn't shrink here. Without a hint the
        // value passed for it below is 0 instead of 1, so the default position stands for no wish.
        limb.SettingCount = Math.Max(limb.SettingCount, setting + 1);
        limb.SetSetting(setting, weight, 1, hint == null ? 0 : 1, motion, onlyRoot, 1);
        limb.SetTargetPositionAndRotation(setting, target, Turn.FromAngles(0, 90, 0), hint ?? default);
    }

    void AssertAt(Vector3 place, float tolerance)
    {
        Assert.True(Vector3.Distance(place, hand.Position) < tolerance, $"The hand is at {hand.Position}, not at {place}.");
        Assert.Equal(.3f, Vector3.Distance(upper.Position, lower.Position), .001f);
        Assert.Equal(.25f, Vector3.Distance(lower.Position, hand.Position), .001f);
    }

    [Fact]
    public void A_hand_reaches_what_is_near_and_points_at_what_is_far()
    {
        Reach(new(.3f, -.2f, .1f));
        limb.ResolveIK();
        AssertAt(new(.3f, -.2f, .1f), .0015f);
        Assert.Equal(90, Turn.ToAngles(hand.Rotation).Y, .1f);

        limb.ResetJoints();
        Reach(new(2, 0, 0));
        limb.ResolveIK();
        AssertAt(new(.55f, 0, 0), .004f);
    }

    /// <summary>Whoever holds somebody's hand is led in and out of his reach.</summary>
    [Fact]
    public void An_elbow_never_locks_at_once()
    {
        const float step = .002f;
        Vector3? before = null;
        for (float away = .5f; away < .6f; away += step)
        {
            limb.ResetJoints();
            Reach(new(away, 0, 0));
            limb.ResolveIK();
            float moved = Vector3.Distance(lower.Position, before ?? lower.Position);
            // By plain geometry the elbow stands 23 mm out at .548 m and 0 mm at .55 m, where the
            // arm is straight. That jump in a single step of 2 mm would break the limit of 8 mm,
            // so the solver has to ease into the stretch.
            Assert.True(moved < 4 * step, $"{moved * 1000:0} mm at {away:0.000} m");
            before = lower.Position;
        }
    }

    [Fact]
    public void Weights_lead_from_the_animated_pose_to_one_wish_and_to_the_other()
    {
        var animated = hand.Position;
        Reach(new(.4f, 0, 0), motion: 0);
        limb.ResolveIK();
        AssertAt(animated, .0001f);

        // The second wish alone: what the first one once wanted doesn't matter.
        Reach(new(.4f, 0, 0), weight: 0);
        Reach(new(0, 0, .4f), setting: 1, weight: .25f);
        limb.ResolveIK();
        AssertAt(new(0, 0, .4f), .0015f);

        limb.ResetJoints();
        Reach(new(.4f, 0, 0));
        limb.ResolveIK();
        // The second setting still holds its .25 from above and takes that share: .75 × .4 = .3
        // and .25 × .4 = .1. A mean with the weights 1 and .25 would give .32 and .08 instead.
        Assert.True(Vector3.Distance(new(.3f, 0, .1f), hand.Position) < .002f, $"{hand.Position}");
    }

    [Fact]
    public void The_elbow_follows_a_hint_or_keeps_its_bend()
    {
        Reach(new(.4f, 0, 0), hint: new(.2f, 1, 0));
        limb.ResolveIK();
        AssertAt(new(.4f, 0, 0), .0015f);
        Assert.True(lower.Position.Y > .1f && MathF.Abs(lower.Position.Z) < .001f, $"The elbow is at {lower.Position}.");

        limb.ResetJoints();
        // With onlyRoot the arm turns as a whole and keeps its bend, so the hand points along x at
        // its old distance, about .544 m, and not at the wished .2 m.
        float length = hand.Position.Length();
        Reach(new(.2f, 0, 0), onlyRoot: true);
        limb.ResolveIK();
        AssertAt(new(length, 0, 0), .0001f);
    }
}
