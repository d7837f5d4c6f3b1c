/*
 * Dresses a loaded figure in stone and ties other things to his bones. Build starts his motion,
 * lets one frame pass, and only then calls Clad, which swaps his materials; Mask follows and adds
 * eyes of its own. The markup makes the ball and the arrow, and Build gives them their looks and
 * the bones they follow. Cut makes a stone from the one shader, and Paint puts it on a single
 * renderer.
 */
using Tavit.SceneObjectExtensions;

namespace Gallery;

/// <summary>
/// "--who 15": an instructor in marble who does squats, with golden hair and a mask that was made apart. A light that a shader computes
/// itself goes round him.
/// </summary>
public sealed class Statue : StageExhibit
{
    public override string About => "An instructor in marble and gold, with a mask, a ball that goes with his hands, and an arrow that points at him.";

    /// <summary>The colours come from components: the stone's own, and a vivid one that burns its shades.</summary>
    static readonly Shader Stone = new("Stone", """
        #property color _Color FFFFFF
        #pass Surface
        varying vec3 direction, place;
        #vertex
        void main() { direction = mat3(toWorld()) * normal; place = (toWorld() * vec4(position, 1.0)).xyz; gl_Position = _ViewProjection * vec4(place, 1.0); }
        #fragment
        uniform vec4 _StoneColor, _LightRightDir, _LightUpDir, _LightColorScale, _LightColorOffset, _LightColorPostClampScale;
        void main()
        {
            vec3 light = normalize(_LightUpDir.xyz + _LightRightDir.xyz), n = normalize(direction);
            float lit = 0.45 + 0.55 * smoothstep(-0.2, 0.9, dot(n, light)), shine = pow(max(0.0, dot(n, normalize(light + normalize(_CameraPosition - place)))), 40.0);
            float vein = smoothstep(0.97, 1.0, sin(place.y * 13.0 + sin(place.x * 21.0) * 2.0 + sin(place.z * 17.0)));
            vec3 color = _Color.rgb * _StoneColor.rgb * (lit - 0.12 * vein);
            color = clamp(color * _LightColorScale.rgb + _LightColorOffset.rgb, 0.0, 1.0) * _LightColorPostClampScale.rgb;
            result = vec4(color + shine * 0.5, 1.0);
        }
        """);

    public override async Task Build()
    {
        int who = Number("--who", 15);
        await OpenEmptyStage(LiveSceneType.Training);
        var man = (await LoadPerformers([who]))[0].CreateFigure(new SceneObject("Plinth").Transform)!;
        man.Get<Animator>()!.Play(await Load<AnimationClip>($"motions/{Option("--motion") ?? "squat_2"}"));
        // Eyes and shadows are found in his first frame, by the materials that he is about to lose.
        await Frames.Next();

        // The markup gives the objects and their components. Meshes, materials and constraint
        // sources are filled in below, because they need the figure's bones or solids made in
        // code.
        var stones = new Template("""
            <Object>
              <Object name="Colour"> <ColorParameter shaderParameter="_StoneColor" color="F4F0EA" /> <VividColorMultiplyParameter color="B4AABE80" /> </Object>
              <Object id="lamp" name="Lamp"> <SetTransformToShader /> </Object>
              <Object name="Ball"> <MeshRenderer /> <ParentConstraint /> </Object>
              <Object name="Arrow" LocalPosition="0.8, 1.7, 0.5"> <AimConstraint aimVector="0, 0, 1" /> </Object>
            </Object>
            """, "stones").Instantiate();
        // Clad comes before Mask, since it goes through whatever renderers the man has by then.
        // The other way round, the golden eyes would be recoloured too.
        Clad(man);
        Mask(man);
        Transform[] hands = [man.FindChildByName("LeftHand")!, man.FindChildByName("RightHand")!];
        var ball = stones.Transform.Find("Ball")!;
        // The ball starts midway between the hands, a little higher and further along Z. Hands at
        // (-0.2, 1, 0.1) and (0.2, 1.2, 0.1) put it at (0, 1.15, 0.4).
        ball.Position = (hands[0].Position + hands[1].Position) / 2 + new Vector3(0, .05f, .3f);
        Paint(ball.Object.Get<MeshRenderer>()!, Solids.Ball(.06f), "FFD24A");
        ball.Object.Get<ParentConstraint>()!.sources = [.. hands.Select(hand => new SourceConstraint.Source { transform = hand })];
        var arrow = stones.Transform.Find("Arrow")!;
        // The shaft is a child of the arrow and is longest along Z, the same axis as the
        // constraint's aimVector, so its length points at the head.
        Paint(new SceneObject("Shaft", arrow).Add<MeshRenderer>(), Solids.Box(new(.04f, .04f, .5f)), "FFD24A");
        arrow.Object.Get<AimConstraint>()!.sources = [new() { transform = man.FindChildByName("Head") }];
        // The angle comes from the clock and is not added up, so the frame rate doesn't change the
        // speed: 60 degrees a second, one round in six seconds.
        EachFrame(() => stones.Transform.Find("Lamp")!.LocalRotation = Turn.FromAngles(0, (float)Time.Now * 60, 0));
    }

