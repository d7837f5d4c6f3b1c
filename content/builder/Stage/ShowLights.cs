namespace Content.Stage;

/// <summary>Soft glows behind the instructor and round the floodlights.</summary>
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
}
