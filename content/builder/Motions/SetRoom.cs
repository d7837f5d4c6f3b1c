/*
 * Packs finished motion clips into the animation sets that the game loads. Jobs reads the table of
 * each set folder and yields a job that names the motions it depends on; Fill does the work when
 * these are made. For each row it splits the clip into body movement and a face document, and
 * links both with optional parts and camera texts in one markup document. Check finally loads the
 * result back and compares the lengths.
 */
using System.Text.Json;
using System.Xml.Linq;
using Tavit;
using Tavit.Legacy;

namespace Content.Motions;

/// <summary>
/// Makes animation sets of finished clips: a bundle for each folder of content/motions/sets. Its "set.csv" says which clip an animation is made of and,
/// if he moves not all of himself, with which bones and everything that hangs on them. Expressions become an animation of their own; texts of the
/// animation's name add parts and a camera.
/// </summary>
static class SetRoom
{
    const string Folder = $"{Repertoire.Folder}/sets", Shape = "blendShape.";
    const int PerSecond = 30;
    /// <summary>A shape may be off by so much.</summary>
    const float ShapeError = .002f;

    /// <param name="File">The motions that the clip is made from.</param>
    sealed record Row(string Name, string File, string Clip, string[] Bones);

    public static IEnumerable<Job> Jobs()
    {
        // The file system promises no order, so sorting keeps the order of jobs the same
        // everywhere.
        foreach (string path in Directory.EnumerateDirectories(Repository.PathOf(Folder)).Order(StringComparer.Ordinal))
        {
            string name = Path.GetFileName(path);
            // The table is read while jobs are listed, because its second column decides what the
            // job depends on. The bones are one field, separated by spaces; an empty one means the
            // whole body.
            Row[] rows = [.. TextRecordParsing.ParseRecordsFromText(File.ReadAllText($"{path}/set.csv"))
                .Select(row => new Row(
                    row.GetString(0), row.GetString(1), row.GetString(2), row.GetString(3).Split(' ', StringSplitOptions.RemoveEmptyEntries)))];
            yield return new($"motions/sets/{name}", [$"{Folder}/{name}", "content/builder/Motions/SetRoom.cs", "rig/Animation"],
                [.. rows.Select(row => $"motions/{row.File}").Distinct()], (pack, made) => Fill(pack, name, path, rows, made.Values), .1f)
            {
                Destination = Destination.Bundle, Path = $"3dlive/vemlomotions/sets/{name}",
            };
        }
    }

