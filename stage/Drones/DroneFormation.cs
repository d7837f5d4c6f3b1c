/*
 * Turns the description of a shape into an ordered list of places for a swarm, and blends one
 * shape into another. Evaluate starts a Swarm at index 0 and hands it to the method for its Type;
 * each place goes through UpdateDrone, which appends a drone or mixes it with the one at that
 * index. A blend is two calls on one list that was cleared before: weight 1 - t for the old shape,
 * then t for the new. Drones are paired by index alone, so reordering a loop here changes the
 * flights between shapes.
 */
namespace DALU2.Live.Drone;

public enum DroneFormationType { Baked = 0, Grid = 1, IcoSphereFrame = 2, Random = 3, Disk = 4 }

/// <param name="Data">What the shape says about this place, and in W how much the drone is there.</param>
public record struct DroneFormationMember(Vector3 Position, Vector4 Data);

/// <summary>A shape that was drawn beforehand.</summary>
public sealed class DroneFormationAsset : DataAsset
{
    [Authored] Vector3[] _positions = [], _data = [];
    DroneFormationMember[]? members;

    public DroneFormationAsset() { }

    public DroneFormationAsset(Vector3[] positions, Vector3[] data) => (_positions, _data) = (positions, data);

    /// <summary>
    /// Built on first use and then kept, so later changes to the arrays don't show. Zip stops at
    /// the shorter array: 5 positions and 4 data give 4 members.
    /// </summary>
    public IReadOnlyList<DroneFormationMember> Members =>
        members ??= [.. _positions.Zip(_data, static (place, data) => new DroneFormationMember(place, new(data, 1)))];
}

/// <summary>A shape for a swarm. Its places always come in the same order: that decides which drone flies where in the next one.</summary>
public sealed class DroneFormation
{
    const float Golden = 1.618034f;

    [Authored] public DroneFormationType Type;
    [Authored] public DroneFormationAsset? Asset;
    [Authored] public int RandomSeed;
    /// <summary>How many there are in each direction; for rings: on a ring, rings, and rings above each other.</summary>
    [Authored] public Vector3 Count = new(2);
    /// <summary>Metres between them; for rings: the inner radius, from ring to ring, and upwards.</summary>
    [Authored] public Vector3 Interval = Vector3.One;

    /// <summary>
    /// The cast cuts off fractions: 2.9 counts as 2.
    /// </summary>
    int CountX => (int)Count.X;
    int CountY => (int)Count.Y;
    int CountZ => (int)Count.Z;

    /// <summary>Draws the swarm into this shape, as far as the weight says.</summary>
    public void Evaluate(List<DroneFormationMember> members, float weight)
    {
        var swarm = new Swarm(members, weight);
        switch (Type)
        {
            case DroneFormationType.Baked: EvaluateBaked(ref swarm); break;
            case DroneFormationType.Grid: EvaluateGrid(ref swarm); break;
            case DroneFormationType.IcoSphereFrame: EvaluateIcoSphereFrame(ref swarm); break;
            case DroneFormationType.Random: EvaluateRandom(ref swarm); break;
            case DroneFormationType.Disk: EvaluateDisk(ref swarm); break;
        }
    }

    /// <summary>One place after the other.</summary>
    ref struct Swarm(List<DroneFormationMember> members, float weight)
    {
        /// <summary>
        /// The index lives in the struct, which is why the methods take it by ref: a copy would
        /// count on by itself, and later places would land on the wrong drones.
        /// </summary>
        int next;

        public void Add(Vector3 position, Vector3 data) => UpdateDrone(members, next++, weight, position, data);
    }

    /// <summary>Drones that are there fly towards the new place; others appear at theirs.</summary>
    public static void UpdateDrone(List<DroneFormationMember> members, int index, float weight, Vector3 position, Vector3 data)
    {
        if (index >= members.Count)
        {
            // Place and data go in whole, and only W holds the weight. At weight .25 the drone
            // already stands at its new place but is there by a quarter.
            members.Add(new(position, new(data, weight)));
            return;
        }
        var (place, old) = members[index];
        // Old data counts by its W, new data by the weight. With .75 for the old shape and .25 for
        // the new, data 0 and 1 mix to .25, and W becomes 1. A drone that the second shape doesn't
        // reach keeps its W of .75.
        var mixed = data * weight + new Vector3(old.X, old.Y, old.Z) * old.W;
        members[index] = new(position * weight + place * (1 - weight), new(mixed, old.W + weight));
    }

    void EvaluateBaked(ref Swarm swarm)
    {
        if (Asset == null) return;
        for (int i = 0; i < Asset.Members.Count; i++)
        {
            var (position, data) = Asset.Members[i];
            swarm.Add(position, new(data.X, data.Y, data.Z));
        }
    }

    /// <summary>
    /// A single drone gets the middle, which also avoids 0 / 0. Three get 0, .5 and 1.
    /// </summary>
    static float Share(int index, int count) => count < 2 ? .5f : index / (count - 1f);

    void EvaluateGrid(ref Swarm swarm)
    {
        // X runs fastest, then Y, then Z. Each direction is centred on 0: 3 drones 2 metres apart
        // stand at -2, 0 and 2.
        for (int z = 0; z < CountZ; z++)
            for (int y = 0; y < CountY; y++)
                for (int x = 0; x < CountX; x++)
                    swarm.Add(new Vector3(x - (CountX - 1) / 2f, y - (CountY - 1) / 2f, z - (CountZ - 1) / 2f) * Interval,
                        new(Share(x, CountX), Share(y, CountY), Share(z, CountZ)));
    }

