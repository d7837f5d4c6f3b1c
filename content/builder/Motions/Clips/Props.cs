using Engine;
using static Content.Motions.Geometry;

namespace Content.Motions;

/// <summary>
/// Things that accompany a motion. Each is an object of its own whose node "GodNull" a clip moves in the instructor's space: the mat lies on the
/// floor, the others follow a hand.
/// </summary>
static class Props
{
    const string Node = "GodNull";
    const int PerSecond = 30;
    /// <summary>Half the mat's length: it unrolls from the feet.</summary>
    const float HalfMat = .94f, Unrolling = .5f;

    /// <summary>The word in a motion's title and the things it stands for. A hand is given by its side.</summary>
    static readonly Dictionary<string, (string Name, int? Hand)[]> All = new()
    {
        ["mat"] = [("mat", null)],
        ["bottles"] = [("bottle_l", 0), ("bottle_r", 1)],
        ["dumbbells"] = [("dumbbell_l", 0), ("dumbbell_r", 1)],
    };

    public static IEnumerable<string> Names => All.Keys;

    public static IEnumerable<string> Parts(string prop) => prop == "" ? [] : All[prop].Select(p => p.Name);

    /// <summary>Away with a prop that nobody uses now.</summary>
    public static AnimationClip Hidden => new() { Name = "prop_hidden", Length = 1, Values = [Visible(false)] };

    /// <param name="part">Which part of the exercise: 1 start, 2 loop, 3 end.</param>
    public static IEnumerable<(string Prop, AnimationClip Clip)> Make(string name, Performance performance, int part)
    {
        if (performance.Motion.Prop == "") yield break;
        foreach (var (prop, hand) in All[performance.Motion.Prop])
        {
            var track = hand is { } side ? Held(performance, side) : Mat(performance.Motion.Seconds, part);
            yield return (prop, new()
            {
                Name = name, Length = performance.Motion.Seconds, Loop = performance.Motion.Loops, Poses = [track], Values = [Visible(true)],
            });
        }
    }

    static ValueTrack Visible(bool visible) => new(Node, "active", new(new CurveKey(0, visible ? 1 : 0)));

    static PoseTrack Mat(float length, int part)
    {
        if (part == 2) return new(Node, 0) { Positions = [default], Rotations = [Quaternion.Identity], Scales = [Vector3.One] };
        int count = (int)MathF.Round(length * PerSecond);
        float[] open = [.. Enumerable.Range(0, count + 1).Select(i =>
            MathF.Max(.02f, Smooth(0, Unrolling, (part == 1 ? i : count - i) * length / count)))];
        return new(Node, count / length)
        {
            Positions = [.. open.Select(o => new Vector3(0, 0, HalfMat * (o - 1)))], Rotations = [Quaternion.Identity],
            Scales = [.. open.Select(o => new Vector3(1, 1, o))],
        };
    }

    /// <summary>In the palm, its upper end towards the thumb.</summary>
    static PoseTrack Held(Performance performance, int side)
    {
        var motion = performance.Motion;
        int count = (int)MathF.Round(motion.Seconds * PerSecond), hand = Skeleton.IndexOf(Figure.Sides[side] + "Hand");
        var track = new PoseTrack(Node, count / motion.Seconds)
        {
            Positions = new Vector3[count + 1], Rotations = new Quaternion[count + 1], Scales = [Vector3.One],
        };
        for (int i = 0; i <= count; i++)
        {
            var (joints, turns) = performance.At(motion.Start + motion.Length * (i == count && motion.Loops ? 0 : i) / count).World();
            Vector3 along = Vector3.Transform(Figure.Arm[side], turns[hand]), palm = Vector3.Transform(Figure.Palm[side], turns[hand]);
            track.Positions[i] = joints[hand] + along * .078f + palm * .03f;
            track.Rotations[i] = Turn.Look(palm, Vector3.Cross(along, palm) * -Words.Sign(side));
            if (i > 0 && Quaternion.Dot(track.Rotations[i - 1], track.Rotations[i]) < 0) track.Rotations[i] = -track.Rotations[i];
        }
        return track;
    }
}
