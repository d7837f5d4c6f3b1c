using System.Globalization;
using Content.Motions;
using SkiaSharp;
using Tavit.Costumes;

namespace Content.Costumes;

/// <summary>Film strips of instructors as the game puts them together and moves them: hair, eyes and face included.</summary>
static class CostumeSheet
{
    const int Columns = 12;

    /// <summary>
    /// "sheet costumes 15 burpee_2" shows instructor 15 in a clip; "sheet costumes 15 burpee_2 .4 8 30" from a time on, eight times a second, in a
    /// game that runs at 30 frames a second. It needs a screen, if only a virtual one.
    /// </summary>
    public static void Draw(string[] words)
    {
        float Number(int place, float usual) => words.Length > place ? float.Parse(words[place], CultureInfo.InvariantCulture) : usual;
        float start = Number(2, 1), perSecond = Number(3, 12), frameRate = Number(4, 60);
        string clip = words[1];

        var motion = new Workshop(Repository.Root, Repository.PathOf("build/cache")).Run([.. MotionRoom.Jobs()])
            .Select(p => p.Pack.TryGet("motions/" + clip, AssetType.Clip, out var data) ? AnimationClip.Read(data) : null)
            .FirstOrDefault(c => c != null) ?? throw new ArgumentException($"There is no clip \"{clip}\".");

        Shader.SourceFolder = Repository.PathOf("content/shaders");
        Loop.Begin();
        using var window = new Window("Costumes", 320, 200);
        Game.Open(window);
        var man = Wardrobe.Dress(int.Parse(words[0], CultureInfo.InvariantCulture));
        man.Get<Animator>()!.Play(motion);

        var cameras = new[] { 0f, 90 }.Select(yaw => AddCamera(man, yaw)).ToArray();
        var cell = new SKSizeI(cameras[0].Target!.Width, cameras[0].Target!.Height);
        using var sheet = new SKBitmap(cell.Width * Columns, cell.Height * cameras.Length);
        using var canvas = new SKCanvas(sheet);
        int drawn = 0;
        for (int frame = 0; drawn < Columns; frame++)
        {
            Loop.Step(1 / frameRate);
            float time = (frame + 1) / frameRate;
            if (time < start + drawn / perSecond) continue;
            for (int i = 0; i < cameras.Length; i++)
            {
                using var picture = cameras[i].Target!.Read();
                canvas.DrawBitmap(picture, drawn * cell.Width, i * cell.Height, SKSamplingOptions.Default);
            }
            drawn++;
        }
        string path = Repository.PathOf($"build/sheets/costume-{words[0]}-{clip}.png");
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllBytes(path, sheet.ToPng());
        Console.WriteLine(path);
        Game.Open(null);
    }

    static Camera AddCamera(SceneObject man, float yaw)
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        (camera.FieldOfView, camera.ClearColor, camera.Target) = (14, Color.Parse("DCE4F0"), new(220, 260, depth: true, samples: 4));
        camera.Object.Add<Follower>().Follow(Costuming.FindHeadBone(man)!, yaw);
        return camera;
    }

    /// <summary>Keeps the head in the picture without turning along.</summary>
    [Runs(Late = LateOrder.CameraFollowers)]
    sealed class Follower : Component
    {
        Transform? head;
        float yaw;

        public void Follow(Transform newHead, float newYaw) => (head, yaw) = (newHead, newYaw);

        protected override void OnLateUpdate()
        {
            var turn = Turn.FromAngles(4, yaw + 180, 0);
            Transform.SetPlace(head!.Position + new Vector3(0, .06f, 0) - Vector3.Transform(Vector3.UnitZ, turn) * 2.4f, turn);
        }
    }
}
