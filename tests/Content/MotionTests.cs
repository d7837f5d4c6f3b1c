/*
 * Follows motions from their text to a moving skeleton. Short scripts are read into a motion,
 * wrapped as a part, sampled and either examined for faults or made into a clip that an animator
 * plays on a bare skeleton built here. Mistakes in the text must throw with their line, while
 * movements that are impossible for a body come back as a list of faults. Further tests use the
 * motions that are shipped, to see that gestures can interrupt each other and that building is
 * repeatable.
 */
using Content;
using Content.Motions;
using DALU2.Live.Character;

namespace Tests.Motions;

/// <summary>From the text of a motion to an instructor who does it.</summary>
public sealed class MotionTests : WorldTest
{
    /// <summary>
    /// Stands at the start of the expected messages, followed by the line in the script.
    /// </summary>
    const string File = "moves.txt";

    /// <summary>
    /// Each argument is one line of the script, counted from 1. If the script holds several
    /// motions, the last one is returned.
    /// </summary>
    static Motion Read(params string[] lines) => MotionReader.Read(File, lines, new("")).Last();

    /// <summary>
    /// The performance is worked out only when its value is first asked for. The parts in follows
    /// are those this one is to continue from, which the check of the joins needs.
    /// </summary>
    static Part PartOf(Motion motion, params Part[] follows) =>
        new(motion.Name, motion.Loops ? PartKind.Loop : PartKind.Whole, motion, new(() => new(motion))) { Follows = follows };

    /// <summary>
    /// An empty result means that the movement passed.
    /// </summary>
    static string[] FaultsOf(Part part) => [.. ClipCheck.Find(part, ClipMaker.Sample(part.Performance.Value))];

    [Theory]
    [InlineData("2: \"sqat\" is no clause", "= squat 4", "0 sqat")]
    [InlineData("3: \"dwn\" is no direction", "= squat 4", "0 stand", "1 arms dwn+.2out")]
    [InlineData("2: \"ear\" is no place on the body", "= squat 4", "0 hands ear")]
    [InlineData("3: the key comes before the one above", "= squat 4", "2 stand", "1 knees 90")]
    [InlineData("1: \"bottels\" is no prop", "= curls 4 bottels", "0 stand")]
    [InlineData("1: \"bottles\" can't change sides with him", "= curls_left 4 bottles", "0 stand")]
    [InlineData("1: a key before the first motion", "0 stand")]
    [InlineData("3: no key at 1", "= squat 4", "0 stand", "2 @1")]
    public void A_mistake_in_a_text_is_reported_with_its_line(string message, params string[] lines) =>
        Assert.Equal($"{File}:{message}.", Assert.Throws<FormatException>(() => Read(lines)).Message);

    [Theory]
    [InlineData("3: .*Arm spins", "0 stand", "1 armR up", "1.06 armR down", "2 stand")]
    [InlineData("3: .*left hip bends .* too much", "0 stand", "2 legL back+.2up; hold .3", "4 stand")]
    [InlineData("3: .*through the floor", "0 prone", "2 legL down+.7fwd/down+.7fwd; hold .3", "4 prone")]
    [InlineData("3: .*into the body", "0 stand", "1 handL belly -.1 0 -.16", "3 stand")]
    [InlineData("3: .*the hips jerk", "0 stand", "1 knees 110; lean 40", "1.2 stand")]
    public void A_movement_that_nobody_can_do_fails_the_build(string pattern, params string[] keys) =>
        Assert.Contains(FaultsOf(PartOf(Read(["= wrong", .. keys]))), fault => System.Text.RegularExpressions.Regex.IsMatch(fault, $"^{File}:{pattern}"));

    [Fact]
    public void A_clip_has_to_begin_where_the_one_before_it_ended()
    {
        // Ends with the arms hanging. The bend begins like that and passes; the wave begins with
        // the left arm up, so the arm would jump at the join.
        var stand = PartOf(Read("= stand", "0 stand", "1 stand"));
        Assert.Empty(FaultsOf(PartOf(Read("= bend", "0 stand", "2 side 20"), stand)));
        Assert.Contains("after stand LeftArm jumps", string.Join('\n', FaultsOf(PartOf(Read("= wave", "0 armL up", "2 stand"), stand))));
    }

    /// <summary>He lands on the beat and gives way; there is no time to stand up before the next jump.</summary>
    [Fact]
    public void Between_two_jumps_nobody_shoots_up()
    {
        var jumps = new Jumps(Read("= jump 2", "0 stand", "1 stand; hop .09", "2 stand; hop .09"));
        // The slope is taken over hundredths of a second between the hops at 1 and 2 s. It may not
        // exceed 1 per second either way.
        const float step = .01f;
        for (float time = 1.2f; time < 1.5f; time += step)
            Assert.InRange((jumps.LegChange(time + step) - jumps.LegChange(time)) / step, -1f, 1f);
    }