    /// <summary>
    /// Without a mesh the renderer keeps the one it has. Its materials are replaced by a single
    /// stone in either case.
    /// </summary>
    static void Paint(Renderer renderer, Mesh? mesh, string color)
    {
        if (mesh != null) renderer.Mesh = mesh;
        (renderer.Materials, renderer.Object.Layer) = ([Cut(color)], Layers.LiveOpaque);
    }

    /// <summary>
    /// The colour serves twice, as the material's name and as its _Color. Each call makes a new
    /// material, so a later change to one doesn't reach another.
    /// </summary>
    static Material Cut(string color)
    {
        var stone = new Material(Stone, color);
        stone.Set("_Color", Color.Parse(color));
        return stone;
    }

    /// <summary>Every material gives way to the one that has its name, and to marble where there is none.</summary>
    static void Clad(SceneObject man)
    {
        // One marble is shared by all the slots that find no match.
        var marble = Cut("FFFFFF");
        var stones = new MaterialMap();
        stones.UpdateRecords([new() { key = "hair", material = Cut("FFD24A") }, new() { key = "costume", material = Cut("C8D4E8") }]);
        foreach (var renderer in man.FindAll<Renderer>())
        {
            // There is one new material for each old one, in the same order, so the parts of a
            // mesh keep their slots. A missing material or name is looked up as an empty name.
            renderer.Materials = [.. renderer.Materials.Select(material => stones.GetMatchOrDefault(material?.Name ?? "") ?? marble)];
            renderer.Object.Layer = Layers.LiveOpaque;
        }
    }

    static void Mask(SceneObject man)
    {
        var mask = new SceneObject("Mask maker", man.Transform);
        mask.Active = false;
        // Head bone and template are set before the costume is added, so it has both when it joins
        // the object. They are found by name: a renamed member still compiles and fails here, when
        // the exhibit runs.
        var costume = new CharaCostume();
        AuthoredMember.Find(typeof(CharaCostume), "headBone")!.Set(costume, man.FindChildByName("Head"));
        AuthoredMember.Find(typeof(CharaCostume), "faceTemplate")!.Set(costume, new Template("""
            <Object name="Mask"> <Object name="Left eye" LocalPosition="-0.035, 0.075, 0.1"> <MeshRenderer /> </Object>
              <Object name="Right eye" LocalPosition="0.035, 0.075, 0.1"> <MeshRenderer /> </Object> </Object>
            """, "mask"));
        mask.Add(costume);
        // These names must match the markup above. The search begins at the man, so the eyes have
        // to be somewhere below him as soon as the costume is added.
        foreach (string eye in (string[])["Left eye", "Right eye"])
            Paint(man.FindChildByName(eye)!.Object.Get<MeshRenderer>()!, Solids.Box(new(.06f, .035f, .02f)), "FFD24A");
    }
}
