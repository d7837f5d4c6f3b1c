/*
 * Builds the cast's asset packs once, on first use, and checks the finished meshes, portraits and
 * bytes instead of the code that makes them. PackOf, MeshesOf and Load fetch from the shared
 * result by job name, which has the form "cast/" and an id. Silhouette is a small software
 * rasteriser with a depth buffer, used to find places where the inside of a surface shows.
 */
using Content;
using Content.Cast;

namespace Tests.Cast;

/// <summary>The instructors as the game gets them.</summary>
public sealed class CastTests
{
    static readonly Job[] Jobs = [.. CastRoom.Jobs().Where(job => job.Name.StartsWith("cast/"))];
    static readonly Lazy<IReadOnlyList<Product>> Made =
        new(() => new Workshop(Repository.Root, Repository.PathOf("build/cache")).Run(Jobs));

    public static TheoryData<string> Everyone => [.. Jobs.Select(job => job.Name)];

    static AssetPack PackOf(string man) => Made.Value.Single(p => p.Job.Name == man).Pack;

    static Mesh[] MeshesOf(string man) => [.. PackOf(man).Entries.Where(e => e.Type == AssetType.Mesh).Select(e => Load(man, e.Name))];

    static Mesh Load(string man, string name) => Mesh.Read(PackOf(man).TryGet(name, AssetType.Mesh, out var data) ? data : default);

    /// <summary>
    /// A mesh may use the bones of the common skeleton and those its own figure text adds in lines
    /// such as "bone name ...", where the second word is the name.
    /// </summary>
    static string[] BonesOf(string man)
    {
        PackOf(man).TryGet(man + "/figure", AssetType.Text, out var text);
        var own = System.Text.Encoding.UTF8.GetString(text.Span).Split('\n').Where(l => l.StartsWith("bone ")).Select(l => l.Split(' ')[1]);
        return [.. Skeleton.Bones.Select(b => b.Name), .. own];
    }

    [Theory, MemberData(nameof(Everyone))]
    public void Every_vertex_follows_bones_that_exist(string man)
    {
        string[] bones = BonesOf(man);
        foreach (var mesh in MeshesOf(man))
        {
            Assert.Empty(mesh.Bones.Except(bones));
            for (int i = 0; i < mesh.Positions.Length; i++)
            {
                var shares = mesh.BoneWeights[i];
                Assert.Equal(1, shares.X + shares.Y + shares.Z + shares.W, .0001);
                // Four bone indices are packed into one number, a byte each; k = 2 shifts by 16
                // bits. They point into the mesh's own bone list, not into the skeleton.
                for (int k = 0; k < 4; k++) Assert.InRange((int)(mesh.BoneIndices[i] >> 8 * k & 255), 0, mesh.Bones.Length - 1);
            }
        }
    }

    [Theory]
    [InlineData("M_Mth_B_Def", "a", .005f), InlineData("M_Mth_B_Def", "o", .005f), InlineData("M_Mth_B_Def", "closed", .0002f)]
    [InlineData("M_Eye_B_Def", "blink", .01f), InlineData("M_PupALL_L_A_Def", "blink", .01f), InlineData("M_PupALL_R_A_Def", "glad", .01f)]
    [InlineData("M_Brw_B_Def", "surprise", .005f)]
    public void Faces_move_when_they_are_told_to(string part, string shape, float metres)
    {
        foreach (string man in Jobs.Select(job => job.Name))
        {
            var face = Load(man, $"{man}/{part}").BlendShapes.Single(s => s.Name == shape);
            // The vertex that moves furthest decides, as most of a face may rest in a shape. The
            // limits are in metres: .005 is 5 mm.
            Assert.True(face.Offsets.Max(o => o.Length()) > metres, man);
        }
    }

    /// <summary>
    /// Looks at him from four sides: the nearest surface must always be seen from outside. Hair is drawn from both. Drawn coarsely he covers
    /// the same place.
    /// </summary>
    [Theory, MemberData(nameof(Everyone))]
    public void Nobody_can_look_into_an_instructor(string man)
    {
        var meshes = MeshesOf(man);
        // Each pair keeps the same handedness. Flipping just one of the two vectors would mirror
        // the picture, and front faces would count as insides.
        foreach (var (right, ahead) in ((Vector3, Vector3)[])
            [(Vector3.UnitX, Vector3.UnitZ), (-Vector3.UnitX, -Vector3.UnitZ), (-Vector3.UnitZ, Vector3.UnitX), (Vector3.UnitZ, -Vector3.UnitX)])
        {
            Silhouette fine = new(right, ahead), coarse = new(right, ahead);
            foreach (var mesh in meshes)
            {
                fine.Add(mesh, mesh.SubMeshes, mesh.Name == "Hair");
                coarse.Add(mesh, mesh.CoarseSubMeshes, mesh.Name == "Hair");
            }
            // A few stray points along edges are let through: with 20000 points seen, up to 8 may
            // show the inside.
            foreach (var view in (Silhouette[])[fine, coarse])
                Assert.True(view.Inside <= view.Seen * .0004f, $"{view.Inside} of {view.Seen} points seen along {ahead} show the inside.");
            Assert.Equal(1, (float)coarse.Seen / fine.Seen, .01f);
        }
    }

