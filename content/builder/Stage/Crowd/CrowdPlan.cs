using Engine;

namespace Content.Stage.Crowd;

/// <summary>Where people, glow sticks and dust are, as content/shows/crowd.xml tells it.</summary>
sealed class CrowdPlan
{
    public const string Text = "content/shows/crowd.xml";

    [Authored] public List<CrowdField> Fields = [];

    /// <exception cref="MarkupException">It speaks of something that isn't there; with file and line.</exception>
    public static IEnumerable<StageMesh> Meshes() =>
        Markup.Read<CrowdPlan>(File.ReadAllText(Repository.PathOf(Text)), Text).Fields.Select(static field => field.Make());
}

/// <summary>An area of the stage that is filled with many small things of a kind, all in one mesh.</summary>
abstract class CrowdField
{
    /// <summary>Its name below "Stage/".</summary>
    [Authored] public string Mesh = "";
    /// <summary>Another one spreads them otherwise.</summary>
    [Authored] public int Seed;

    public abstract StageMesh Make();
}

/// <summary>Hides that nobody on the grass has legs.</summary>
sealed class CrowdWall : CrowdField
{
    [Authored] public float MinX, MaxX, MinZ, MaxZ, Height;

    public override StageMesh Make()
    {
        var wall = new StageMesh(Mesh);
        foreach (int side in (int[])[-1, 1])
        {
            Vector3 corner = new(side * MinX, 0, MaxZ), far = new(side * MinX, 0, MinZ), aside = new(side * MaxX, 0, MaxZ), up = new(0, Height, 0);
            var paint = Color.Parse("2A3358").WithAlpha(0);
            wall.Quad(corner, aside, aside + up, corner + up, paint).Quad(far, corner, corner + up, far + up, paint);
        }
        return wall;
    }
}

/// <summary>Dust in the beam of a lamp that stands on the ground.</summary>
sealed class LiveBillboardParticleField : CrowdField
{
    [Authored] public int Count;
    /// <summary>Two corners of the box that it fills, seen from the lamp.</summary>
    [Authored] public Vector3 From, To;

    /// <summary>Uv0: corner. Uv1: three numbers of its own.</summary>
    public override StageMesh Make()
    {
        var mesh = new StageMesh(Mesh);
        var random = new Random(Seed);
        for (int i = 0; i < Count; i++)
        {
            var place = From + (To - From) * Next();
            var own = new Vector4(Next(), 0);
            mesh.Special(place, Vector3.UnitZ, Color.White, corner => (new(corner is 0 or 3 ? -1 : 1, corner < 2 ? -1 : 1, 0, 0), own));
        }
        return mesh;

        Vector3 Next() => new(random.NextSingle(), random.NextSingle(), random.NextSingle());
    }
}
