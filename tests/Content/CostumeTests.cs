/*
 * Dresses instructors through the wardrobe, steps the game loop and then measures bones, materials
 * and hair springs. Hair is compared as tip positions in the space of the head, so that the
 * movement of the body itself drops out. Motions come either from the jump clip or from parts of
 * the repertoire that are sampled into clips on the spot. The loop and the log are shared by
 * whatever is in the scene, which is why some tests destroy their men or unhook their listener
 * before they go on.
 */
using Content.Cast;
using Content.Costumes;
using Content.Motions;
using Tavit.Costumes;
using Tavit.SceneObjectExtensions;
using Tavit.SpringBoneJobs;

namespace Tests.Costumes;

/// <summary>The instructors as the stage puts them together.</summary>
public sealed class CostumeTests : CastTest
{
    [Theory, MemberData(nameof(Everyone))]
    public void Everyone_can_be_dressed_in_both_kits_and_do_every_move(int man)
    {
        var complaints = new List<string>();
        // Whatever is logged while he is dressed and moved counts as a complaint. The handler has
        // to come off in the finally block, or a failed assertion would leave it listening during
        // later tests.
        Log.Written += complaints.Add;
        try
        {
            foreach (string kit in (string[])["home", "away", "show"])
            {
                var root = Wardrobe.Dress(man, kit);
                root.Get<Animator>()!.Play(Jump.Value);
                for (int i = 0; i < 5; i++) Loop.Step();
                foreach (var renderer in root.FindAll<SkinnedRenderer>())
                {
                    Assert.All(renderer.Materials, Assert.NotNull);
                    // Looking upwards from each bone must lead to this man's own root. A bone left
                    // behind on another skeleton would fail here, although the renderer has a full
                    // list of bones.
                    Assert.All(renderer.Bones, bone => Assert.Same(root, bone!.Object.FindAbove<CharaAnimator>()!.Object));
                }
                // A track finds its bone by path, so a path that is missing from the dressed man
                // would leave that part of the move undone.
                Assert.All(Jump.Value.Poses, track => Assert.NotNull(root.Transform.Find(track.Path)));
                Assert.All(Jump.Value.Values, track => Assert.NotNull(root.Transform.Find(track.Path)));
                // The two sides must differ: the home kit has no TextureSetter, the other kits
                // have one.
                Assert.NotEqual(kit == "home", root.Get<TextureSetter>() != null);
            }
        }
        finally
        {
            Log.Written -= complaints.Add;
        }
        Assert.Empty(complaints);
    }

    [Fact]
    public void Tired_eyes_lose_their_lights()
    {
        var mattis = Wardrobe.Dress(33);
        mattis.Get<EyeHighlightFader>()!.allHighlightFade = 1;
        Loop.Step();
        // Both eyes are expected to have the value 1, read from the material slot each eye uses on
        // its renderer.
        Assert.Equal([1, 1], mattis.Get<EyeLookNew>()!.EyeMaterials.Select(eye => eye.Renderer.SlotValues(eye.SubMeshIndex).GetFloat("_HighlightFade")));
    }

    [Fact]
    public void Whatever_bends_a_joint_takes_its_helper_half_as_far()
    {
        var bones = Wardrobe.Dress(15).AllTransforms().ToDictionary(bone => bone.Name);
        // The turned hips must not leak into the helpers: only the joint's own bend of 120 degrees
        // counts, and half of it is 60. The right side stays unbent and shows that the sides
        // aren't mixed up.
        bones["Hips"].LocalRotation = Turn.FromAngles(0, 70, 0);
        foreach (string joint in (string[])["ForeArm", "UpLeg", "Leg"]) bones["Left" + joint].LocalRotation = Turn.FromAngles(120, 0, 0);
        Loop.Step();
        foreach (string joint in (string[])["ForeArm", "UpLeg", "Leg"])
        {
            Assert.Equal(60, Turn.ToAngles(bones[$"Left{joint}Half"].LocalRotation).X, .1f);
            Assert.Equal(0, Turn.ToAngles(bones[$"Right{joint}Half"].LocalRotation).X, .1f);
        }
    }