    /// <summary>The whole way: text, solver, clip, bytes, animator.</summary>
    [Fact]
    public void An_instructor_squats_and_his_feet_stay_where_they_are()
    {
        var part = PartOf(Read("= squat 4", "0 feet .42 18", "2 knees 104; lean 36; arms ahead"));
        // Writing the clip to bytes and reading it back makes the test cover the file format as
        // well.
        var clip = AnimationClip.Read(ClipMaker.Make(part, ClipMaker.Sample(part.Performance.Value)).ToBytes());
        var bones = BuildSkeleton(out var animator);
        animator.Play(clip);
        Vector3? left = null;
        // Both start outside the range of the hips, so the first frame replaces them.
        float lowest = 9, highest = 0;
        for (int i = 0; i < 150; i++)
        {
            Loop.Step();
            var foot = bones["LeftToeBase"].Position;
            // The first frame sets the mark, and the toes may stray from it by 4 mm at most.
            left ??= foot;
            Assert.InRange(Vector3.Distance(left.Value, foot), 0, .004f);
            float hips = bones["Hips"].Position.Y;
            (lowest, highest) = (MathF.Min(lowest, hips), MathF.Max(highest, hips));
        }
        // The highest point shows that he stands up and the lowest that he really goes down; feet
        // that stay put would also be found on a man who never moves.
        Assert.InRange(highest, .88f, .96f);
        Assert.InRange(lowest, .45f, .6f);
    }

    /// <summary>
    /// Takes the place of a face mesh and remembers the weight last set for each shape.
    /// </summary>
    sealed class Shapes : Component, IBlendShapes
    {
        readonly List<string> names = [];
        readonly List<float> weights = [];

        /// <summary>
        /// Throws for a shape that nobody has asked for, so a clip that leaves out the shape fails
        /// the test.
        /// </summary>
        public float this[string name] => weights[names.IndexOf(name)];

        public int IndexOfShape(string name)
        {
            // An unknown name gets the next index and weight 0 instead of being refused. Asking
            // again gives the same index, which keeps names and weights in step.
            if (names.Contains(name)) return names.IndexOf(name);
            names.Add(name);
            weights.Add(0);
            return names.Count - 1;
        }

        public float GetShape(int index) => weights[index];

        public void SetShape(int index, float weight) => weights[index] = weight;
    }

    [Fact]
    public void The_face_follows_the_text_and_the_eyes_look_at_the_player_unless_told_otherwise()
    {
        var part = PartOf(Read("= greet", "0 stand; face neutral; gaze 30 0", "2 stand; face glad .8; gaze player; blush 1", "4 stand; lids 1"));
        BuildSkeleton(out var animator);
        // The face is built before the clip is played, with the names and nesting by which its
        // tracks find it.
        var mouth = Child(Child(animator.Transform, "MODEL"), "M_Mth_B_Def").Object.Add<Shapes>();
        var lids = Child(animator.Transform.Find("MODEL")!, "M_Eye_B_Def").Object.Add<Shapes>();
        Transform look = Child(animator.Transform, "H_3_LookGrp"), blush = Child(animator.Transform, "H_3_BlushGrp");
        Transform eyes = Node(look, "C_3_C_FaceLook"), player = Node(look, "C_3_C_FaceLookTargetSwitch");
        Transform cheeks = Node(blush, "C_3_C_BlushSwitch");
        var state = animator.Play(ClipMaker.Make(part, ClipMaker.Sample(part.Performance.Value)));

        animator.Apply();
        // At 0 s the gaze is given as an angle: the switch to the player is off and the eyes are
        // turned aside.
        Assert.Equal((0, 0, 0), (mouth["glad"], player.LocalPosition.X, cheeks.LocalPosition.X));
        Assert.True(eyes.LocalPosition.X > .0005f);
        state.Time = 2;
        animator.Apply();
        // At 2 s the text's .8 arrives as the weight of the shape, both switches are moved by a
        // hundredth, and the eyes are back at 0, since the player now draws the look.
        Assert.Equal((.8f, .01f, -.01f, 0), (mouth["glad"], player.LocalPosition.X, cheeks.LocalPosition.X, eyes.LocalPosition.X));
        state.Time = 4;
        animator.Apply();
        Assert.Equal(1, lids["blink"]);

        static Transform Child(Transform parent, string name) => new SceneObject(name, parent).Transform;

        // Each control sits inside a parent that has the same name with "_rot" added.
        static Transform Node(Transform group, string name) => Child(Child(group, name + "_rot"), name);
    }

