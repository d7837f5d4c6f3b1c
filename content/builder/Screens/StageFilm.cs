using Content.Stage;
using SkiaSharp;

namespace Content.Screens;

/// <summary>
/// Draws the stage for films, without a graphics card: flat paint in the light of the night, and the lamps of arch and board. The viewer arrives
/// from high above and ends where the stage's own camera stands.
/// </summary>
static class StageFilm
{
    public const string Arrival = "arrival", Fireworks = "fireworks";
    public const int Framerate = PictureFilm.Framerate, Pictures = 6 * Framerate;
    const int Width = 640, Height = 360;
    const float FieldOfView = 31, Near = .3f, LaneWidth = 1.22f;

    /// <summary>Three corners on the picture with their paint, and how far away they are.</summary>
    readonly record struct Triangle(float Distance, SKPoint A, SKPoint B, SKPoint C, SKColor Paint);

    /// <summary>The viewer arrives, or leaves while fireworks rise over the stands.</summary>
    public static readonly string[] All = [Arrival, Fireworks];

    public static void Fill(AssetPack pack, string film)
    {
        StageMesh stands = new("Stands"), casing = new("Casing");
        Grandstand.AddSeats(stands);
        LightArch.AddCasing(casing);
        (Mesh Mesh, bool Shines)[] far = [(Track().Finish(), false), (stands.Finish(), false), (Grandstand.Board().Finish(), true)],
            near = [(casing.Finish(), false), (LightArch.Screen().Finish(), true)];
        byte[][] pictures = new byte[Pictures][];
        Parallel.For(0, Pictures, i => pictures[i] = DrawPicture(far, near, i / (Pictures - 1f), film == Fireworks));
        PictureFilm.Pack(pack, pictures);
    }

    /// <summary>Short pieces, so that none reaches behind the viewer.</summary>
    static StageMesh Track()
    {
        var mesh = new StageMesh("Track");
        Color[] paint = [Color.Parse("2A62C8").WithAlpha(0), Color.Parse("2458BA").WithAlpha(0), Color.Parse("DCE6FF").WithAlpha(0)];
        for (int z = 10; z > -80; z--)
        {
            foreach (int side in (int[])[-1, 1])
                mesh.Quad(new(side * 5.5f, 0, z), new(side * 45, 0, z),
                    new(side * 45, 0, z - 1), new(side * 5.5f, 0, z - 1), Color.Parse("2E6E8E").WithAlpha(0));
            for (int lane = -4; lane <= 4; lane++)
            {
                float left = (lane - .5f) * LaneWidth, right = left + LaneWidth;
                Add(left + .03f, right, paint[Math.Abs(lane) % 2]);
                Add(left, left + .03f, paint[2]);

                void Add(float from, float to, Color color) => mesh.Quad(new(from, 0, z), new(to, 0, z), new(to, 0, z - 1), new(from, 0, z - 1), color);
            }
        }
        return mesh;
    }

    static byte[] DrawPicture((Mesh, bool)[] far, (Mesh, bool)[] near, float share, bool isFarewell)
    {
        float way = isFarewell ? 1 - share * share * (3 - 2 * share) : 1 - (1 - share) * (1 - share) * (1 - share);
        Vector3 eye = Vector3.Lerp(new(-11, 8.5f, 13), new(0, 1, 4.13f), way),
            aim = Vector3.Lerp(isFarewell ? new(0, 11, -40) : new(0, 3.2f, -16), new(0, .98f, 0), way);
        var view = Matrix4x4.CreateLookAt(eye, aim, Vector3.UnitY);
        using var surface = SKSurface.Create(new SKImageInfo(Width, Height, SKColorType.Rgba8888, SKAlphaType.Opaque));
        using var paint = new SKPaint();
        paint.Shader = SKShader.CreateLinearGradient(new(0, 0), new(0, Height * .7f), [new(0x07, 0x0B, 0x2E), new(0x1A, 0x24, 0x78)], SKShaderTileMode.Clamp);
        surface.Canvas.DrawRect(0, 0, Width, Height, paint);
        if (isFarewell) DrawFireworks(surface.Canvas, view, share);
        DrawThings(surface.Canvas, far, view, share);
        DrawSticks(surface.Canvas, view, share);
        DrawBeams(surface.Canvas, view, share);
        DrawThings(surface.Canvas, near, view, share);
        using var image = surface.Snapshot();
        using var data = image.Encode(SKEncodedImageFormat.Webp, 80);
        return data.ToArray();
    }

    static void DrawThings(SKCanvas canvas, (Mesh, bool)[] things, Matrix4x4 view, float share)
    {
        var triangles = new List<Triangle>();
        foreach (var (mesh, shines) in things) Collect(mesh, shines, view, share, triangles);
        triangles.Sort(static (a, b) => b.Distance.CompareTo(a.Distance));
        using var paint = new SKPaint { Color = SKColors.White };
        canvas.DrawVertices(SKVertexMode.Triangles, [.. triangles.SelectMany(static t => (SKPoint[])[t.A, t.B, t.C])],
            [.. triangles.SelectMany(static t => (SKColor[])[t.Paint, t.Paint, t.Paint])], paint);
    }

