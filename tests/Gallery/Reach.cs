using DALU2.Live.Character;
using Engine;
using Vemlo;

namespace Gallery;

/// <summary>His hands follow two balls, however he moves: the limbs bend after the animation has posed them.</summary>
public sealed class Reach : StageExhibit
{
    public override string About => "Hands follow two balls, however he moves.";

    static readonly Shader Shade = new("Ball", """
        #property color _Color FFFFFF
        #pass Surface
        varying vec3 direction;
        #vertex
        void main() { direction = mat3(toWorld()) * normal; gl_Position = _ViewProjection * toWorld() * vec4(position, 1.0); }
        #fragment
        void main() { result = vec4(_Color.rgb * (dot(normalize(direction), vec3(0.3, 0.8, 0.5)) > 0.1 ? 1.0 : 0.6), 1.0); }
        """);

    public override async Task Build()
    {
        await OpenStage(15, "motions/squat_2", LiveSceneType.Training);
        var view = LiveCharacterManager.Instance.GetCharacterView(0)!;
        Transform left = NewBall("FFE11F"), right = NewBall("FF5A4A");
        EachFrame(() =>
        {
            float turn = (float)Time.Now * 1.6f;
            // Left and right are his own; he looks along +z.
            Lead(view.LeftHandIKSolver!, left, new(-.42f + .12f * MathF.Cos(turn), 1.25f + .2f * MathF.Sin(turn), .38f));
            Lead(view.RightHandIKSolver!, right, new(.42f - .12f * MathF.Cos(turn), 1.25f - .2f * MathF.Sin(turn), .38f));
        });
    }

    static void Lead(CharacterIKSolver hand, Transform ball, Vector3 place)
    {
        ball.Position = place;
        hand.SettingCount = 1;
        hand.SetSetting(0, settingWeight: 1, rotationWeight: 0, hintWeight: 1, motionWeight: 1, rootRotationOnly: false, maxTargetDistanceScale: 1);
        // Elbows point down and outwards.
        hand.SetTargetPositionAndRotation(0, place, Quaternion.Identity, place with { X = place.X * 2, Y = .6f });
    }

    static Transform NewBall(string color)
    {
        var ball = new SceneObject("Ball") { Layer = Layers.LiveOpaque }.Add<MeshRenderer>();
        (ball.Mesh, ball.Materials) = (Sphere(.07f), [new(Shade)]);
        ball.Values.Set("_Color", Color.Parse(color));
        return ball.Transform;
    }

    static Mesh Sphere(float radius)
    {
        const int Rows = 12, Columns = 24;
        var mesh = new Mesh
        {
            Normals = [.. from row in Enumerable.Range(0, Rows + 1)
                          from column in Enumerable.Range(0, Columns + 1)
                          let up = MathF.PI * row / Rows
                          let around = MathF.Tau * column / Columns
                          select new Vector3(MathF.Sin(up) * MathF.Cos(around), MathF.Cos(up), MathF.Sin(up) * MathF.Sin(around))],
            Indices = [.. from row in Enumerable.Range(0, Rows)
                          from column in Enumerable.Range(0, Columns)
                          let at = row * (Columns + 1) + column
                          from corner in (int[])[at, at + 1, at + Columns + 1, at + 1, at + Columns + 2, at + Columns + 1]
                          select corner],
        };
        mesh.Positions = [.. mesh.Normals.Select(normal => normal * radius)];
        mesh.Changed();
        return mesh;
    }
}
