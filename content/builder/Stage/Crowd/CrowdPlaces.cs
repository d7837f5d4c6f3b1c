using Engine;
using static Content.Stage.Measures;

namespace Content.Stage.Crowd;

/// <summary>Who stands where: on the stands, and on the grass behind a low wall.</summary>
static class CrowdPlaces
{
    /// <summary>On the highest rows people are too far away: there are only sticks.</summary>
    const int RowsWithPeople = 4;

    /// <summary>The wall hides that nobody has legs.</summary>
    const float WallSide = 5.55f, WallFront = -7.1f, WallHeight = .92f;

    /// <param name="Own">A number from 0 to 1 that is his alone.</param>
    /// <param name="Row">Of the crowd's waves, in metres from the first on the grass.</param>
    /// <param name="Light">His share of the stage's.</param>
    sealed record Place(Vector3 Foot, int Drawing, bool IsMirrored, float Own, float Row, float Size, float Light, Color Tones);

    sealed class Arrivals(int seed)
    {
        readonly Random random = new(seed);
        int drawing;

        public List<Place> All { get; } = [];

        public float Next() => (float)random.NextDouble();

        public void Add(Vector3 foot, float row, float size, float light)
        {
            // Neighbours never look alike.
            drawing = (drawing + random.Next(1, Spectator.All.Length - 1)) % Spectator.All.Length;
            All.Add(new(foot, drawing, random.Next(2) == 0, Next(), row, size * (.94f + .12f * Next()), light, new(Next(), Next(), Next() * Next())));
        }
    }

    /// <param name="gap">Against shoulder to shoulder.</param>
    static List<Place> OnStands(IEnumerable<int> rows, int seed, float gap = 1)
    {
        var people = new Arrivals(seed);
        foreach (int row in rows)
            for (float angle = -.66f + .01f * people.Next(); angle < .66f; angle += gap * (.56f + .16f * people.Next()) / StandRadius)
            {
                // Who stands right behind the instructor is hardly lit.
                float light = .22f + .33f * Math.Clamp((MathF.Abs(angle) - .06f) / .12f, 0, 1);
                people.Add(Grandstand.Seat(angle, row, -.35f), 8 + row, .92f, light);
            }
        return people.All;
    }

    /// <summary>From the last row to the first, as far aside as any picture reaches.</summary>
    static List<Place> OnGrass(int rows, float gap)
    {
        var people = new Arrivals(29);
        for (int row = rows - 1; row >= 0; row--)
            foreach (int side in (int[])[-1, 1])
                for (float z = -7.5f - gap * row, x = 6.02f + .3f * (row % 2) + .1f * people.Next(); x < .72f * (3 - z); x += .50f + .16f * people.Next())
                    people.Add(new(side * x, .40f, z - .35f * people.Next()), row * gap, 1.1f, 1);
        return people.All;
    }

    public static IEnumerable<StageMesh> Meshes()
    {
        yield return People("CrowdStands", OnStands(Enumerable.Range(0, RowsWithPeople).Reverse(), 7));
        yield return People("CrowdStandsSmall", OnStands(Enumerable.Range(0, RowsWithPeople).Reverse(), 7, 1.5f));
        yield return People("CrowdGrass", OnGrass(8, 1));
        yield return People("CrowdGrassSmall", OnGrass(5, 1.6f));
        yield return Sticks(OnStands(Enumerable.Range(RowsWithPeople, StandRows - RowsWithPeople), 11));
        var wall = new StageMesh("CrowdWall");
        foreach (int side in (int[])[-1, 1])
        {
            Vector3 corner = new(side * WallSide, 0, WallFront), far = new(side * WallSide, 0, -15.3f), aside = new(side * 15, 0, WallFront), up = new(0, WallHeight, 0);
            var paint = Color.Parse("2A3358").WithAlpha(0);
            wall.Quad(corner, aside, aside + up, corner + up, paint).Quad(far, corner, corner + up, far + up, paint);
        }
        yield return wall;
    }

    /// <summary>Uv0: corner from the foot, drawing, 1 and the number of his glow stick, below 0 when he is mirrored. Uv1: own number, row, size, light.</summary>
    static StageMesh People(string name, List<Place> places)
    {
        var mesh = new StageMesh(name);
        foreach (var who in places)
        {
            bool holds = who.Own * 17.7f % 1 < (who.Row >= 8 ? .42f : .66f) && (who.Row < 8 || MathF.Abs(who.Foot.X) > 1.9f);
            float hand = 1 + (holds ? 1 + (int)(who.Own * 533) % 7 : 0);
            mesh.Special(who.Foot, Vector3.UnitZ, who.Tones, corner =>
                (new(corner is 0 or 3 ? -1 : 1, corner < 2 ? 0 : 1, who.Drawing, who.IsMirrored ? -hand : hand), new(who.Own, who.Row, who.Size, who.Light)));
        }
        return mesh;
    }

    /// <summary>Uv0: corner, colour, own number. Uv1: size, light.</summary>
    static StageMesh Sticks(List<Place> places)
    {
        var mesh = new StageMesh("CrowdSticks");
        foreach (var who in places.Where(who => who.Own > .4f && MathF.Abs(who.Foot.X) > 1.9f))
            mesh.Special(who.Foot + new Vector3(0, 1.1f, 0), Vector3.UnitZ, Color.White, corner =>
                (new(corner is 0 or 3 ? -1 : 1, corner < 2 ? -1 : 1, (int)(who.Own * 533) % 5, who.Own), new(who.Size, who.Light * 3, 0, 0)));
        return mesh;
    }
}
