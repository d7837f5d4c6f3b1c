namespace Engine;

/// <summary>Writes a text into its rectangle.</summary>
public class Text : Graphic
{
    static readonly StringComparer Exactly = StringComparer.Ordinal;
    [Authored] string text = "";
    [Authored] float fontSize = 26;
    /// <summary>400 regular, 700 bold, 800 extra bold, 900 black.</summary>
    [Authored] int weight = 800;
    [Authored] float lineHeight = 1.32f, spacing;
    [Authored] TextFit fit;
    /// <summary>0 left and top, 0.5 middle, 1 right and bottom.</summary>
    [Authored] Vector2 align = new(0, .5f);
    /// <summary>Degrees to the right; big numbers lean.</summary>
    [Authored] float lean;
    [Authored] float outline;
    [Authored] string outlinePaint = "white";
    /// <summary>How far below a flat copy lies.</summary>
    [Authored] float shadow;
    [Authored] string shadowPaint = "shadow";
    /// <summary>The name of one that stands before the text.</summary>
    [Authored] string icon = "";
    /// <summary>False shows tags as they stand: what players wrote.</summary>
    [Authored] private protected bool hasTags = true;
    private protected readonly TextLayout layout = new();
    Vector2 fittedSize;
    int visibleLength = int.MaxValue;
    bool isShaped, isFitted;

    public Text()
    {
        Paint = "ink";
        TakesPointer = false;
    }

    /// <summary>May hold tags; see <see cref="TextMarkup"/>.</summary>
    public virtual string Value
    {
        get => text;
        set
        {
            if (Exactly.Equals(text, value)) return;
            text = value ?? "";
            Reshape();
        }
    }

    public float FontSize
    {
        get => fontSize;
        set
        {
            if (fontSize == value) return;
            fontSize = value;
            Reshape();
        }
    }

    public int Weight
    {
        get => weight;
        set
        {
            if (weight == value) return;
            weight = value;
            Reshape();
        }
    }

    public TextFit Fit
    {
        get => fit;
        set
        {
            if (fit == value) return;
            fit = value;
            Reshape();
        }
    }

    public Vector2 Align
    {
        get => align;
        set
        {
            if (align == value) return;
            align = value;
            Reshape();
        }
    }

    /// <summary>
    /// How much of the text is seen, in units of its string, tags included. The lines stay as they are for the whole text, so nothing jumps
    /// while it appears.
    /// </summary>
    public int VisibleLength
    {
        get => visibleLength;
        set
        {
            if (visibleLength == value) return;
            visibleLength = value;
            Redraw();
        }
    }

    /// <summary>Of the longest line at full size, unbroken.</summary>
    public float PreferredWidth
    {
        get
        {
            Shape();
            return layout.NaturalWidth;
        }
    }

    /// <summary>Of all lines in the present width.</summary>
    public float PreferredHeight
    {
        get
        {
            Shape();
            var measured = Measured;
            measured.SetText(Shown, Settings);
            measured.FitInto(new(Rectangle.Size.X, 0));
            return measured.Height;
        }
    }

    /// <summary>The lines as they stand in the rectangle, without tags.</summary>
    public string[] Lines
    {
        get
        {
            FitLines(Rectangle.Size);
            return [.. layout.Lines.Select(layout.TextOf)];
        }
    }

    /// <summary>How much the text had to shrink to fit: 1 for not at all, 0.6 at worst.</summary>
    public float Shrink
    {
        get
        {
            FitLines(Rectangle.Size);
            return layout.Scale;
        }
    }

    /// <summary>What stands in the rectangle, when that isn't just the value.</summary>
    private protected virtual string Shown => text;

    /// <summary>Moves all letters; long lines in small fields follow what is being written.</summary>
    private protected float Shift { get; set; }

    private protected virtual Color Ink(Brush brush) => Color;

    static TextLayout Measured { get; } = new();

    TextSettings Settings => new(fontSize, weight, lineHeight, spacing, fit, align.X, align.Y, hasTags, icon != "");

    /// <summary>How wide another text would be in this one's type.</summary>
    public float WidthOf(string other)
    {
        Measured.SetText(other, Settings);
        return Measured.NaturalWidth;
    }

    /// <summary>Called before drawing when the rectangle has another size than last time; texts that break themselves do it here.</summary>
    protected virtual void OnResized() { }

    private protected void Reshape()
    {
        isShaped = isFitted = false;
        Redraw();
    }

    void Shape()
    {
        if (isShaped) return;
        isShaped = true;
        layout.SetText(Shown, Settings);
    }

    private protected void FitLines(Vector2 size)
    {
        if (isFitted && size == fittedSize) return;
        if (size != fittedSize)
        {
            fittedSize = size;
            OnResized();
        }
        Shape();
        layout.FitInto(size);
        isFitted = true;
    }

    protected override void Draw(Brush brush)
    {
        FitLines(brush.Size);
        if (shadow > 0) DrawGlyphs(brush, new(0, shadow), outline, shadowPaint);
        if (outline > 0) DrawGlyphs(brush, default, outline, outlinePaint);
        DrawGlyphs(brush, default, 0, null);
    }

    void DrawGlyphs(Brush brush, Vector2 offset, float thicker, string? paint)
    {
        float scale = layout.Scale, tangent = MathF.Tan(lean * MathF.PI / 180);
        var own = paint == null ? Ink(brush) : brush.ColorOf(paint) is var other ? other.WithAlpha(other.A * Color.A) : default;
        // Leaning letters keep their middle.
        offset.X -= tangent * fontSize * scale * .36f;
        foreach (var line in layout.Lines)
        {
            float x = line.X + Shift;
            for (int i = line.First; i < line.End; i++)
            {
                var cluster = layout.Clusters[i];
                if (cluster.Place >= visibleLength) return;
                for (int k = cluster.FirstGlyph; k < cluster.FirstGlyph + cluster.GlyphCount; k++)
                {
                    var glyph = layout.Glyphs[k];
                    var color = paint == null && glyph.Paint != null ? brush.ColorOf(glyph.Paint).WithAlpha(own.A) : own;
                    if (glyph.Face == null) DrawIcon(brush, fontSize * scale, new Vector2(x, line.Baseline) + offset, color);
                    else brush.Glyph(glyph.Face, glyph.Id, glyph.Size * scale, new Vector2(x + glyph.X * scale, line.Baseline - glyph.Y * scale) + offset,
                        color, thicker, tangent);
                }
                x += cluster.Width * scale;
            }
        }
    }

    /// <summary>Centred on the letters beside it.</summary>
    void DrawIcon(Brush brush, float size, Vector2 place, Color color)
    {
        float side = size * TextLayout.IconSize;
        StyleSheet.Current.Look($"icon.{icon}")?.Draw(brush, new(place.X, place.Y - size * .37f - side / 2, side, side), new(color));
    }
}
