using static Content.Stage.Measures;

namespace Content.Stage.Crowd;

/// <summary>What a spectator lets shine.</summary>
enum StickType { Stick, Ring, Heart }

sealed record LiveGlowStick(StickType Type, int ColorId);

/// <param name="RandomTiming">A number from 0 to 1 that is his alone.</param>
/// <param name="Row">Of the crowd's waves, in metres from the first on the grass.</param>
/// <param name="Light">His share of the stage's.</param>
sealed record LiveAudienceCrowd(Vector3 Position, int Drawing, bool Reverse, float RandomTiming, float Row, float Scale, float Light, Color Tones);

/// <summary>A spectator with a place of his own.</summary>
sealed class Guest
{
    [Authored] public Vector3 Position;
    /// <summary>The spectator's number in <see cref="Spectator.All"/>.</summary>
    [Authored] public int Drawing
    {
        get;
        set => field = value >= 0 && value < Spectator.All.Length
            ? value
            : throw new ArgumentException($"There are the spectators 0 to {Spectator.All.Length - 1}.");
    }
}

/// <summary>People come one after the other, each of them a little different.</summary>
sealed class Arrivals(int seed, float scale)
{
    const float NearestToGuest = .45f;

    readonly Random random = new(seed);
    int drawing;

    public List<LiveAudienceCrowd> All { get; } = [];

    public List<Guest> Guests { get; init; } = [];

    public float Next() => (float)random.NextDouble();

    public void Welcome(Guest guest) =>
        All.Add(new(guest.Position, guest.Drawing, guest.Position.X < 0, Next(), 0, scale, 1, new(Next(), Next(), Next() * Next())));

    public void Add(Vector3 position, float row, float light)
    {
        if (Guests.Exists(guest => Vector3.Distance(guest.Position, position) < NearestToGuest)) return;
        // Neighbours never look alike.
        drawing = (drawing + random.Next(1, Spectator.All.Length - 1)) % Spectator.All.Length;
        All.Add(new(position, drawing, random.Next(2) == 0, Next(), row, scale * (.94f + .12f * Next()), light, new(Next(), Next(), Next() * Next())));
    }
}

/// <summary>An area full of people.</summary>
abstract class LiveAudienceCrowdField : CrowdField
{
    [Authored] public float Scale = 1;
    /// <summary>How many of them hold a light, from 0 to 1, and which ones: they take turns.</summary>
    [Authored] public float StickRate;
    [Authored] public StickType[] Sticks = [StickType.Stick];
    /// <summary>Those whose places were chosen by hand. No other spectator comes too near.</summary>
    [Authored] public List<Guest> Guests = [];

    /// <summary>Those in the last row come first.</summary>
    protected abstract void Fill(Arrivals people);

    protected List<LiveAudienceCrowd> Gather()
    {
        var people = new Arrivals(Seed, Scale) { Guests = Guests };
        Fill(people);
        foreach (var guest in Guests) people.Welcome(guest);
        return people.All;
    }

    /// <summary>None for empty hands.</summary>
    LiveGlowStick? StickOf(LiveAudienceCrowd who) => who.RandomTiming * 17.7f % 1 < StickRate && MayShine(who)
        ? new(Sticks[(int)(who.RandomTiming * 271) % Sticks.Length], (int)(who.RandomTiming * 533) % 7) : null;

    /// <summary>Nothing shines right behind the instructor.</summary>
    protected static bool MayShine(LiveAudienceCrowd who) => MathF.Abs(who.Position.X) > 1.9f;

    /// <summary>
    /// Uv0: corner from the foot, drawing, 1 and the number of his light, below 0 when he is mirrored. Uv1: own number, row, size, light. Of the
    /// number of a light, eights are its kind and the rest its colour; 0 is none.
    /// </summary>
    public override StageMesh Make()
    {
        var mesh = new StageMesh(Mesh);
        foreach (var who in Gather())
        {
            float hand = 1 + (StickOf(who) is { } stick ? 1 + stick.ColorId + 8 * (int)stick.Type : 0);
            mesh.Special(who.Position, Vector3.UnitZ, who.Tones, corner =>
                (new(corner is 0 or 3 ? -1 : 1, corner < 2 ? 0 : 1, who.Drawing, who.Reverse ? -hand : hand),
                    new(who.RandomTiming, who.Row, who.Scale, who.Light)));
        }
        return mesh;
    }
}

