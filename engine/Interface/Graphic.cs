namespace Engine;

/// <summary>
/// Something that can be seen in the interface, on an object with a <see cref="RectTransform"/>. It draws itself once; the drawing is kept
/// until <see cref="Redraw"/> is called or the rectangle's size changes. Moving, fading and colouring parents cost no drawing.
/// </summary>
public abstract class Graphic : Component
{
    [Authored] Color color = Color.White;
    [Authored] string? paint;

    Quad[] quads = [];
    Vector2 drawnSize;
    float drawnScale;
    int count, drawnAtlas = -1;
    bool isStale = true;

    /// <summary>The colour, or the tint of pictures. Setting it ends the effect of <see cref="Paint"/>, but for the alpha alone.</summary>
    public Color Color
    {
        get
        {
            if (paint == null) return color;
            var named = Named;
            return named.WithAlpha(named.A * color.A);
        }
        set
        {
            if (value == Color) return;
            if (paint != null && Named.WithAlpha(0) == value.WithAlpha(0)) color = Color.White.WithAlpha(value.A / Named.A);
            else (color, paint) = (value, null);
            Redraw();
        }
    }

    /// <summary>The name of a colour in the style sheet. Names that a <see cref="Palette"/> above gives a meaning follow it.</summary>
    public string? Paint
    {
        get => paint;
        set
        {
            if (value == paint) return;
            (paint, color) = (value, Color.White);
            Redraw();
        }
    }

    Color Named => StyleSheet.Current.ColorOf(paint!, Object);

    /// <summary>The pointer meets this and nothing behind it.</summary>
    [Authored] public bool TakesPointer { get; set; } = true;

    public RectTransform Rectangle => (RectTransform)Transform;

    internal ReadOnlySpan<Quad> Quads => quads.AsSpan(0, count);

    /// <summary>Shown instead of parts of the atlas.</summary>
    internal OwnTexture? OwnTexture { get; private set; }

    /// <summary>Left for the canvas, which puts the picture together: how much all of it fades, as one.</summary>
    internal virtual float Fading => 1;

    /// <summary>Called when the drawing is needed and the last one no longer fits.</summary>
    protected abstract void Draw(Brush brush);

    /// <summary>Makes the next frame draw this anew.</summary>
    public void Redraw()
    {
        isStale = true;
        Interface.Change();
    }

    protected internal override void OnCreated()
    {
        if (Transform is not RectTransform) throw new InvalidOperationException($"{this} needs an object with a RectTransform.");
    }

    protected internal override void OnEnabled() => Interface.Change();

    protected internal override void OnDisabled() => Interface.Change();

    internal void Refresh(Brush brush, int atlas)
    {
        var size = Rectangle.Size;
        if (!isStale && size == drawnSize && Canvas.Scale == drawnScale && atlas == drawnAtlas && OwnTexture is not { IsResized: true }) return;
        (isStale, drawnSize, drawnScale, drawnAtlas) = (false, size, Canvas.Scale, atlas);
        brush.Begin(this, size, Canvas.Scale);
        Draw(brush);
        count = brush.Count;
        if (quads.Length < count) quads = new Quad[count];
        brush.Quads.CopyTo(quads);
        OwnTexture = brush.Texture;
    }
}