    /// <summary>People on the stands swing lights.</summary>
    static void DrawSticks(SKCanvas canvas, Matrix4x4 view, float share)
    {
        var random = new Random(3);
        using var paint = new SKPaint { IsAntialias = true, StrokeCap = SKStrokeCap.Round };
        for (int i = 0; i < 700; i++)
        {
            var foot = Grandstand.Seat((random.NextSingle() * 2 - 1) * 1.2f, random.Next(Measures.StandRows), 1);
            float swing = .25f * MathF.Sin(share * 40 + foot.X * .3f);
            Vector3 low = Vector3.Transform(foot, view), high = Vector3.Transform(foot + new Vector3(swing, .55f, 0), view);
            paint.Color = (random.Next(3) switch { 0 => 0xFFFF5A7Cu, 1 => 0xFF8FE0FFu, _ => 0xFFFFE11Fu });
            paint.StrokeWidth = MathF.Max(1, 40 / -low.Z);
            if (low.Z < -Near) canvas.DrawLine(Place(low), Place(high), paint);
        }
    }

    /// <summary>Sparks fly apart, fall and go out.</summary>
    static void DrawFireworks(SKCanvas canvas, Matrix4x4 view, float share)
    {
        const int rockets = 22, sparks = 90;
        var random = new Random(5);
        using var paint = new SKPaint { IsAntialias = true, StrokeCap = SKStrokeCap.Round, BlendMode = SKBlendMode.Plus };
        for (int i = 0; i < rockets; i++)
        {
            Vector3 middle = new(random.NextSingle() * 76 - 38, 17 + 12 * random.NextSingle(), -58 - 12 * random.NextSingle());
            uint color = random.Next(4) switch { 0 => 0xFF5A7Cu, 1 => 0x8FE0FFu, 2 => 0xFFE11Fu, _ => 0xB48CFFu };
            float age = (share - i * .038f) * 3.6f;
            for (int j = 0; j < sparks; j++)
            {
                var flight = new Vector3(random.NextSingle() - .5f, random.NextSingle() - .5f, random.NextSingle() - .5f).Normal()
                    * (9 + 3 * random.NextSingle());
                if (age is <= 0 or >= 1) continue;
                Vector3 head = Vector3.Transform(At(age), view), tail = Vector3.Transform(At(age * .86f), view);
                if (MathF.Max(head.Z, tail.Z) > -Near) continue;
                paint.Color = new SKColor(color).WithAlpha((byte)(255 * (1 - age * age)));
                paint.StrokeWidth = MathF.Max(1, 190 / -head.Z);
                canvas.DrawLine(Place(tail), Place(head), paint);

                Vector3 At(float time) => middle + flight * (1 - (1 - time) * (1 - time)) - new Vector3(0, 5 * time * time, 0);
            }
        }
    }

    /// <summary>The lamps on the arch fan out and in.</summary>
    static void DrawBeams(SKCanvas canvas, Matrix4x4 view, float share)
    {
        using var paint = new SKPaint { IsAntialias = true, BlendMode = SKBlendMode.Plus };
        for (int i = 0; i < 12; i++)
        {
            float place = .06f + .88f * i / 11, lean = (place - .5f) * (1.6f + .9f * MathF.Sin(share * 12));
            var lamp = LightArch.LampPlace(place);
            Vector3 way = Vector3.Normalize(new(lean, 1, .35f)) * 14, side = new(.75f, 0, 0);
            Vector3 foot = Vector3.Transform(lamp, view), left = Vector3.Transform(lamp + way - side, view), right = Vector3.Transform(lamp + way + side, view);
            if (MathF.Max(foot.Z, MathF.Max(left.Z, right.Z)) > -Near) continue;
            paint.Shader = SKShader.CreateLinearGradient(
                Place(foot), Place((left + right) / 2), [new(0x7F, 0xC4, 0xFF, 120), new(0x7F, 0xC4, 0xFF, 0)], SKShaderTileMode.Clamp);
            canvas.DrawVertices(SKVertexMode.Triangles, [Place(foot), Place(left), Place(right)], null, paint);
        }
    }

    static SKPoint Place(Vector3 at)
    {
        float scale = Height / 2f / MathF.Tan(FieldOfView * MathF.PI / 360);
        return new(Width / 2f - at.X / at.Z * scale, Height / 2f + at.Y / at.Z * scale);
    }

    static void Collect(Mesh mesh, bool shines, Matrix4x4 view, float share, List<Triangle> into)
    {
        for (int i = 0; i < mesh.Indices.Length; i += 3)
        {
            int a = mesh.Indices[i], b = mesh.Indices[i + 1], c = mesh.Indices[i + 2];
            // The game counts x to the instructor's left.
            Vector3 A = See(a), B = See(b), C = See(c);
            if (MathF.Max(A.Z, MathF.Max(B.Z, C.Z)) > -Near) continue;
            var middle = (A + B + C) / 3;
            var paint = shines ? Lamp(mesh.Uv0[a].X, share) : Night(mesh.Colors[a], -middle.Z);
            into.Add(new(middle.Length(), Place(A), Place(B), Place(C), paint));
        }

        Vector3 See(int corner) => Vector3.Transform(mesh.Positions[corner] * new Vector3(-1, 1, 1), view);
    }

    /// <summary>Far things step back into the haze.</summary>
    static SKColor Night(uint paint, float distance)
    {
        float near = MathF.Exp(-distance / 60);
        return new(Mix(paint & 255, .30f, 26), Mix(paint >> 8 & 255, .36f, 36), Mix(paint >> 16 & 255, .74f, 120));

        byte Mix(uint value, float light, float haze) => (byte)(value * light * near + haze * (1 - near));
    }

    /// <summary>Light runs along the lamps.</summary>
    static SKColor Lamp(float along, float share)
    {
        float wave = along / 7 - share * 5, light = .45f + .55f * MathF.Pow(wave - MathF.Floor(wave), 3);
        return new((byte)(150 * light * light), (byte)(60 + 160 * light * light), (byte)(150 + 105 * light));
    }
}