    /// <summary>Where hair ends, seen from the head.</summary>
    static Vector3[] Tips(SceneObject man)
    {
        var head = Costuming.FindHeadBone(man)!;
        return [.. man.Get<SpringManager>()!.springBones.Select(bone => head.ToLocalPoint(bone.tailPos))];
    }

    [Theory]
    [InlineData(15), InlineData(51)]
    public void Hair_swings_alike_at_every_frame_rate_and_comes_to_rest(int id)
    {
        // Taken before any step, this is the pose from which the swing is measured.
        var still = Tips(Wardrobe.Dress(id));
        var jumps = new[] { 60, 30 }.Select(frameRate =>
        {
            var man = Wardrobe.Dress(id);
            man.Get<Animator>()!.Play(Jump.Value);
            List<Vector3[]> film = [];
            for (int frame = 1; frame <= frameRate * 2; frame++)
            {
                Loop.Step(1f / frameRate);
                // The first second goes by while the springs find out how long frames are.
                if (frame > frameRate && frame * 10 % frameRate == 0) film.Add(Tips(man));
            }
            man.Get<Animator>()!.Stop();
            for (int frame = 0; frame < frameRate; frame++) Loop.Step(1f / frameRate);
            var rest = Tips(man);
            Loop.Step(1f / frameRate);
            // After a second without animation, one more frame may move a tip by no more than a
            // tenth of a millimetre.
            Assert.All(Tips(man).Zip(rest, Vector3.Distance), way => Assert.InRange(way, 0, 1e-4f));
            man.DestroyNow();
            return film;
        }).ToArray();
        float swing = jumps[0].Max(tips => tips.Zip(still, Vector3.Distance).Max());
        float difference = jumps[0].Zip(jumps[1], (a, b) => a.Zip(b, Vector3.Distance).Max()).Max();
        // The lower limit proves that the hair moves at all. Without it, stiff hair would pass the
        // comparison of frame rates, whose limit is a tenth of the swing.
        Assert.InRange(swing, .01f, .25f);
        Assert.InRange(difference, 0, swing / 10);
    }

    [Fact]
    public void The_tail_of_his_hair_goes_with_the_hand_that_holds_it_and_falls_back()
    {
        var gesture = Repertoire.Gestures("content/motions/instructors/emeric.txt").First(part => part.Name == "ponytail_1");
        var man = Wardrobe.Dress(51);
        // A lookup accepts bones that share a name, where a dictionary would throw; the first one
        // is used.
        var bones = man.AllTransforms().ToLookup(bone => bone.Name);
        Transform hand = bones["LeftHandMiddle1"].First(), tail = bones["Tail3"].First(), head = bones["Head"].First();
        Run(1);
        // Measured in the head's space after the hair has had time to settle, so the last
        // assertion doesn't depend on where the head ends up.
        var still = head.ToLocalPoint(tail.Position);
        man.Get<Animator>()!.Play(ClipMaker.Make(gesture, ClipMaker.Sample(gesture.Performance.Value)));
        Run(3.2);
        // While the gesture holds the hair, the tail must be within 12 cm of the hand; after it,
        // within 5 cm of where it hung.
        Assert.InRange(Vector3.Distance(hand.Position, tail.Position), 0, .12f);
        Run(4);
        Assert.InRange(Vector3.Distance(still, head.ToLocalPoint(tail.Position)), 0, .05f);
    }