    /// <summary>It would come through the cloth when he raises his arms.</summary>
    [Fact]
    public void No_skin_is_left_inside_of_sleeves()
    {
        foreach (var man in CastRoom.Everyone().Where(man => man.Outfit.Top != TopCut.Tank))
        {
            float end = new TopShape(new(man.Build), man.Outfit).SleeveEnd;
            var body = Load($"cast/{man.Id}", $"cast/{man.Id}/{Figure.Body}");
            // Positions are in metres and the sleeve in centimetres, hence the factor 100. With a
            // sleeve ending at 25, no skin vertex may lie from 5 to 22 along the arm; the last 3
            // are left free, as skin may begin a little inside the opening.
            for (int i = 0; i < body.Positions.Length; i++)
                if (body.Uv1[i].X == (int)Paint.Skin) Assert.NotInRange(BodyShape.AlongArm(body.Positions[i] * 100), 5, end - 3);
        }
    }

    /// <summary>A figure that stands too high or too low shows nothing there, or its knees with air between them.</summary>
    [Theory, MemberData(nameof(Everyone))]
    public void Portraits_show_somebody_in_their_middle(string man)
    {
        var portraits = PackOf(man).Entries.Where(e => e.Name.Contains("/square1/") || e.Name.Contains("/full1/")).ToArray();
        Assert.NotEmpty(portraits);
        foreach (var (name, type) in portraits)
        {
            using var picture = SkiaSharp.SKBitmap.Decode(PackOf(man).TryGet(name, type, out var data) ? data.ToArray() : []);
            // Heights are shares counted from the top edge, taken in the middle column: a picture
            // 1000 high is probed at rows 350, 500 and 600. Each point must be fully opaque.
            foreach (float height in (float[])[.35f, .5f, .6f])
                Assert.Equal(255, picture.GetPixel(picture.Width / 2, (int)(picture.Height * height)).Alpha);
        }
    }

    [Fact]
    public void The_same_text_gives_the_same_bytes()
    {
        var fresh = new AssetPack();
        // Runs the job directly, past the workshop and its cache, so the comparison is with a
        // truly separate run.
        Jobs[0].Make(fresh);
        Assert.Equal(PackOf(Jobs[0].Name).ToBytes(), fresh.ToBytes());
    }

    /// <summary>A picture 4 mm fine of which side of the nearest surface is seen.</summary>
    sealed class Silhouette(Vector3 right, Vector3 ahead)
    {
        /// <summary>
        /// At 4 mm a point this covers 1.6 m by 1.84 m; whatever lies beyond is cut off and not
        /// counted.
        /// </summary>
        const int Width = 400, Height = 460;
        const float Step = .004f;
        readonly float[] depth = Enumerable.Repeat(float.MaxValue, Width * Height).ToArray();
        readonly bool[] inside = new bool[Width * Height];

        public int Seen => depth.Count(d => d < float.MaxValue);
        public int Inside => inside.Count(i => i);

        public void Add(Mesh mesh, SubMesh[] parts, bool hasTwoSides)
        {
            foreach (var part in parts)
                for (int i = part.Start; i < part.Start + part.Count; i += 3)
                    Add(Project(mesh.Positions[mesh.Indices[i]]), Project(mesh.Positions[mesh.Indices[i + 1]]),
                        Project(mesh.Positions[mesh.Indices[i + 2]]), hasTwoSides);
        }

        /// <summary>
        /// Gives x and y in points and z in metres along the view, smaller being nearer. The middle
        /// of the picture is x = 200, so 0.4 m to the right lands at 300; a height of 1.6 m lands
        /// at y = 400.
        /// </summary>
        Vector3 Project(Vector3 p) => new(Vector3.Dot(p, right) / Step + Width / 2, p.Y / Step, Vector3.Dot(p, ahead));

        void Add(Vector3 a, Vector3 b, Vector3 c, bool hasTwoSides)
        {
            // Twice the signed area, negative for clockwise corners: (0,0), (0,10), (10,0) give
            // -100, a front face. Triangles seen edge-on come close to 0 and are dropped, as the
            // area is a divisor below.
            float area = (b.X - a.X) * (c.Y - a.Y) - (b.Y - a.Y) * (c.X - a.X);
            if (MathF.Abs(area) < 1e-4f) return;
            for (int y = (int)MathF.Min(a.Y, MathF.Min(b.Y, c.Y)); y <= MathF.Max(a.Y, MathF.Max(b.Y, c.Y)); y++)
                for (int x = (int)MathF.Min(a.X, MathF.Min(b.X, c.X)); x <= MathF.Max(a.X, MathF.Max(b.X, c.X)); x++)
                {
                    if (x < 0 || y < 0 || x >= Width || y >= Height) continue;
                    float dx = x - a.X, dy = y - a.Y;
                    // Shares of b and c at this point, a having the rest. In the triangle above,
                    // point (2,3) gives v = -30 / -100 = .3 and w = -20 / -100 = .2, which is
                    // inside. A negative share or a sum above 1 lies outside. The sign of the area
                    // cancels out, so both windings work.
                    float v = (dx * (c.Y - a.Y) - dy * (c.X - a.X)) / area, w = (dy * (b.X - a.X) - dx * (b.Y - a.Y)) / area;
                    if (v < 0 || w < 0 || v + w > 1) continue;
                    float z = a.Z + (b.Z - a.Z) * v + (c.Z - a.Z) * w;
                    // Only a strictly nearer surface replaces the point, and it brings its own
                    // side along, so a front face drawn later clears an inside behind it.
                    if (z >= depth[y * Width + x]) continue;
                    // Front faces turn clockwise, to a viewer who looks along "ahead" with "right" on his right.
                    (depth[y * Width + x], inside[y * Width + x]) = (z, area > 0 && !hasTwoSides);
                }
        }
    }
}
