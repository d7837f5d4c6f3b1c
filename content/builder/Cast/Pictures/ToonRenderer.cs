using static Content.Cast.Sdf;

namespace Content.Cast;

/// <summary>
/// Draws figures for the interface on the processor, with clear ground, in the manner of the game's own shaders: two tones, thrown
/// shadows, a rim of light, a ring of light on hair, and outlines made of a slightly larger copy seen from inside.
/// </summary>
sealed class ToonRenderer
{
    /// <summary>In the camera's axes: from the upper left, towards the viewer. Thrown shadows use a steeper light.</summary>
    static readonly Vector3 ToneLight = Unit(new(-.42f, .62f, .8f)), DropLight = Unit(new(-.30f, .92f, .62f));
    const float ThickestOutline = .30f, ThroughHair = 4.5f;

    readonly Model model;
    readonly int samples;
    readonly View view;
    readonly CastCamera camera;
    readonly Raster raster, behindHair;
    readonly Vector3 light;
    readonly ShadowMap allShadows, hairShadows;
    readonly (PosedMesh Mesh, int First, Vector3[] Points, Vector3[] Hull)[] meshes;
    readonly int triangles;

    /// <returns>Colours with straight alpha, row by row from the top.</returns>
    /// <param name="outline">Small pictures need bolder lines.</param>
    public static Vector4[] Draw(Model model, View view, int samples = 3, float outline = 1)
    {
        var renderer = new ToonRenderer(model, view, samples, outline);
        renderer.FindSurfaces();
        return renderer.Colour();
    }

    ToonRenderer(Model model, View view, int samples, float outline)
    {
        (this.model, this.view, this.samples) = (model, view, samples);
        int width = view.Width * samples, height = view.Height * samples;
        (camera, raster, behindHair) = (new(view, width, height), new(width, height), new(width, height));
        Vector3 Turn(Vector3 l) => Unit(camera.Right * l.X + Vector3.UnitY * l.Y - camera.Forward with { Y = 0 } * l.Z);
        light = Turn(ToneLight);
        // Bare arms and legs throw no shadows: on each other they look like stains.
        allShadows = new(view, Turn(DropLight), model.Meshes.Select(m =>
            (m, (Func<int, bool>)(t => m.Slots[t] is Slot.Costume or Slot.Hair or Slot.Face || m.Source.Name != Figure.Body))));
        hairShadows = new(view, Turn(DropLight),
            model.Meshes.Where(m => m.Source.Name == Figure.Hair).Select(m => (m, (Func<int, bool>)(_ => true))));

        float thickness = MathF.Min(ThickestOutline, view.Span / view.Height * .62f + .018f) * outline;
        meshes = new (PosedMesh, int, Vector3[], Vector3[])[model.Meshes.Count];
        for (int m = 0; m < meshes.Length; m++)
        {
            var mesh = model.Meshes[m];
            Vector3[] points = new Vector3[mesh.Positions.Length], hull = new Vector3[mesh.Positions.Length];
            Parallel.For(0, points.Length, i =>
            {
                float width = thickness * mesh.Source.Uv2[i].W;
                points[i] = camera.Project(mesh.Positions[i], mesh.Source.Uv0[i].Z * 100);
                // A little further away, so that the hull of one layer does not come through the layer above.
                hull[i] = camera.Project(mesh.Positions[i] + mesh.Outlines[i] * width, -width);
            });
            meshes[m] = (mesh, triangles, points, hull);
            triangles += mesh.Slots.Length;
        }
    }

