namespace Engine;

/// <summary>A graphic that the pointer can meet, and the part of the canvas where it isn't cut off.</summary>
readonly record struct PointerTarget(Graphic Graphic, Rect Visible);

/// <summary>All quads of all layers in the order of drawing.</summary>
sealed partial class InterfacePicture
{
    readonly QuadRuns shown = new(), faded = new();
    readonly List<FadeSheet> sheets = [];
    readonly List<PointerTarget> targets = [];
    /// <summary>What is being written: the picture, or first something that fades as a whole.</summary>
    QuadRuns quads;
    Atlas atlas = null!;
    Brush brush = null!;

    public InterfacePicture() => quads = shown;

    /// <summary>What parents hand down.</summary>
    /// <param name="Visible">In pixels of the canvas, y downwards.</param>
    readonly record struct Inherited(float Alpha, bool TakesPointer, Rect Visible);

    public IReadOnlyList<PointerTarget> Targets => targets;

    public (int Quads, int Draws) Cost => (shown.Count + sheets.Sum(s => s.Quads.Count), shown.Draws + sheets.Sum(s => s.Quads.Draws));

    public void Begin(Brush brush, Atlas atlas)
    {
        (this.brush, this.atlas) = (brush, atlas);
        shown.Clear();
        targets.Clear();
        foreach (var sheet in sheets) sheet.Clear();
    }

    public void Add(InterfaceLayer layer) =>
        Visit(layer.Transform, new(1, TakesPointer: true, new(0, 0, Canvas.Width * Canvas.Scale, Canvas.Height * Canvas.Scale)));

    public void Draw()
    {
        foreach (var sheet in sheets) sheet.Draw(atlas.Texture);
        shown.Draw(atlas.Texture);
    }

    void Visit(Transform place, Inherited inherited)
    {
        // Slanted corners of something without size lie nowhere, and would take a fading whole along.
        if (place.LocalScale.X == 0 || place.LocalScale.Y == 0) return;
        float fading = 1;
        var components = place.Object.Components;
        for (int i = 0; i < components.Count; i++)
        {
            if (!components[i].IsActive) continue;
            switch (components[i])
            {
                case Group group:
                    inherited = inherited with { TakesPointer = inherited.TakesPointer && group.TakesPointer };
                    fading *= group.Alpha;
                    break;
                case Clip clip:
                    inherited = inherited with { Visible = inherited.Visible.Cut(AreaOf((RectTransform)place, clip.Margin)) };
                    break;
            }
        }
        if (fading is > 0 and < 1 && quads == shown)
        {
            quads = faded;
            VisitParts(place, inherited with { Alpha = 1 });
            quads = shown;
            FadeTogether(fading * inherited.Alpha, inherited.Visible);
        }
        else VisitParts(place, inherited with { Alpha = inherited.Alpha * fading });
    }

    void VisitParts(Transform place, in Inherited inherited)
    {
        var components = place.Object.Components;
        for (int i = 0; i < components.Count; i++)
        {
            if (components[i] is not Graphic { IsActive: true } graphic || IsFarOutside(graphic.Rectangle, inherited.Visible)) continue;
            graphic.Refresh(brush, atlas.Version);
            if (graphic.TakesPointer && inherited.TakesPointer) targets.Add(new(graphic, inherited.Visible));
            if (inherited.Alpha <= 0 || graphic.Fading <= 0) continue;
            if (graphic.Fading < 1 && quads == shown)
            {
                quads = faded;
                Add(graphic, inherited with { Alpha = 1 });
                quads = shown;
                FadeTogether(graphic.Fading * inherited.Alpha, inherited.Visible);
            }
            else Add(graphic, inherited with { Alpha = inherited.Alpha * graphic.Fading });
        }
        for (int i = 0; i < place.Children.Count; i++)
        {
            var child = place.Children[i];
            if (child.Object.Active && child.Object.Get<InterfaceLayer>() == null) Visit(child, inherited);
        }
    }

    /// <summary>
    /// Things that lie on each other would shine through each other when each fades by itself. So they are drawn solid on a sheet of their own,
    /// and what is shown is that part of the sheet.
    /// </summary>
    void FadeTogether(float alpha, Rect visible)
    {
        if (faded.Count == 0) return;
        var area = faded.Bounds.Cut(visible);
        if (area.Width == 0 || area.Height == 0)
        {
            faded.Clear();
            return;
        }
        var sheet = FindSheet(area);
        sheet.Add(faded, area);
        faded.Clear();
        Quad quad = default;
        (quad.A, quad.B, quad.C, quad.D) = (area.Min, new(area.Right, area.Y), area.Min + area.Size, new(area.X, area.Upper));
        quad.Source = new(quad.A, quad.C.X, quad.C.Y);
        quad.Top = quad.Bottom = Color.White.WithAlpha(alpha).Packed;
        shown.Use(sheet.Shown);
        Add(quad, new(1, TakesPointer: false, visible), new(1f / sheet.Shown.Texture.Width, 1f / sheet.Shown.Texture.Height));
    }

    FadeSheet FindSheet(Rect area)
    {
        foreach (var sheet in sheets)
            if (sheet.HasRoom(area)) return sheet;
        var added = new FadeSheet();
        sheets.Add(added);
        return added;
    }

    /// <summary>Rows that are scrolled away need neither letters nor quads. Shadows, badges and long words may stand out of their rectangle.</summary>
    static bool IsFarOutside(RectTransform place, Rect visible)
    {
        const float StandsOut = 200;
        var world = place.World;
        var center = ToPixels(Vector3.Transform(new(place.Rect.Center, 0), world));
        float reach = (place.Size.Length() / 2 * Math.Max(1, new Vector2(world.M11, world.M12).Length()) + StandsOut) * Canvas.Scale;
        return center.X + reach < visible.X || center.Y + reach < visible.Y || center.X - reach > visible.Right || center.Y - reach > visible.Upper;
    }

    static Rect AreaOf(RectTransform place, float margin)
    {
        var rect = place.Rect;
        Vector2 start = ToPixels(place.ToWorldPoint(new(rect.X, rect.Upper, 0))), end = ToPixels(place.ToWorldPoint(new(rect.Right, rect.Y, 0)));
        var more = new Vector2(margin * Canvas.Scale);
        Vector2 least = Round(Vector2.Min(start, end) - more), most = Round(Vector2.Max(start, end) + more);
        return Rect.FromEdges(least.X, least.Y, most.X, most.Y);
    }

    static Vector2 ToPixels(Vector3 point) => new Vector2(point.X + Canvas.Width / 2, Canvas.Height / 2 - point.Y) * Canvas.Scale;

    static Vector2 Round(Vector2 v) => new(MathF.Floor(v.X + .5f), MathF.Floor(v.Y + .5f));
}
