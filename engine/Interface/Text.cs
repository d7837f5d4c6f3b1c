namespace Engine;

/// <summary>Writes a text into its rectangle.</summary>
public class Text : Graphic
{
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
    /// <summary>For texts that are only measured.</summary>
    static readonly TextLayout Measured = new();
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
        set => Set(ref text, value ?? "");
    }

    public float FontSize
    {
        get => fontSize;
        set => Set(ref fontSize, value);
    }

    public int Weight
    {
        get => weight;
        set => Set(ref weight, value);
    }

    public TextFit Fit
    {
        get => fit;
        set => Set(ref fit, value);
    }

    public Vector2 Align
    {
        get => align;
        set => Set(ref align, value);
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
            Measured.SetText(Shown, Settings);
            Measured.FitInto(new(Rectangle.Size.X, 0));
            return Measured.Height;
        }
    }

    /// <summary>The lines as they stand in the rectangle, without tags.</summary>
    public string[] Lines
    {
        get
        {
            FitLines(Rectangle.Size);
            string[] texts = new string[layout.Lines.Length];
            for (int i = 0; i < texts.Length; i++) texts[i] = layout.TextOf(layout.Lines[i]);
            return texts;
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

    TextSettings Settings => new(fontSize, weight, lineHeight, spacing, fit, align.X, align.Y, hasTags, icon != "");

    /// <summary>How wide another text would be in this one's type.</summary>
    public float WidthOf(string other)
    {
        Measured.SetText(other, Settings);
        return Measured.NaturalWidth;
    }

    /// <summary>Called before drawing when the rectangle has another size than last time; texts that break themselves do it here.</summary>
    protected virtual void OnResized() { }

    void Set<T>(ref T member, T value)
    {
        if (EqualityComparer<T>.Default.Equals(member, value)) return;
        member = value;
        Reshape();
    }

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

    /// <param name="paint">For what lies under the letters: everything in one colour.</param>
    void DrawGlyphs(Brush brush, Vector2 offset, float thicker, string? paint)
    {
        float scale = layout.Scale, tangent = MathF.Tan(lean * MathF.PI / 180);
        var ink = paint == null ? Ink(brush) : brush.ColorOf(paint);
        if (paint != null) ink = ink.WithAlpha(ink.A * Color.A);
        // Leaning letters keep their middle.
        offset.X += Shift - tangent * fontSize * scale * .36f;
        foreach (var line in layout.Lines)
        {
            var place = offset + new Vector2(line.X, line.Baseline);
            foreach (var cluster in layout.Clusters[line.First..line.End])
            {
                if (cluster.Place >= visibleLength) return;
                foreach (var glyph in layout.Glyphs.Slice(cluster.FirstGlyph, cluster.GlyphCount))
                {
                    var color = paint == null && glyph.Paint != null ? brush.ColorOf(glyph.Paint).WithAlpha(ink.A) : ink;
                    if (glyph.Face == null) DrawIcon(brush, fontSize * scale, place, color);
                    else brush.Glyph(glyph.Face, glyph.Id, glyph.Size * scale, place + new Vector2(glyph.X, -glyph.Y) * scale, color, thicker, tangent);
                }
                place.X += cluster.Width * scale;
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
