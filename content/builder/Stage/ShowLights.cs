using Engine;
using static Content.Stage.Measures;

namespace Content.Stage;

/// <summary>
/// Beams, glow sticks and glares. A light's colour is a mixture: red is the share of the instructor's own colour, green that of the
/// show's, blue that of the glow behind him.
/// </summary>
static class ShowLights
{
    enum Shape { Glow, Stick, Flare }

    static readonly Color His = new(1, 0, 0), Shows = new(0, 1, 0), Aura = new(0, 0, 1);

    /// <summary>Lamps on the arch and the direction in which each one shines.</summary>
    static readonly (float Place, Vector3 Direction)[] ArchLamps =
    [
        (.10f, new(-.55f, 1, .15f)), (.24f, new(-.30f, 1, .05f)), (.39f, new(-.10f, 1, 0)),
        (.61f, new(.10f, 1, 0)), (.76f, new(.30f, 1, .05f)), (.90f, new(.55f, 1, .15f)),
    ];

    static Color OfPair(int lamp) => Math.Min(lamp, 5 - lamp) % 2 == 0 ? Shows : His;

    /// <summary>
    /// Uv0: side -1 or 1, 0 at the lamp to 1 at the end, radius at both. Uv1: when it swings, its strength, its length.
    /// </summary>
    public static StageMesh Beams()
    {
        var mesh = new StageMesh("Beams");
        for (int i = 0; i < ArchLamps.Length; i++) Add(LightArch.LampPlace(ArchLamps[i].Place), ArchLamps[i].Direction, 13, .07f, .75f, i, 1);
        // From the upper edge of the stands across the sky; the outer ones fill a wide picture.
        for (int i = 0; i < 10; i++)
        {
            int side = i % 2 * 2 - 1, place = i / 2;
            Add(Grandstand.Seat(side * (.07f + .11f * place), StandRows, .6f), new(-side * (.30f + .12f * place), 1, .1f), 22, .12f, 1.5f, place, .7f);
        }
        return mesh;

        void Add(Vector3 lamp, Vector3 direction, float length, float start, float end, int number, float strength) =>
            mesh.Special(lamp, direction, OfPair(number), corner =>
                (new(corner is 0 or 3 ? -1 : 1, corner < 2 ? 0 : 1, start, end), new(number / 6f, strength, length, 0)));
    }

    /// <summary>Uv0: corner, half width and height. Uv1: lean in radians, shape, strength.</summary>
    public static StageMesh Sparks()
    {
        var mesh = new StageMesh("Sparks");
        var random = new Random(3);
        float Next() => (float)random.NextDouble();
        Add(new(0, 1.05f, -1.6f), 1.9f, 2.1f, 0, Shape.Glow, Aura, 1);
        for (int i = 0; i < 420; i++)
        {
            // The middle stays dark: the instructor's head is there. Fewer and weaker ones lie where the interface has its columns.
            float angle = StandHalfAngle * (2 * Next() - 1);
            bool isAside = MathF.Abs(angle) > .43f;
            if (MathF.Abs(angle) < .05f || isAside && i % 2 == 0) continue;
            Add(Grandstand.Seat(angle, random.Next(StandRows), .95f + .2f * Next()), .13f, .30f, .5f * (Next() - .5f), Shape.Stick,
                random.Next(3) < 2 ? His : Shows, isAside ? .4f : .8f);
        }
        foreach (float mast in Grandstand.Masts) Add(Grandstand.MastLamp(mast) + new Vector3(0, .1f, .6f), 5, 3.4f, 0, Shape.Glow, Aura, .4f);
        for (int i = 0; i < ArchLamps.Length; i++) Add(LightArch.LampPlace(ArchLamps[i].Place) + new Vector3(0, 0, .2f), 1, 1, 0, Shape.Flare, OfPair(i), 1);
        return mesh;

        void Add(Vector3 place, float width, float height, float lean, Shape shape, Color color, float strength) =>
            mesh.Special(place, Vector3.UnitZ, color, corner =>
                (new(corner is 0 or 3 ? -1 : 1, corner < 2 ? -1 : 1, width, height), new(lean, (int)shape, strength, 0)));
    }
}
