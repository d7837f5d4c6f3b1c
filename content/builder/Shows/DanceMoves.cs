using Content.Motions;
using DALU2.Live.Character;

namespace Content.Shows;

/// <summary>The recorded movements that a dance is made of, fitted to its song's beat.</summary>
/// <param name="folder">Where the dance keeps those that it needs.</param>
sealed class DanceMoves(IEnumerable<AssetPack> motions, AssetPack pack, string folder)
{
    readonly Dictionary<string, AnimationClip?> known = [];

    /// <summary>A clip on a performer's track.</summary>
    /// <param name="Speed">Seconds of the clip in a second of the song.</param>
    /// <param name="From">Where in the clip it begins.</param>
    public sealed record Step(string Clip, double Start, double Seconds, double Speed, double From = 0);

    /// <summary>What he does during a while.</summary>
    /// <param name="who">The performer's number: each has gestures of his own.</param>
    /// <param name="late">So many beats after the others.</param>
    public IEnumerable<Step> Perform(string move, int who, double start, double seconds, double beat, bool isMirrored = false, int late = 0)
    {
        string step = isMirrored ? move + Repertoire.MirroredStep : move;
        if (Find(step) is { } loop)
        {
            double speed = Motion.GestureBeat / beat;
            yield return new(step, start, seconds, speed, (loop.Length - late * Motion.GestureBeat) % loop.Length);
            yield break;
        }
        if (Find($"{move}_3") != null)
        {
            yield return new($"{move}_2", start, seconds, SpeedOf($"{move}_2", beat));
            yield break;
        }
        string name = Find($"{move}_{who}_1") != null ? $"{move}_{who}" : move;
        var opening = Find($"{name}_1") ?? throw new FormatException($"nobody knows the movement \"{move}\"");
        double first = Math.Min(opening.Length, seconds);
        yield return new($"{name}_1", start, first, 1);
        if (seconds > first && Find($"{name}_2") != null) yield return new($"{name}_2", start + first, seconds - first, 1);
    }

    /// <summary>A repetition takes an even number of beats.</summary>
    double SpeedOf(string name, double beat)
    {
        double length = Find(name)!.Length;
        return length / (Math.Max(1, Math.Round(length / beat / 2)) * 2 * beat);
    }

    AnimationClip? Find(string name)
    {
        if (known.TryGetValue(name, out var clip)) return clip;
        foreach (var source in motions)
        {
            if (!source.TryGet($"motions/{name}", AssetType.Clip, out var data)) continue;
            pack.Add(PathOf(name), AssetType.Clip, data.ToArray());
            return known[name] = AnimationClip.Read(data);
        }
        return known[name] = null;
    }

    public string PathOf(string clip) => $"{folder}/Motions/{clip}";

    /// <summary>Where a part of his body is at a moment of a step, for a man of the usual size at the origin.</summary>
    public Vector3 FindBody(Step step, double time, CharacterBodyType part)
    {
        var clip = Find(step.Clip)!;
        double at = step.From + (time - step.Start) * step.Speed;
        float seconds = (float)(clip.Loop ? at % clip.Length : Math.Clamp(at, 0, clip.Length));
        string path = Skeleton.Get(part switch
        {
            CharacterBodyType.Head => "Head", CharacterBodyType.LeftHand => "LeftHand", CharacterBodyType.RightHand => "RightHand", _ => "Hips",
        }).Path;
        var (place, turn) = (Vector3.Zero, Quaternion.Identity);
        foreach (var bone in Skeleton.Bones.Where(bone => path == bone.Path || path.StartsWith(bone.Path + "/", StringComparison.Ordinal)))
        {
            var tracks = clip.Poses.Where(track => track.Path == bone.Path);
            var offset = bone.Position - (bone.Parent < 0 ? default : Skeleton.Bones[bone.Parent].Position);
            if (tracks.FirstOrDefault(track => track.Positions.Length > 0) is { } moved) offset = moved.PositionAt(seconds);
            place += Vector3.Transform(offset, turn);
            if (tracks.FirstOrDefault(track => track.Rotations.Length > 0) is { } turned) turn *= turned.TurnAt(seconds);
        }
        return place;
    }
}