/// <summary>On both sides of the stage, as far aside as any picture reaches.</summary>
sealed class LiveAudienceCrowdFanShapeField : LiveAudienceCrowdField
{
    const float Viewer = 3;

    [Authored] public int Rows;
    /// <summary>Where the first row begins, and how far the next one is behind it.</summary>
    [Authored] public float MinX, MaxZ, DiffZ = 1;

    /// <summary>How wide the viewer sees, in degrees.</summary>
    [Authored] public float Angle { get; set => field = value < 170 ? value : throw new ArgumentException("Nobody sees as wide as 170 degrees."); } = 120;

    protected override void Fill(Arrivals people)
    {
        float widening = MathF.Tan(Angle / 2 * MathF.PI / 180);
        for (int row = Rows - 1; row >= 0; row--)
        {
            float z = MaxZ - DiffZ * row, edge = widening * (Viewer - z);
            foreach (int side in (int[])[-1, 1])
                for (float x = MinX + .3f * (row % 2) + .1f * people.Next(); x < edge; x += .50f + .16f * people.Next())
                    people.Add(new(side * x, .40f, z - .35f * people.Next()), row * DiffZ, 1);
        }
    }
}

/// <summary>On the stands.</summary>
class LiveAudienceCrowdSeatsField : LiveAudienceCrowdField
{
    /// <summary>Their numbers, 0 for the lowest. Spectators in front come after those behind them.</summary>
    [Authored] public int[] Rows
    {
        get;
        set => field = value.All(row => row is >= 0 and < StandRows) ? value : throw new ArgumentException($"The stands have the rows 0 to {StandRows - 1}.");
    } = [];

    /// <summary>Which part of the bend is taken, in degrees.</summary>
    [Authored] public float Angle;

    /// <summary>Against shoulder to shoulder.</summary>
    [Authored] public float Gap { get; set => field = value >= .1f ? value : throw new ArgumentException("People need a place: at least 0.1."); } = 1;

    protected override void Fill(Arrivals people)
    {
        float end = Angle / 2 * MathF.PI / 180;
        foreach (int row in Rows)
            for (float angle = -end + .01f * people.Next(); angle < end; angle += Gap * (.56f + .16f * people.Next()) / StandRadius)
            {
                // Spectators right behind the instructor are hardly lit.
                float light = .22f + .33f * Math.Clamp((MathF.Abs(angle) - .06f) / .12f, 0, 1);
                people.Add(Grandstand.Seat(angle, row, -.35f), 8 + row, light);
            }
    }
}

/// <summary>On rows so far away that only the sticks of their people are seen.</summary>
sealed class LiveGlowStickField : LiveAudienceCrowdSeatsField
{
    public override StageMesh Make()
    {
        var mesh = new StageMesh(Mesh);
        foreach (var who in Gather().Where(who => who.RandomTiming > 1 - StickRate && MayShine(who)))
            Add(mesh, who.Position + new Vector3(0, 1.1f, 0), (int)(who.RandomTiming * 533) % 5, who.RandomTiming, who.Scale, who.Light * 3);
        return mesh;
    }

    /// <summary>Uv0: corner, colour, own number. Uv1: size, light.</summary>
    public static void Add(StageMesh mesh, Vector3 place, int color, float own, float size, float light) =>
        mesh.Special(place, Vector3.UnitZ, Color.White, corner =>
        (new(corner is 0 or 3 ? -1 : 1, corner < 2 ? -1 : 1, color, own), new(size, light, 0, 0)));
}

/// <summary>Sticks in rows that draw a picture together.</summary>
sealed class LiveGlowStickRectField : CrowdField
{
    /// <summary>Row by row from above: the number of a stick's colour, or a point for none.</summary>
    [Authored] public string[] StickData = [];
    /// <summary>The middle of the lowest row, and how far sticks are from each other.</summary>
    [Authored] public Vector3 Position;
    [Authored] public Vector2 Distance = Vector2.One;
    [Authored] public float Scale = 1;

    public override StageMesh Make()
    {
        var mesh = new StageMesh(Mesh);
        var random = new Random(Seed);
        foreach (var (row, sticks) in StickData.Reverse().Index())
            foreach (var (i, color) in sticks.Index().Where(stick => char.IsDigit(stick.Item)))
                LiveGlowStickField.Add(
                    mesh, Position + new Vector3((i - (sticks.Length - 1) / 2f) * Distance.X, row * Distance.Y, 0),
                    color - '0', (float)random.NextDouble(), Scale, 1);
        return mesh;
    }
}
