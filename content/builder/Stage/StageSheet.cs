/*
 * Renders one still of the stage with a performer on it and writes it as a PNG. Draw builds the
 * packs, registers them as resources, opens a window, sets up scene and camera, lets the clip run
 * and reads the camera's texture back. The order matters: figure, clip and textures are loaded by
 * name, so the packs must be registered first. MakeMan assembles the performer from a text
 * description and asks MaterialOf for the material of each slot.
 */
using System.Text;
using Content.Cast;
using Content.Motions;
using DALU2.Live;
using Engine;
using Tavit;
using Camera = Engine.Camera;

namespace Content.Stage;

/// <summary>Pictures of the stage as the game draws it, for those who build it.</summary>
static class StageSheet
{
    /// <summary>
    /// Words in order: performer, clip, seconds, then optionally the output path and the mood. The
    /// first three are required, and a mood can be given only after a path.
    /// </summary>
    public static void Draw(string[] words)
    {
        string who = words[0], clip = words[1];
        float time = float.Parse(words[2]);
        // Of the cast just the chosen performer is built, while the motions and the stage are
        // built whole.
        var jobs = CastRoom.Jobs().Where(job => job.Name == $"cast/{who}").Concat(MotionRoom.Jobs()).Concat(StageRoom.Jobs()).ToArray();
        var products = new Workshop(Repository.Root, Repository.PathOf("build/cache")).Run(jobs);
        foreach (var product in products) Resources.Add(product.Pack);
        Shader.SourceFolder = Repository.PathOf("content/shaders");
        Loop.Begin();
        using var window = new Window("Stage", 1334, 750);
        Game.Open(window);
        string view = "content/views/Live/DefaultLiveScene/Templates/StagePicture.xml";
        var stage = new Template(File.ReadAllText(Repository.PathOf(view)), view).Instantiate();
        var effect = stage.Find<LiveMainCameraEffect>()!;
        var quality = new LiveQualitySetting();
        quality.Reset(QualityType.FittingRoom);
        effect.Initialize(quality);
        effect.OpaqueCamera.Transform.SetPlace(new(0, 1.33f, 2.246f), Turn.FromAngles(1.7f, 180, 0));
        effect.OpaqueCamera.FieldOfView = 28;
        var man = MakeMan(who, words.ElementAtOrDefault(4) ?? "smile");
        man.Add<Animator>().Play(Resources.Load<AnimationClip>($"motions/{clip}")!);
        OffsetShadowCasters.Instance.RegisterCharacter(man);
        // Time advances in whole tenths, rounded up: .25 takes three steps and shows the clip at
        // .3.
        for (float passed = 0; passed < time; passed += .1f) Loop.Step(.1f);
        string path = words.ElementAtOrDefault(3) ?? Repository.PathOf("build/sheets/stage.png");
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        using var picture = effect.RenderTexture!.Read();
        File.WriteAllBytes(path, picture.ToPng());
        Console.WriteLine($"{effect.OpaqueCamera.Counts} {effect.TransparentCamera.Counts}");
        Game.Open(null);
    }

    static SceneObject MakeMan(string who, string mood)
    {
        var root = new SceneObject("man") { Layer = Layers.Character };
        string folder = $"cast/{who}/";
        // Each line starts with its kind: "bone" with name, parent and position, "renderer" with
        // mesh and slots, "reference" and "head" with a size.
        string[][] lines = [.. Resources.Load<string>(folder + "figure")!.Split('\n').Select(l => l.Split(' '))];
        float Size(string name) => float.Parse(lines.First(l => l[0] == name)[1]);
        var bones = new Dictionary<string, Transform>();
        void Add(string name, string? parent, Vector3 place) => bones[name] = new SceneObject(name, parent == null ? root.Transform : bones[parent]).Transform;
        // Parents must come before their children, because Add looks the parent up among the bones
        // made so far.
        foreach (var bone in Skeleton.Bones)
        {
            Add(bone.Name, bone.Parent < 0 ? null : Skeleton.Bones[bone.Parent].Name, default);
            bones[bone.Name].Position = bone.Position;
        }
        // These extra bones may hang on the skeleton's or on one from an earlier line.
        foreach (var l in lines.Where(l => l[0] == "bone"))
        {
            Add(l[1], l[2], default);
            bones[l[1]].Position = new(float.Parse(l[3]), float.Parse(l[4]), float.Parse(l[5]));
        }
        // Scaled after the bones are in place, so the positions above are those of the unscaled
        // figure.
        bones["Reference"].LocalScale = new(Size("reference"));
        bones["Head"].LocalScale = new(Size("head"));
        foreach (var l in lines.Where(l => l[0] == "renderer"))
        {
            var renderer = new SceneObject(l[1], root.Transform).Add<SkinnedRenderer>();
            renderer.Mesh = Resources.Load<Mesh>(folder + l[1]);
            // One material for each remaining word, in the order of the line.
            renderer.Materials = [.. l[2..].Select(slot => MaterialOf(folder, l[1], slot))];
            // A negative index means that the mesh lacks this mood; it then keeps its plain shape.
            int shape = renderer.IndexOfShape(mood);
            if (shape >= 0) renderer.SetShape(shape, 1);
        }
        return root;
    }

    static Material MaterialOf(string folder, string mesh, string slot)
    {
        // The two named meshes use "Lines" only in their "face" slot. Slots that begin with "eye"
        // share "Eye"; otherwise the first letter is raised, so "hair" finds "Character/Hair".
        string shader = mesh is "M_Eye_B_Def" or "M_Brw_B_Def" && slot == "face" ? "Lines" : slot.StartsWith("eye") ? "Eye" : char.ToUpper(slot[0]) + slot[1..];
        var material = new Material(Shader.Find("Character/" + shader), slot);
        var palette = Resources.Load<Texture>(folder + "home/palette")!;
        // Blending between pixels would mix neighbouring colours of the palette.
        palette.Filter = TextureFilter.Nearest;
        material.Set("_Palette", palette);
        material.Set("_Emblem", Resources.Load<Texture>(folder + "home/emblem"));
        material.Set("_Iris", Resources.Load<Texture>(folder + "iris"));
        material.Set("_Lights", Resources.Load<Texture>(folder + "lights"));
        material.Set("_BlushMap", Resources.Load<Texture>(folder + "blush"));
        return material;
    }
}
