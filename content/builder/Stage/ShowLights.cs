using Engine;
using static Content.Stage.Measures;

namespace Content.Stage;

/// <summary>
/// Glow sticks and glares. A light's colour is a mixture: red is the share of the instructor's own colour, green that of the
/// show's, blue that of the glow behind him.
/// </summary>
static class ShowLights
{
    enum Shape { Glow, Stick }

    static readonly Color His = new(1, 0, 0), Shows = new(0, 1, 0), Aura = new(0, 0, 1);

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
        return mesh;

        void Add(Vector3 place, float width, float height, float lean, Shape shape, Color color, float strength) =>
            mesh.Special(place, Vector3.UnitZ, color, corner =>
                (new(corner is 0 or 3 ? -1 : 1, corner < 2 ? -1 : 1, width, height), new(lean, (int)shape, strength, 0)));
    }
}