    /// <summary>Talks cut off any gesture at any moment by any other.</summary>
    [Theory]
    [InlineData("emeric", 51)]
    [InlineData("luka", 6)]
    [InlineData("mattis", 33)]
    public void A_hand_goes_round_the_body_when_one_gesture_cuts_off_another(string name, int id)
    {
        var pack = new AssetPack();
        MotionRoom.Jobs().Single(job => job.Name == $"motions/{name}").Make(pack);
        // Training clips are left out, as only gestures are cut off by talks. A clip that is
        // listed but can't be fetched throws instead of being skipped.
        var clips = pack.Entries.Where(e => e.Name.StartsWith("motions/") && !e.Name.Contains("training")).Select(e =>
            pack.TryGet(e.Name, e.Type, out var bytes) ? AnimationClip.Read(bytes) : throw new FileNotFoundException(e.Name)).ToArray();
        var bones = BuildSkeleton(out var animator);
        // The body volume takes positions and rotations by index, so they must be in the order of
        // Skeleton.Bones.
        Transform[] order = [.. Skeleton.Bones.Select(bone => bones[bone.Name])];
        animator.Object.Add<ArmsAroundBody>();
        foreach (var first in clips)
            foreach (var next in clips.Where(clip => clip.Name == $"wave_{id}_1" || clip.Name == $"folded_{id}_1"))
            {
                // Starts 40 percent into the gesture, where the arms are likely to be away from
                // rest, and steps once so that the pose is applied before the next clip cuts in.
                animator.Play(first).Time = first.Length * .4;
                Loop.Step();
                animator.Play(next, 1);
                Vector3 hand = bones["LeftHand"].Position;
                for (int i = 0; i < 60; i++)
                {
                    Loop.Step();
                    var (depth, which) = BodyVolume.Deepest([.. order.Select(b => b.Position)], [.. order.Select(b => b.Rotation)]);
                    Assert.True(depth < .03f, $"From {first.Name} to {next.Name} the {which} goes {depth * 1000:0} mm into the body.");
                    // Compares with the step before, not with the start: the hand may travel far,
                    // but less than 12 cm in one step.
                    Assert.True(Vector3.Distance(hand, bones["LeftHand"].Position) < .12f, $"From {first.Name} to {next.Name} the hand jumps.");
                    hand = bones["LeftHand"].Position;
                }
            }
    }

    /// <summary>
    /// Builds a skeleton without meshes, at rest, and returns its bones by name.
    /// </summary>
    static Dictionary<string, Transform> BuildSkeleton(out Animator animator)
    {
        var figure = new SceneObject("figure");
        var bones = new Dictionary<string, Transform>();
        foreach (var bone in Skeleton.Bones)
        {
            var parent = bone.Parent < 0 ? null : Skeleton.Bones[bone.Parent];
            // A parent is looked up among the bones already made, so Skeleton.Bones must list
            // parents before their children.
            var transform = new SceneObject(bone.Name, parent == null ? figure.Transform : bones[parent.Name]).Transform;
            // Positions in the table are absolute. As no bone is rotated at rest, the difference
            // to the parent is the local position.
            transform.LocalPosition = bone.Position - (parent?.Position ?? default);
            bones[bone.Name] = transform;
        }
        animator = figure.Add<Animator>();
        return bones;
    }

    [Fact]
    public void The_other_side_is_a_mirror_image()
    {
        var left = Read("= lunge_left 4", "0 feet .2 4", "2 footL .11 .84; kneeL 90; kneeR 84; armR up; look 20");
        var (a, b) = (new Performance(left).At(2).World().Joints, new Performance(left.Mirrored("lunge")).At(2).World().Joints);
        foreach (string bone in (string[])["ToeBase", "Leg", "Hand", "Arm"])
        {
            // The mirrored lunge puts on the right what was on the left, so its X is turned round
            // before the two are compared.
            Vector3 mirrored = b[Skeleton.IndexOf("Right" + bone)] * new Vector3(-1, 1, 1);
            Assert.InRange(Vector3.Distance(a[Skeleton.IndexOf("Left" + bone)], mirrored), 0, .002f);
        }
    }

    [Fact]
    public void The_same_text_gives_the_same_bytes()
    {
        var job = MotionRoom.Jobs().Single(j => j.Name == "motions/arms");
        AssetPack first = new(), second = new();
        // Both run at once, so state shared between two builds could show up as a difference in
        // the bytes.
        Parallel.Invoke(() => job.Make(first), () => job.Make(second));
        Assert.Equal(first.ToBytes(), second.ToBytes());
    }
}