    static void Fill(AssetPack pack, string set, string folder, Row[] rows, IEnumerable<AssetPack> made)
    {
        string address = $"animationsets/{set}";
        // These documents must be in the pack before the rows are handled, as Text looks them up
        // there. Only the last extension is dropped: "idle.camera.xml" becomes "idle.camera",
        // which the animation "idle" finds as its camera.
        foreach (string file in Directory.EnumerateFiles(folder).Order(StringComparer.Ordinal))
            if (Path.GetExtension(file) is not ".csv" and var kind)
                pack.Add($"{address}/{Path.GetFileNameWithoutExtension(file)}", kind == ".xml" ? AssetType.Markup : AssetType.Text, File.ReadAllBytes(file));
        XElement animations = new("animations"), states = new("animatorController");
        foreach (var row in rows)
        {
            string name = $"{address}/{row.Name}";
            var clip = Find($"motions/{row.Clip}");
            // A thing of the motion lies beside his bones.
            foreach (var thing in Props.Things)
                if (TryFind($"props/{thing.Name}/{row.Clip}") is { } moved)
                    clip.Poses = [.. clip.Poses, .. moved.Poses.Select(track => track with { Path = $"Reference/{thing.Name}" })];
            // Grouped by mesh, and taken before the shape tracks are removed from the clip below;
            // a lookup is filled at once, so it keeps them.
            var faces = clip.Values.Where(track => track.Property.StartsWith(Shape)).ToLookup(track => track.Path);
            pack.AddText($"{name}.face", WriteFaces(clip, faces));
            clip.Name = row.Name;
            // A clip for some bones only keeps no value tracks at all; a whole one loses just the
            // shapes, which are in the face document.
            clip.Values = [.. clip.Values.Where(track => !track.Property.StartsWith(Shape) && row.Bones.Length == 0)];
            // A track stays if one of the bones is anywhere on its path, which brings along what
            // hangs on it. Whole names are compared: "Spine" keeps "Hips/Spine/Neck" but not
            // "Hips/Spine1".
            if (row.Bones.Length > 0) clip.Poses = [.. clip.Poses.Where(track => track.Path.Split('/').Intersect(row.Bones).Any())];
            pack.Add(name, AssetType.Clip, clip.ToBytes());
            // XElement ignores null content, so parts, camera or hair that were not found leave no
            // trace in the markup.
            animations.Add(new XElement("CharaAnimationAsset", new XAttribute("skinAnimation", name), new XAttribute("blendShapeAnimation", $"{name}.face"),
                Text("onOffPartsAnimation", name, "parts"), Text("cameraAnimation", name, "camera"),
                HeldHair.Find(clip) is { Length: > 0 } held
                    ? new XElement("animatedDynamicsBones", new XAttribute("boneNames", string.Join(' ', held)))
                    : null));
            // Only whole-body animations become states of the controller; partial ones are listed
            // in the set alone.
            if (row.Bones.Length == 0) states.Add(new XElement("AnimatorState", new XAttribute("name", row.Name), new XAttribute("clip", name)));
        }
        pack.AddMarkup(address, new XElement("CharaAnimationSet", animations, states).ToString());
        Check(new(set, pack), address);

        // The packs are tried in order and the first hit wins. Null lets the caller choose: a
        // thing may be absent, while Find stops the build.
        AnimationClip? TryFind(string clip) =>
            made.Select(other => other.TryGet(clip, AssetType.Clip, out var data) ? AnimationClip.Read(data) : null)
                .FirstOrDefault(c => c != null);

        AnimationClip Find(string clip) => TryFind(clip) ?? throw new InvalidDataException($"There is no \"{clip}\".");

        // The animation's own document may hold them, or an older text.
        XAttribute? Text(string member, string name, string kind) => new[] { $"{name}.{kind}", name }
            .FirstOrDefault(text => pack.TryGet(text, AssetType.Text, out _)) is { } found ? new(member, found) : null;
    }

    /// <summary>Straight lines that come near enough to what the clip's face does.</summary>
    static string WriteFaces(AnimationClip clip, ILookup<string, ValueTrack> faces)
    {
        int length = (int)MathF.Round(clip.Length * PerSecond);
        // The member names of these anonymous objects become the JSON keys, so renaming one
        // changes the format.
        return JsonSerializer.Serialize(new
        {
            id = "HM_AnimData", version = 3, length, frameRate = PerSecond,
            blendShapeAnimation = new
            {
                id = "HM_BlendShapeAnim", version = 2,
                shapes = faces.Select(mesh => new
                {
                    name = Path.GetFileName(mesh.Key),
                    targetValues = mesh.Select(track => new { name = track.Property[Shape.Length..], values = Thin(track.Curve, length).ToArray() }),
                }),
            },
        });
    }

    /// <summary>
    /// Yields a flat list of pairs, frame then value. The first and last frames are always kept.
    /// </summary>
    static IEnumerable<float> Thin(Curve curve, int length)
    {
        float[] values = [.. Enumerable.Range(0, length + 1).Select(frame => curve.Evaluate((float)frame / PerSecond))];
        for (int frame = 0; frame <= length; frame++)
        {
            // The sum is twice the distance of a sample from the middle of its two neighbours.
            // Values 0, 0.5, 1 give 0 and the middle one is dropped; 0, 0.5, 0.5 give 0.5 and it
            // stays.
            if (frame > 0 && frame < length && MathF.Abs(values[frame - 1] + values[frame + 1] - 2 * values[frame]) < ShapeError) continue;
            yield return frame;
            yield return MathF.Round(values[frame], 3);
        }
    }

    /// <summary>Reads everything as the game will.</summary>
    static void Check(Bundle bundle, string address)
    {
        // Face, parts and camera must last as long as the body's clip, within the tolerance; those
        // an animation lacks are passed over.
        foreach (var animation in bundle.Load<CharaAnimationSet>(address)!.animations)
            foreach (var other in new AnimationBase?[] { animation.blendShapeAnimation, animation.onOffPartsAnimation, animation.cameraAnimation })
                if (other != null && MathF.Abs(other.length - animation.skinAnimation.Length) > AnimationBase.LengthTolerance)
                    throw new InvalidDataException($"{other.Name} lasts {other.length:0.00} seconds, but the clip {animation.skinAnimation.Length:0.00}.");
    }
}
