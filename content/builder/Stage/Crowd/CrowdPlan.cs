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

/// <summary>Hides that spectators on the grass have no legs.</summary>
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

/// <summary>Small lights in a box, such as dust in the beam of a lamp.</summary>
sealed class LiveBillboardParticleField : CrowdField
{
    const int Colors = 3;

    [Authored] public int Count;
    /// <summary>Two corners of the box. It may stand on both sides of the stage.</summary>
    [Authored] public Vector3 From, To;
    [Authored] public bool IsMirrored;
    /// <summary>Of so many places for each light the one is taken that is farthest from all others; a single one is left to chance.</summary>
    [Authored] public int RandomTrialCount = 1;

    /// <summary>Uv0: corner, colour, own number. Uv1: three more.</summary>
    public override StageMesh Make()
    {
        var mesh = new StageMesh(Mesh);
        var random = new Random(Seed);
        var places = new List<Vector3>();
        for (int i = 0; i < Count; i++)
        {
            var place = Enumerable.Range(0, RandomTrialCount).Select(_ => From + (To - From) * Next())
                .MaxBy(place => places.Min(other => (float?)Vector3.DistanceSquared(place, other)));
            places.Add(place);
            var own = new Vector4(Next(), 0);
            if (IsMirrored && i % 2 == 1) place.X = -place.X;
            mesh.Special(place, Vector3.UnitZ, Color.White, corner => (new(corner is 0 or 3 ? -1 : 1, corner < 2 ? -1 : 1, i % Colors, own.X), own));
        }
        return mesh;

        Vector3 Next() => new(random.NextSingle(), random.NextSingle(), random.NextSingle());
    }
}