    [Fact]
    public void Whoever_trains_on_his_back_has_his_hair_on_the_mat()
    {
        var man = Wardrobe.Dress(51);
        SpringBone[] tail = [.. man.Get<SpringManager>()!.springBones.Where(bone => bone.Object.Name.StartsWith("Tail"))];
        string[] exercises = ["crunch_2", "bicycle_2", "legraise_2"];
        foreach (var part in Repertoire.Exercises("content/motions/exercises/abs.txt").Where(part => exercises.Contains(part.Name)))
        {
            man.Get<Animator>()!.Play(ClipMaker.Make(part, ClipMaker.Sample(part.Performance.Value)));
            Run(1);
            // Starting at 0 means that only tips below the floor's height change it. Over 240
            // frames, or 4 s, they may sink less than 1 cm.
            float lowest = 0;
            for (int frame = 0; frame < 240; frame++)
            {
                Loop.Step(1f / 60);
                lowest = MathF.Min(lowest, tail.Min(bone => bone.tailPos.Y));
            }
            Assert.True(lowest > -.01f, $"{part.Name}: {lowest:0.000} m");
        }
    }

    [Fact]
    public void A_leap_backwards_doesnt_throw_his_hair_around_his_neck()
    {
        var man = Wardrobe.Dress(51);
        var bones = man.AllTransforms().ToLookup(bone => bone.Name);
        Transform chest = bones["Spine3"].First(), tail = bones["Tail3"].First();
        foreach (var part in Repertoire.Exercises("content/motions/exercises/legs.txt").Where(part => part.Name is "lunge_l_2" or "lunge_r_2"))
        {
            man.Get<Animator>()!.Play(ClipMaker.Make(part, ClipMaker.Sample(part.Performance.Value)));
            for (int frame = 0; frame < 300; frame++)
            {
                Loop.Step(1f / 60);
                // A negative Z in the chest's space is the side where the tail belongs. It is
                // checked in each frame, because a tail that swings round and back would look
                // right at the end.
                Assert.True(chest.ToLocalPoint(tail.Object.Get<SpringBone>()!.tailPos).Z < 0, $"{part.Name}, frame {frame}");
            }
        }
    }

    [Fact]
    public void Hair_swings_in_a_crowd_as_it_does_alone()
    {
        // Both runs go through the same frames with the same men, so the tips pair up by position.
        // They may differ by a hundredth of a millimetre.
        Assert.All(Dance(isCrowd: false).Zip(Dance(isCrowd: true), Vector3.Distance), way => Assert.InRange(way, 0, 1e-5f));

        static Vector3[] Dance(bool isCrowd)
        {
            SceneObject[] men = [Wardrobe.Dress(51), Wardrobe.Dress(15), Wardrobe.Dress(51)];
            foreach (var man in men) man.Get<Animator>()!.Play(Jump.Value);
            SpringBoneJobManager? crowd = null;
            for (int frame = 0; frame < 90; frame++)
            {
                // It comes late and goes early.
                if (frame == 20 && isCrowd) crowd = new SceneObject("Crowd").Add<SpringBoneJobManager>();
                // Without a crowd the variable stays null. With one, the springs are handed over
                // at frame 20 and back at 70, which leaves 20 frames for a jolt to show.
                if (frame == 70 && crowd != null) crowd.Enabled = false;
                if (frame == 40) men[0].Get<SpringManager>()!.ResetToAnimationThisFrame(5);
                // A reset waits until a paused man goes on.
                men[1].Get<SpringManager>()!.isPaused = frame is >= 38 and < 45;
                // He is paused from frame 38 to 44, so this reset is asked for in the middle of
                // his pause, while the first man's takes effect unpaused.
                if (frame == 40) men[1].Get<SpringManager>()!.ResetToAnimationThisFrame(5);
                // Time stands still for a while.
                for (int i = 0; frame == 30 && i < 100; i++) Loop.Step(0);
                Loop.Step(1f / 60);
            }
            Vector3[] tips = [.. men.SelectMany(Tips)];
            // The men of one run must be gone before the next run dresses its own.
            foreach (var man in men) man.DestroyNow();
            return tips;
        }
    }
}
