namespace Engine;

/// <summary>Shows a picture of a sheet in the world: upright, centred on its object, seen from both sides.</summary>
public sealed class SpriteRenderer : Renderer
{
    static readonly PropertyId MainTexture = "_MainTex", Tint = "_Color";
    readonly Mesh quad = new() { Name = "Sprite", Indices = [0, 1, 2, 0, 2, 3] };
    SpriteSheet? sheet;
    string part = "";
    float height = 1;
    Color color = Color.White;

    [Authored]
    public SpriteSheet? Sheet
    {
        get => sheet;
        set
        {
            sheet = value;
            Build();
        }
    }

    /// <summary>Its name on the sheet; nothing is shown when there is none.</summary>
    [Authored]
    public string Part
    {
        get => part;
        set
        {
            part = value;
            Build();
        }
    }

    /// <summary>In metres; the width follows from the picture.</summary>
    [Authored]
    public float Height
    {
        get => height;
        set
        {
            height = value;
            Build();
        }
    }

    [Authored]
    public Color Color
    {
        get => color;
        set
        {
            color = value;
            Values.Set(Tint, color);
        }
    }

    public override Bounds Bounds => Mesh == null ? new(Transform.Position, Transform.Position) : Mesh.Bounds.Transform(Transform.World);

    void Build()
    {
        if (sheet?.Find(part) is not { } shown)
        {
            Mesh = null;
            return;
        }
        if (Materials.Length == 0) Materials = [new(Shader.Find("Sprite"))];
        Values.Set(MainTexture, sheet.Texture);
        Mesh = quad;
        float y = height / 2, x = y * shown.Width / Math.Max(shown.Height, 1);
        var place = sheet.PlaceOf(part);
        quad.Positions = [new(-x, -y, 0), new(-x, y, 0), new(x, y, 0), new(x, -y, 0)];
        quad.Uv0 = [new(place.X, place.Y, 0, 0), new(place.X, place.Y + place.W, 0, 0), new(place.X + place.Z, place.Y + place.W, 0, 0),
            new(place.X + place.Z, place.Y, 0, 0)];
        quad.Changed();
    }
}
