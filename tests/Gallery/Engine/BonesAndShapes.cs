/*
 * Builds a tube with a skin in code and moves it in two ways at once. Build makes a chain of
 * bones, hangs the mesh from Tube on them and hands both to Sway, which turns the bones and sets
 * the strength of the shape in every frame. Tube's bone names, distances and count must match the
 * chain that Build makes.
 */
namespace Gallery;

public sealed class BonesAndShapes : EngineExhibit
{
    const int Joints = 8, Sides = 24, RowsPerJoint = 4;

    public override string About => "One skin hangs on eight bones, which sway, and a shape makes it swell in the middle.";

    public override Task Build()
    {
        AddCamera(new(0, 1.2f, -7));
        var parent = new SceneObject("Arm") { Transform = { Position = new(0, -1.9f, 0) } }.Transform;
        var skin = new SceneObject("Skin", parent).Add<SkinnedRenderer>();
        var bones = new Transform[Joints];
        for (int i = 0; i < Joints; i++)
        {
            // Each bone is a child of the one before, so a turn carries along all that is above
            // it. Bone 0 stands at the parent's origin, the others half a unit higher each.
            bones[i] = new SceneObject($"Bone {i}", i == 0 ? parent : bones[i - 1]).Transform;
            if (i > 0) bones[i].LocalPosition = new(0, .5f, 0);
        }
        (skin.Mesh, skin.Materials) = (Tube(), [new(Clay)]);
        skin.Values.Set("_Color", Mint);
        var sway = parent.Object.Add<Sway>();
        (sway.Bones, sway.Skin) = (bones, skin);
        return Task.CompletedTask;
    }

    /// <summary>Each ring of points hangs on the bone below it and, the higher it is, on the next one.</summary>
    static Mesh Tube()
    {
        int rows = Joints * RowsPerJoint;
        var points = Enumerable.Range(0, (rows + 1) * Sides).Select(i =>
        {
            // Height counts in bones, from 0 to 8, four rings to each. The thickness is .38 at the
            // foot, still about .37 at half height and 0 at the top, which closes the tube. Max
            // keeps rounding from putting a negative number under the root.
            float height = i / Sides / (float)RowsPerJoint, thickness = .38f * MathF.Sqrt(MathF.Max(1 - MathF.Pow(height / Joints, 4), 0));
            var out_ = Vector3.Transform(Vector3.UnitZ, Turn.FromAngles(0, i % Sides * 360f / Sides, 0));
            // Bones are half a unit apart, hence height / 2.
            return (Height: height, Out: out_, Place: out_ * thickness + new Vector3(0, height / 2, 0));
        }).ToArray();
        // A point at height 2.75 hangs on bones 2 and 3, packed as 2 | 3 << 8, with weights .25
        // and .75. From height 7 on both indices are 7, and the weights still add up to 1. Each
        // bind pose takes away its bone's height at rest. The swell moves points outwards by .5 at
        // height 4 and by less than .01 two bones away.
        var mesh = new Mesh
        {
            Name = "Tube",
            Positions = [.. points.Select(p => p.Place)],
            Normals = [.. points.Select(p => Vector3.Normalize(p.Out + new Vector3(0, MathF.Pow(p.Height / Joints, 6) * 2, 0)))],
            BoneIndices = [.. points.Select(p => (uint)Math.Min((int)p.Height, Joints - 1) | (uint)Math.Min((int)p.Height + 1, Joints - 1) << 8)],
            BoneWeights = [.. points.Select(p => new Vector4(1 - p.Height % 1, p.Height % 1, 0, 0))],
            Bones = [.. Enumerable.Range(0, Joints).Select(i => $"Bone {i}")],
            BindPoses = [.. Enumerable.Range(0, Joints).Select(i => Matrix4x4.CreateTranslation(0, i * -.5f, 0))],
            BlendShapes =
            [
                new("swell", [.. Enumerable.Range(0, points.Length)],
                    [.. points.Select(p => p.Out * .5f * MathF.Exp(-MathF.Pow(p.Height - 4, 2)))]),
            ],
            Indices = Solids.Grid(Sides, rows),
        };
        mesh.Changed();
        return mesh;
    }

    sealed class Sway : Component
    {
        public Transform[] Bones = [];
        public SkinnedRenderer Skin = null!;

        protected override void OnUpdate()
        {
            // Bone 0 is left out, so the foot stands still. Each bone runs half a radian behind
            // the one below, which makes the sway travel upwards.
            for (int i = 1; i < Bones.Length; i++) Bones[i].LocalAngles = new(0, 0, 16 * MathF.Sin((float)Time.Now * 2 - i * .5f));
            // Moves the sine from -1..1 to 0..1, from no swelling to the full shape.
            Skin.SetShape(0, .5f + .5f * MathF.Sin((float)Time.Now * 3));
        }
    }
}
