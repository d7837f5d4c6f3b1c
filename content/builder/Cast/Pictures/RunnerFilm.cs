using SkiaSharp;

namespace Content.Cast;

/// <summary>
/// Moving pictures for the arch: an instructor's own figure seen from the side, running, eight pictures to a double step side by side.
/// Red is brightness, alpha the shape; the screen gives the colour.
/// </summary>
static class RunnerFilm
{
    public const string Folder = "Stage/Runners/";

    const int Cells = 8, Cell = 256;
    /// <summary>Centimetres that a cell shows.</summary>
    const float Span = 202;
    /// <summary>The arch is far away: dark clothes would look like holes in it.</summary>
    const float Light = 3.5f;

    public static void AddTo(AssetPack pack, Studio studio)
    {
        string name = $"{Folder}{studio.Man.Id}";
        pack.Add(name, AssetType.Picture, Draw(studio));
        // His colour, as light.
        pack.AddText(name, $"{studio.Man.Interface:X6}");
    }

    static byte[] Draw(Studio studio)
    {
        using var film = new SKBitmap(new SKImageInfo(Cells * Cell, Cell, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        var colors = new SKColor[film.Width * film.Height];
        for (int i = 0; i < Cells; i++)
        {
            float phase = i * MathF.Tau / Cells, bounce = 5 + 4 * MathF.Cos(2 * phase);
            var view = new View(Cell, Cell) { Target = new(0, Span / 2 - bounce, 0), Span = Span, Yaw = 90 };
            var pixels = ToonRenderer.Draw(studio.Pose(Running(phase).BoneTransforms(), "a"), view, 2);
            for (int at = 0; at < pixels.Length; at++)
            {
                var p = pixels[at];
                var linear = new Color(p.X, p.Y, p.Z).ToLinear();
                float light = Color.ToGamma(MathF.Min(1, (.2126f * linear.R + .7152f * linear.G + .0722f * linear.B) * Light));
                byte tone = (byte)(255 * light);
                colors[at / Cell * film.Width + i * Cell + at % Cell] = new(tone, tone, tone, (byte)(255 * p.W));
            }
        }
        film.Pixels = colors;
        using var data = film.Encode(SKEncodedImageFormat.Webp, 90);
        return data.ToArray();
    }

    static CastPose Running(float phase)
    {
        const float lean = 16;
        float twist = MathF.Sin(phase);
        var turns = new Dictionary<string, Vector3>(CastPose.Find("guts").Turns)
        {
            ["Hips"] = new(lean, 0, 0), ["Spine1"] = new(3, -10 * twist, 0), ["Spine2"] = new(2, -10 * twist, 0),
            ["Neck"] = new(-6, 10 * twist, 0), ["Head"] = new(-8, 8 * twist, 0), ["LeftShoulder"] = default, ["RightShoulder"] = default,
        };
        foreach (var (side, own) in ((string, float)[])[("Left", phase), ("Right", phase + MathF.PI)])
        {
            float swing = MathF.Sin(own), folded = MathF.Pow(MathF.Max(0, MathF.Sin(own + .95f)), .7f);
            turns[side + "UpLeg"] = new(-lean - 16 - 46 * swing, 0, 0);
            turns[side + "Leg"] = new(14 + 96 * folded, 0, 0);
            turns[side + "Foot"] = new(6 + 26 * MathF.Max(0, -swing), 0, 0);
            turns[side + "Arm"] = new(6 + 52 * swing, -8, 10);
            turns[side + "ForeArm"] = new(92 - 14 * swing, 0, 0);
        }
        return new(turns);
    }
}
