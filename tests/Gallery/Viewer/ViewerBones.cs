/*
 * Hangs axis markers on a character's joints and gives the world positions of his head and hands
 * as text. The constructor attaches everything once; IsShown only switches the markers, and Places
 * can be read without them.
 */
using DALU2.Live.Character;

namespace Gallery;

/// <summary>An instructor's joints, and where his head and hands are: motions are written in these metres.</summary>
sealed class ViewerBones
{
    const float Axis = .06f;
    static readonly CharacterBodyType[] Ends = [CharacterBodyType.Head, CharacterBodyType.LeftHand, CharacterBodyType.RightHand];

    readonly DrawTransform[] joints;
    readonly ShowWorldOrientation[] ends;

    public ViewerBones(CharacterView man)
    {
        // Relies on the order of the enum: everything from LeftHandIndex on gets no marker. Joints
        // he lacks are skipped.
        foreach (var type in Enum.GetValues<CharacterBodyType>())
            if (type < CharacterBodyType.LeftHandIndex) man.GetBodyTransform(type)?.Object.Add<NodeVisualizer>();
        // Finds the joints by the visualizers just added, so it has to follow the loop.
        joints = [.. man.Object.FindAll<NodeVisualizer>().Select(node => node.Object.Add<DrawTransform>())];
        foreach (var joint in joints) (joint.drawScale, joint.Enabled) = (Axis, false);
        ends = [.. Ends.Select(end => man.GetBodyTransform(end)!.Object.Add<ShowWorldOrientation>())];
    }

    public bool IsShown
    {
        // The setter switches them all together, so the first can speak for the rest.
        get => joints[0].Enabled;
        set => Array.ForEach(joints, joint => joint.Enabled = value);
    }

    /// <summary>x, y and z of his head and hands.</summary>
    public string Places => string.Join('\n', ends.Select(end => (end.Object.Name, At: end.WorldPosition))
        .Select(end => FormattableString.Invariant($"{end.Name}  {end.At.X:0.00} {end.At.Y:0.00} {end.At.Z:0.00}")));
}
