namespace Content.Motions;

/// <summary>
/// A place on the body where a hand can be. Written for the right side: x outward, y up, z ahead, relative to a bone.
/// </summary>
/// <param name="Wrist">Where the wrist is.</param>
/// <param name="Elbow">Where the elbow points.</param>
sealed record Anchor(string Bone, Vector3 Wrist, Vector3 Elbow, Vector3 Fingers, Vector3 Palm)
{
    static readonly Dictionary<string, Anchor> All = new()
    {
        ["hips"] = On("Hips", (.185f, .055f, -.025f), (1, 0, -.55f), (-.30f, -.50f, .80f), (-1, -.1f, -.3f)),
        ["ears"] = On("Head", (.150f, .035f, .005f), (1, -.1f, .12f), (-.42f, .55f, -.50f), (-.8f, -.2f, .5f)),
        // As at the ears, with the elbow pulled ahead: it can meet a knee.
        ["temples"] = On("Head", (.150f, .035f, .020f), (.2f, -.75f, 1), (-.35f, .75f, -.40f), (-.9f, -.1f, .2f)),
        ["nape"] = On("Head", (.130f, -.005f, -.075f), (1, -.1f, .15f), (-.95f, .2f, -.25f), (.1f, .1f, 1)),
        ["chin"] = On("Head", (.040f, -.145f, .125f), (.35f, -1, .1f), (-.22f, .90f, -.18f), (-.3f, -.1f, -1)),
        ["mouth"] = On("Head", (.050f, -.090f, .190f), (.7f, -1, 0), (-.35f, .75f, -.2f), (-1, 0, -.5f)),
        ["brow"] = On("Head", (.155f, .060f, .130f), (1, -.15f, .3f), (-.90f, .32f, .05f), (-.1f, -.9f, -.3f)),
        ["glasses"] = On("Head", (.085f, -.055f, .180f), (.7f, -1, .2f), (-.35f, .85f, -.35f), (-.6f, -.1f, -1)),
        ["headset"] = On("Head", (.160f, -.030f, .080f), (.8f, -.8f, -.1f), (-.35f, .75f, -.40f), (-1, 0, -.1f)),
        ["hairtie"] = On("Head", (.105f, .050f, -.170f), (1, .05f, .1f), (-.85f, .25f, .2f), (-.1f, .1f, 1)),
        ["chest"] = On("Spine3", (.115f, -.020f, .170f), (.8f, -1, 0), (-.90f, .30f, -.1f), (0, 0, -1)),
        ["front"] = On("Spine3", (.050f, -.040f, .330f), (1, -.75f, 0), (-.15f, .62f, .65f), (-1, 0, 0)),
        ["guard"] = On("Spine3", (.115f, .060f, .260f), (.30f, -1, 0), (-.25f, .95f, .10f), (-.8f, 0, -.6f)),
        ["belly"] = On("Spine", (.100f, .040f, .165f), (1, 0, -.2f), (-1, -.05f, -.05f), (0, 0, -1)),
        ["cup"] = On("Spine3", (.068f, -.120f, .225f), (.42f, -1, -.1f), (-.14f, .32f, .94f), (-1, 0, -.1f)),
        ["knit"] = On("Spine3", (.080f, -.150f, .240f), (.42f, -1, -.1f), (-.60f, .15f, .75f), (-.5f, -.8f, 0)),
        ["row"] = On("Spine3", (.170f, -.130f, .060f), (.35f, -.3f, -1), (-.05f, .05f, 1), (-1, 0, 0)),
        ["back"] = On("Hips", (.045f, .020f, -.200f), (.6f, .1f, -1), (-.35f, -.90f, -.10f), (-.5f, 0, 1)),
        // The foot of a leg that is bent up behind.
        ["instep"] = On("Hips", (.115f, -.150f, -.330f), (.6f, .1f, -1), (-.50f, -.60f, -.60f), (-.7f, 0, .7f)),
        // The wrist at its slit, the hand inside the cloth.
        ["pocket"] = On("Hips", (.128f, .062f, .072f), (1, 0, -.9f), (-.25f, -.88f, -.38f), (-.35f, 0, -1)),
        ["elbow"] = On("Spine3", (-.080f, -.200f, .165f), (.9f, -.9f, .45f), (-.94f, -.10f, -.30f), (-.2f, 0, -1)),
        ["collar"] = On("Spine3", (.120f, .080f, .150f), (.8f, -1, .1f), (-.15f, .85f, -.35f), (-.2f, 0, -1)),
        // Folded arms: the left hand disappears under the right arm, the right hand lies on the left one.
        ["foldR"] = On("Spine3", (-.060f, -.110f, .170f), (.9f, -1, .1f), (-.88f, .25f, -.30f), (-.3f, 0, -1)),
        ["foldL"] = On("Spine3", (-.050f, -.130f, .135f), (.9f, -1, .1f), (-.85f, -.10f, -.45f), (-.3f, 0, -1)),
        // Arm across the chest, and the other one that pulls it closer.
        ["across"] = On("Spine3", (-.200f, .020f, .235f), (.8f, -.5f, .3f), (-1, -.02f, .10f), (-.1f, .2f, -1)),
        ["pull"] = On("Spine3", (.030f, .040f, .290f), (1, -1, 0), (-.35f, .90f, -.1f), (-.2f, 0, -1)),
        ["shoulder"] = On("Spine3", (.150f, .090f, .110f), (.6f, -.8f, .5f), (-.10f, .70f, -.70f), (0, -.6f, -.6f)),
    };

    static Anchor On(string bone, (float, float, float) wrist, (float, float, float) elbow, (float, float, float) fingers,
        (float, float, float) palm) => new(bone, V(wrist), V(elbow), V(fingers), V(palm));

    static Vector3 V((float X, float Y, float Z) v) => new(v.X, v.Y, v.Z);

    /// <summary>Some places differ for the two hands: "fold" means foldL and foldR.</summary>
    public static Anchor Find(string name, int side) =>
        All.GetValueOrDefault(name) ?? All.GetValueOrDefault(name + (side == 0 ? "L" : "R"))
        ?? throw new FormatException($"\"{name}\" is no place on the body");

    public (Vector3 Position, Quaternion Turn) Frame(Body body) => Bone switch
    {
        "Hips" => (body.Hips, body.HipsTurn),
        "Spine" => (body.Spine[0], body.SpineTurn[0]),
        "Head" => (body.Head, body.HeadTurn),
        _ => (body.Spine[3], body.Chest),
    };
}