    void FindSurfaces()
    {
        raster.InBands((first, end) =>
        {
            foreach (var (mesh, start, points, hull) in meshes)
                for (int t = 0; t < mesh.Slots.Length; t++)
                {
                    var (a, b, c) = Corners(mesh, t);
                    raster.Fill(points[a], points[b], points[c], start + t, first, end);
                    if (mesh.Source.Uv2[a].W <= 0 || Raster.SignedArea(hull[a], hull[b], hull[c]) <= 0) continue;
                    raster.Fill(hull[a], hull[b], hull[c], start + t + triangles, first, end);
                }
        });
        // Eyes and brows show faintly through the fringe, as long as the face is turned to the viewer.
        raster.InBands((first, end) =>
        {
            foreach (var (mesh, start, _, _) in meshes)
            {
                if (mesh.Source.Name is not (Figure.Lids or Figure.Brows or Figure.LeftEye or Figure.RightEye)) continue;
                for (int t = 0; t < mesh.Slots.Length; t++)
                {
                    var (a, b, c) = Corners(mesh, t);
                    float nearer = ThroughHair + mesh.Source.Uv0[a].Z * 100;
                    behindHair.Fill(camera.Project(mesh.Positions[a], nearer), camera.Project(mesh.Positions[b], nearer),
                        camera.Project(mesh.Positions[c], nearer), start + t, first, end);
                }
            }
        });
    }

    /// <summary>Counter-clockwise again, as in the space of the pieces.</summary>
    static (int A, int B, int C) Corners(PosedMesh mesh, int triangle)
    {
        var indices = mesh.Source.Indices;
        return (indices[triangle * 3], indices[triangle * 3 + 2], indices[triangle * 3 + 1]);
    }

    Vector4[] Colour()
    {
        var picture = new Vector4[view.Width * view.Height];
        Parallel.For(0, view.Height, y =>
        {
            for (int x = 0; x < view.Width; x++)
            {
                Vector3 sum = default;
                int covered = 0;
                for (int j = 0; j < samples; j++)
                    for (int i = 0; i < samples; i++)
                    {
                        int sx = x * samples + i, sy = y * samples + j, at = sy * raster.Width + sx;
                        if (raster.Triangle[at] == Raster.Nothing) continue;
                        sum += Vector3.Clamp(ColourOf(sx, sy, at), Vector3.Zero, Vector3.One);
                        covered++;
                    }
                if (covered > 0) picture[y * view.Width + x] = new(sum / covered, covered / (float)(samples * samples));
            }
        });
        return picture;
    }

    Vector3 ColourOf(int x, int y, int at)
    {
        int triangle = raster.Triangle[at];
        if (triangle >= triangles) return model.Palette[PaintOf(triangle - triangles)].Line;
        var colour = Surface(triangle, x, y);
        int drawn = behindHair.Triangle[at];
        if (drawn < 0 || behindHair.Depth[at] <= raster.Depth[at] || MeshOf(triangle).Mesh.Source.Name != Figure.Hair) return colour;
        var towardsViewer = Vector3.Dot(MeshOf(drawn).Mesh.Normals[0], -camera.Forward);
        return Vector3.Lerp(colour, Surface(drawn, x, y), .5f * Ramp(.62f, .85f, towardsViewer));
    }

    ref readonly (PosedMesh Mesh, int First, Vector3[] Points, Vector3[] Hull) MeshOf(int triangle)
    {
        int i = meshes.Length - 1;
        while (meshes[i].First > triangle) i--;
        return ref meshes[i];
    }

    Paint PaintOf(int triangle)
    {
        ref readonly var owner = ref MeshOf(triangle);
        return (Paint)(int)owner.Mesh.Source.Uv1[owner.Mesh.Source.Indices[(triangle - owner.First) * 3]].X;
    }