    void EvaluateDisk(ref Swarm swarm)
    {
        // The radius of the outermost ring, by which the data is scaled. An inner radius of 1 and
        // a step of .5 give 3 rings the radii 1, 1.5 and 2, and data of length .5, .75 and 1.
        float widest = Interval.Y * (CountY - 1) + Interval.X;
        for (int z = 0; z < CountZ; z++)
            for (int ring = 0; ring < CountY; ring++)
                for (int i = 0; i < CountX; i++)
                {
                    float radius = Interval.Y * ring + Interval.X;
                    var (sin, cos) = MathF.SinCos(i * MathF.Tau / CountX);
                    swarm.Add(new(radius * cos, radius * sin, (z - (CountZ - 1) / 2f) * Interval.Z),
                        new(radius / widest * cos, radius / widest * sin, Share(z, CountZ)));
                }
    }

    /// <summary>The same places in every frame.</summary>
    void EvaluateRandom(ref Swarm swarm)
    {
        uint state = (uint)RandomSeed * 747796405u + 2891336453u;
        for (int i = CountX * CountY * CountZ; i > 0; i--)
        {
            var place = new Vector3(Next(), Next(), Next());
            swarm.Add(place * Interval, place);
        }

        float Next()
        {
            state = unchecked(state * 1664525u + 1013904223u);
            // The shift leaves 24 bits, so the quotient runs from 0 to just below 1 and Asin gets
            // nothing outside -1 to 1. Results lie between about -1.57 and 1.57, denser around 0.
            return MathF.Asin(2 * ((state >> 8) / 16777216f) - 1);
        }
    }

    /// <summary>The edges of a ball of triangles: its corners, then what lies on each edge.</summary>
    void EvaluateIcoSphereFrame(ref Swarm swarm)
    {
        // Of Interval and Count only X matters here. With n parts there are 42 + 120 * (n - 1)
        // places: 42 for one part, 162 for two.
        float radius = Interval.X;
        int parts = CountX;
        for (int a = -1; a <= 1; a += 2)
            for (int b = -1; b <= 1; b += 2)
                for (int turn = 0; turn < 3; turn++) Add(ref swarm, Turned(Unit(0, a, b * Golden), turn));
        // Between corners of two families, halved in the middle.
        for (int a = -1; a <= 1; a += 2)
            for (int b = -1; b <= 1; b += 2)
                for (int c = -1; c <= 1; c += 2)
                {
                    Vector3 one = Unit(a, b * Golden, 0), other = Unit(0, b, c * Golden);
                    AddHalves(ref swarm, one, other, Vector3.Normalize(one + other), otherFirst: true);
                }
        for (int b = -1; b <= 1; b += 2) AddHalves(ref swarm, Unit(0, 1, b * Golden), Unit(0, -1, b * Golden), new(0, 0, b), otherFirst: false);
        // Inside the faces.
        for (int a = -1; a <= 1; a += 2)
            for (int b = -1; b <= 1; b += 2)
            {
                var (m23, m13, m12) = Middles(Unit(0, b, a * b * Golden), Unit(a * Golden, 0, a * b), Unit(a, b * Golden, 0));
                // The ends are left out because they are middles of edges, which are placed
                // already. The negative sign gives the opposite face, so the four rounds cover 8
                // of the 20 faces.
                for (int s = 1; s < parts; s++)
                    for (int sign = 1; sign >= -1; sign -= 2)
                    {
                        float t = (float)s / parts;
                        Add(ref swarm, sign * Vector3.Lerp(m23, m13, t));
                        Add(ref swarm, sign * Vector3.Lerp(m13, m12, t));
                        Add(ref swarm, sign * Vector3.Lerp(m12, m23, t));
                    }
                var (n23, n13, n12) = Middles(Unit(0, a, b * Golden), Unit(0, -a, b * Golden), Unit(a * b * Golden, 0, b));
                // Turning each of the four faces through the axes gives the other 12.
                for (int turn = 0; turn < 3; turn++)
                    for (int s = 1; s < parts; s++)
                    {
                        float t = (float)s / parts;
                        Add(ref swarm, Turned(Vector3.Lerp(n23, n13, t), turn));
                        Add(ref swarm, Turned(Vector3.Lerp(n13, n12, t), turn));
                        Add(ref swarm, Turned(Vector3.Lerp(n12, n23, t), turn));
                    }
            }

        void Add(ref Swarm swarm, Vector3 point) => swarm.Add(point * radius, point);

        void AddHalves(ref Swarm swarm, Vector3 one, Vector3 other, Vector3 middle, bool otherFirst)
        {
            // This changes only which half of the edge is added first, and so the numbers of its
            // drones, not their places.
            var (first, second) = otherFirst ? (other, one) : (one, other);
            for (int turn = 0; turn < 3; turn++)
            {
                Add(ref swarm, Turned(middle, turn));
                for (int s = 1; s < parts; s++)
                {
                    Add(ref swarm, Turned(Vector3.Lerp(first, middle, (float)s / parts), turn));
                    Add(ref swarm, Turned(Vector3.Lerp(second, middle, (float)s / parts), turn));
                }
            }
        }
    }

    static Vector3 Unit(float x, float y, float z) => Vector3.Normalize(new(x, y, z));

    static Vector3 Turned(Vector3 v, int turn) => turn switch { 1 => new(v.Y, v.Z, v.X), 2 => new(v.Z, v.X, v.Y), _ => v };

    /// <summary>Of the edges opposite to each corner.</summary>
    static (Vector3, Vector3, Vector3) Middles(Vector3 a, Vector3 b, Vector3 c) =>
        (Vector3.Normalize(b + c), Vector3.Normalize(a + c), Vector3.Normalize(a + b));
}
