using Engine;

namespace Content.Stage;

/// <summary>Soft glows behind the instructor and round the floodlights, and the dust in the beams of lamps.</summary>
static class ShowLights
{
    /// <summary>Uv0: corner, half width and height. Uv1: strength.</summary>
    public static StageMesh Sparks()
    {
        var mesh = new StageMesh("Sparks");
        Add(new(0, 1.05f, -1.6f), 1.9f, 2.1f, 1);
        foreach (float mast in Grandstand.Masts) Add(Grandstand.MastLamp(mast) + new Vector3(0, .1f, .6f), 5, 3.4f, .4f);
        return mesh;

        void Add(Vector3 place, float width, float height, float strength) => mesh.Special(place, Vector3.UnitZ, Color.White, corner =>
            (new(corner is 0 or 3 ? -1 : 1, corner < 2 ? -1 : 1, width, height), new(strength, 0, 0, 0)));
    }

    /// <summary>Round a lamp that stands on the ground. Uv0: corner. Uv1: three numbers of its own.</summary>
    public static StageMesh Dust()
    {
        var mesh = new StageMesh("Dust");
        var random = new Random(8);
        for (int i = 0; i < 900; i++)
        {
            Vector3 place = new(Between(-2.2f, 2.2f), Between(.2f, 6), Between(-1, 1.6f));
            Vector4 own = new(Between(0, 1), Between(0, 1), Between(0, 1), 0);
            mesh.Special(place, Vector3.UnitZ, Color.White, corner => (new(corner is 0 or 3 ? -1 : 1, corner < 2 ? -1 : 1, 0, 0), own));
        }
        return mesh;

        float Between(float from, float to) => from + (to - from) * random.NextSingle();
    }
}