    Vector3 Surface(int triangle, int x, int y)
    {
        ref readonly var owner = ref MeshOf(triangle);
        var (mesh, source) = (owner.Mesh, owner.Mesh.Source);
        var (a, b, c) = Corners(mesh, triangle - owner.First);
        Vector3 pa = owner.Points[a], pb = owner.Points[b], pc = owner.Points[c];
        float area = Raster.SignedArea(pa, pb, pc), dx = x + .5f - pa.X, dy = y + .5f - pa.Y;
        float shareB = (dx * (pc.Y - pa.Y) - dy * (pc.X - pa.X)) / area, shareC = (dy * (pb.X - pa.X) - dx * (pb.Y - pa.Y)) / area;
        float shareA = 1 - shareB - shareC;

        Vector4 picture = source.Uv0[a] * shareA + source.Uv0[b] * shareB + source.Uv0[c] * shareC;
        Vector4 detail = source.Uv1[a] * shareA + source.Uv1[b] * shareB + source.Uv1[c] * shareC;
        var finish = model.Palette[(Paint)(int)source.Uv1[a].X];
        var on = new Vector2(picture.X, picture.Y);
        var slot = mesh.Slots[triangle - owner.First];
        if (slot is Slot.EyeLeft or Slot.EyeRight) return Eye(finish, on, detail.Y);

        var normal = Unit(mesh.Normals[a] * shareA + mesh.Normals[b] * shareB + mesh.Normals[c] * shareC);
        if (area > 0) normal = -normal;
        var position = mesh.Positions[a] * shareA + mesh.Positions[b] * shareB + mesh.Positions[c] * shareC;
        return Lit(finish, slot, position, normal, on, detail);
    }

    Vector3 Eye(Finish white, Vector2 on, float belowLid)
    {
        var colour = Vector3.Lerp(white.Shade, white.Lit, Ramp(.0042f, .0056f, belowLid));
        colour = Over(colour, model.Iris.Sample(on));
        return Over(colour, model.Lights.Sample(on));
    }

    static Vector3 Over(Vector3 ground, Vector4 colour) => Vector3.Lerp(ground, new(colour.X, colour.Y, colour.Z), colour.W);

    Vector3 Lit(Finish finish, Slot slot, Vector3 position, Vector3 normal, Vector2 on, Vector4 detail)
    {
        if (finish.Lit == finish.Shade) return finish.Lit;
        float threshold = slot switch { Slot.Costume => .08f, Slot.Hair => .27f, _ => .02f };
        float facing = Vector3.Dot(normal, light), lit = Ramp(threshold - .02f, threshold + .02f, facing);
        if (lit > 0) lit *= (slot == Slot.Face ? hairShadows : allShadows).Light(position, normal);
        Vector3 bright = slot == Slot.Hair ? Vector3.Lerp(finish.Lit, finish.Tips, Ramp(.45f, 1, detail.W)) : finish.Lit, dark = finish.Shade;
        if (slot == Slot.Costume)
        {
            var emblem = model.Emblem.Sample(on);
            bright = Over(bright, emblem);
            dark = Over(dark, emblem * new Vector4(.74f, .70f, .82f, 1));
        }
        var colour = Vector3.Lerp(dark, bright, lit);
        if (slot == Slot.Face) colour = Over(colour, model.Blush.Sample(on) * new Vector4(1, 1, 1, .15f));
        float towardsEye = MathF.Max(0, Vector3.Dot(normal, Unit(camera.Eye - position)));
        if (lit > .5f)
        {
            // Weaker on dark cloth, which would look like plastic.
            float rim = (.07f + .2f * bright.Y) * Ramp(.68f, .74f, 1 - towardsEye) * Ramp(.25f, .5f, facing);
            colour = Vector3.Lerp(colour, Vector3.One, rim);
        }
        return slot == Slot.Hair ? OnHair(colour, finish, detail, lit, towardsEye) : colour;
    }

    /// <summary>A crescent of light on each lock, all on one ring, and a dark line where locks meet.</summary>
    static Vector3 OnHair(Vector3 colour, Finish finish, Vector4 detail, float lit, float towardsEye)
    {
        float toEdge = detail.Y * 100, inner = 1 - MathF.Exp(-toEdge / .75f);
        float band = Ramp(0, .006f, .036f * inner - .009f - MathF.Abs(detail.Z - .455f - .055f * (1 - inner)));
        colour = Vector3.Lerp(colour, colour * .725f + finish.Glow, band * lit * Ramp(.2f, .5f, towardsEye) * (finish.Glow.X > 0 ? 1 : 0));
        return toEdge < .11f ? Vector3.Lerp(colour, finish.Shade * .76f, .8f) : colour;
    }
}
