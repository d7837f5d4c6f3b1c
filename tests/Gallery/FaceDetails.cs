/*
 * Tries changes to one instructor's face, by turns or held at one. Build opens the stage and lets
 * each helper prepare its change once; what a helper returns is a switch that only turns it on or
 * off. In every frame all the switches are called, and just the one whose name is due gets true. A
 * switch must therefore bear being called again with the same value.
 */
using Tavit.SceneObjectExtensions;

namespace Gallery;

/// <summary>What can be done to a face, one after the other, two seconds each; "--detail tired" stays at one. "--who 51" chooses the instructor.</summary>
public sealed class FaceDetails : StageExhibit
{
    public override string About => "A tired look, a covered eye, a face lit like a ball, and a tooth that comes and goes.";

    const float EachSeconds = 2;

    public override async Task Build()
    {
        int who = Number("--who", 17);
        var stage = await OpenStage(who, $"motions/idle_{who}_1", LiveSceneType.Talk);
        var man = stage.CurrentCharacterAnimator!.Object;
        var details = new Dictionary<string, Action<bool>>
        {
            ["usual"] = static _ => { },
            ["tired"] = Tire(man),
            ["covered"] = Cover(man),
            ["ball"] = LightLikeBall(man),
            ["tooth"] = HideFang(man),
        };
        string[] names = [.. details.Keys];
        EachFrame(() =>
        {
            // At 4.5 seconds 4.5 / 2 gives index 2, "covered"; at 10 the round begins again. A
            // word after "--detail" that isn't among the names leaves everything off, like
            // "usual".
            string now = Option("--detail") ?? names[(int)(Time.Now / EachSeconds) % names.Length];
            foreach (var (name, show) in details) show(name == now);
        });
    }

    /// <summary>Eyes without lights.</summary>
    static Action<bool> Tire(SceneObject man)
    {
        var fader = man.Get<EyeHighlightFader>()!;
        return isOn => fader.allHighlightFade = isOn ? 1 : 0;
    }

    /// <summary>A patch over his left eye, whose lashes and brow don't show through it.</summary>
    static Action<bool> Cover(SceneObject man)
    {
        var patch = new SceneObject("Patch", man.FindChildByName("Head")!) { Layer = Layers.Character }.Add<MeshRenderer>();
        patch.Transform.LocalPosition = new(-.036f, .079f, .1f);
        patch.Transform.LocalScale = new(1, .9f, .45f);
        (patch.Mesh, patch.Materials) = (Solids.Ball(.046f), [new(new Shader("Patch", """
            #pass Surface
            varying vec3 direction;
            #vertex
            void main() { direction = mat3(toWorld()) * normal; gl_Position = _ViewProjection * toWorld() * vec4(position, 1.0); }
            #fragment
            void main() { result = vec4(mix(vec3(0.02, 0.015, 0.04), vec3(0.09, 0.07, 0.16), step(0.55, normalize(direction).y)), 1.0); }
            """))]);
        // The eye line controller is tied to the patch's renderer, so the switch below has only
        // the patch to turn on and off.
        var lines = man.Add<EyeLineController>();
        (lines.disableLeftEyeLine, lines.linkedRenderer) = (true, patch);
        return isOn => patch.Enabled = isOn;
    }

    static Action<bool> LightLikeBall(SceneObject man)
    {
        var ball = man.Add<HeadNormalController>();
        (ball.headBoneName, ball.offset) = ("Head", .1f);
        var faces = RendererWithMaterialIndex.FindWhere(man.FindAll<Renderer>(), static material => material.Has("_NormalSphereShare"));
        return isOn =>
        {
            foreach (var face in faces) face.Values?.Set("_NormalSphereShare", isOn ? .45f : 0);
        };
    }

    /// <summary>The shape of the tooth's own mesh is only a switch.</summary>
    static Action<bool> HideFang(SceneObject man)
    {
        // A figure without this tooth gets a switch that does nothing, so the round keeps its five
        // steps.
        if (man.FindChildByName("Fang")?.Object is not { } fang) return static _ => { };
        var drawn = fang.Get<MeshRenderer>()!;
        // Reading the mesh back from its bytes gives a copy, so the edits below don't reach the
        // mesh that the figure came with.
        var mesh = Mesh.Read(drawn.Mesh!.ToBytes());
        (mesh.Bones, mesh.BindPoses, mesh.BoneIndices, mesh.BoneWeights) = ([], [], [], []);
        mesh.BlendShapes = [new("hidden", [0], [Vector3.UnitY])];
        mesh.Changed();
        // The skinned renderer takes the place of the plain one, which is turned off so that the
        // tooth isn't drawn twice. It is needed because the switch is a blend shape.
        var tooth = fang.Add<SkinnedRenderer>();
        (tooth.Mesh, tooth.Materials, drawn.Enabled) = (mesh, drawn.Materials, false);
        fang.Add<HideTooth>();
        return isOn => tooth.SetShape(0, isOn ? 1 : 0);
    }
}
