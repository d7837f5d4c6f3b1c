namespace Engine;

/// <summary>A graphic that the pointer can meet, and the part of the canvas where it isn't cut off.</summary>
readonly record struct PointerTarget(Graphic Graphic, Rect Visible);

/// <summary>All quads of all layers in the order of drawing.</summary>
sealed class InterfacePicture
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
        Visit(layer.Transform, new(1, true, new(0, 0, Canvas.Width * Canvas.Scale, Canvas.Height * Canvas.Scale)));

    public void Draw()
    {
        foreach (var sheet in sheets) sheet.Draw(atlas.Texture);
        shown.Draw(atlas.Texture);
    }

    void Visit(Transform place, Inherited inherited)
    {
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
        var sheet = sheets.Find(s => s.HasRoom(area));
        if (sheet == null) sheets.Add(sheet = new());
        sheet.Add(faded, area);
        faded.Clear();
        Quad quad = default;
        (quad.A, quad.B, quad.C, quad.D) = (area.Min, new(area.Right, area.Y), area.Min + area.Size, new(area.X, area.Upper));
        quad.Source = new(quad.A, quad.C.X, quad.C.Y);
        quad.Top = quad.Bottom = Color.White.WithAlpha(alpha).Packed;
        shown.Use(sheet.Shown);
        Add(quad, new(1, false, visible), new(1f / sheet.Shown.Texture.Width, 1f / sheet.Shown.Texture.Height));
    }

    void Add(Graphic graphic, in Inherited inherited)
    {
        var drawn = graphic.Quads;
        if (drawn.Length == 0) return;
        // Interface space grows up, pixels grow down.
        var world = graphic.Rectangle.World;
        Vector2 across = new(world.M11, -world.M12), down = new(-world.M21, world.M22);
        var rect = graphic.Rectangle.Rect;
        var corner = ToPixels(Vector3.Transform(new(rect.X, rect.Upper, 0), world));
        bool isUpright = across == Vector2.UnitX && down == Vector2.UnitY;
        quads.Use(graphic.OwnTexture);
        var texture = graphic.OwnTexture?.Texture ?? atlas.Texture;
        var texel = new Vector2(1f / texture.Width, 1f / texture.Height);
        foreach (ref readonly var quad in drawn)
        {
            var placed = quad;
            if (isUpright) Settle(ref placed, corner);
            else
            {
                if (quad.Kind == QuadKind.Drawing && quad.Slices == default) Widen(ref placed);
                placed.A = corner + across * placed.A.X + down * placed.A.Y;
                placed.B = corner + across * placed.B.X + down * placed.B.Y;
                placed.C = corner + across * placed.C.X + down * placed.C.Y;
                placed.D = corner + across * placed.D.X + down * placed.D.Y;
            }
            if (quad.Slices == default) Add(placed, inherited, texel); else AddSlices(placed, inherited, texel);
        }
    }

    /// <summary>Takes in the empty texels around a drawing, so that its edges stay smooth when it is turned.</summary>
    static void Widen(ref Quad quad)
    {
        quad.A += new Vector2(-1, -1);
        quad.B += new Vector2(1, -1);
        quad.C += new Vector2(1, 1);
        quad.D += new Vector2(-1, 1);
        quad.Source += new Vector4(-1, -1, 1, 1);
    }

    /// <summary>Edges fall on whole pixels, so that they are sharp and equal gaps look equal.</summary>
    static void Settle(ref Quad quad, Vector2 corner)
    {
        quad.A += corner;
        quad.B += corner;
        quad.C += corner;
        quad.D += corner;
        if (quad.Kind == QuadKind.Free) return;
        bool isDrawing = quad.Kind == QuadKind.Drawing;
        float top = Round(quad.A).Y;
        float height = isDrawing && quad.Slices.Y == 0 ? quad.D.Y - quad.A.Y : Math.Max(1, Round(quad.D).Y - top);
        (quad.A.Y, quad.B.Y, quad.C.Y, quad.D.Y) = (top, top, top + height, top + height);
        // Leaning sides have no whole pixels to stand on.
        if (quad.A.X != quad.D.X) return;
        float left = Round(quad.A).X;
        float width = isDrawing && quad.Slices.X == 0 ? quad.B.X - quad.A.X : Math.Max(1, Round(quad.B).X - left);
        (quad.A.X, quad.D.X, quad.B.X, quad.C.X) = (left, left, left + width, left + width);
    }

    /// <summary>Corners keep their size, edges and the middle are stretched.</summary>
    void AddSlices(in Quad quad, in Inherited inherited, Vector2 texel)
    {
        Vector2 across = quad.B - quad.A, down = quad.D - quad.A;
        float width = across.Length(), height = down.Length();
        // Edges between pixels fade out over one more texel, which is empty.
        bool isSharp = across.Y == 0 && down.X == 0 && quad.A == Round(quad.A) && quad.C == Round(quad.C);
        if (isSharp && quad is { IsPlain: true, IsHollow: false })
        {
            var middle = new Vector2(quad.Source.X + quad.Slices.X + .5f, quad.Source.Y + quad.Slices.Y + .5f);
            Add(quad with { Source = new(middle, middle.X, middle.Y) }, inherited, texel);
            return;
        }
        int margin = isSharp ? 0 : 1;
        var slices = quad.Slices;
        float narrow = Math.Min(1, width / Math.Max(1, slices.X + slices.Z)), low = Math.Min(1, height / Math.Max(1, slices.Y + slices.W));
        Span<float> x = [-margin / width, slices.X * narrow / width, 1 - slices.Z * narrow / width, 1 + margin / width];
        Span<float> y = [-margin / height, slices.Y * low / height, 1 - slices.W * low / height, 1 + margin / height];
        Span<float> u = [quad.Source.X - margin, quad.Source.X + slices.X, quad.Source.Z - slices.Z, quad.Source.Z + margin];
        Span<float> v = [quad.Source.Y - margin, quad.Source.Y + slices.Y, quad.Source.W - slices.W, quad.Source.W + margin];
        for (int row = 0; row < 3; row++)
        {
            if (y[row + 1] <= y[row]) continue;
            for (int column = 0; column < 3; column++)
            {
                if (x[column + 1] <= x[column] || quad.IsHollow && row == 1 && column == 1) continue;
                Quad piece = default;
                piece.A = quad.A + across * x[column] + down * y[row];
                piece.B = quad.A + across * x[column + 1] + down * y[row];
                piece.C = quad.A + across * x[column + 1] + down * y[row + 1];
                piece.D = quad.A + across * x[column] + down * y[row + 1];
                // The stretched texel is read in its middle only.
                float inX = column == 1 && slices.X > 0 ? .5f : 0, inY = row == 1 && slices.Y > 0 ? .5f : 0;
                piece.Source = new(u[column] + inX, v[row] + inY, u[column + 1] - inX, v[row + 1] - inY);
                (piece.Top, piece.Bottom) = (Blend(quad.Top, quad.Bottom, y[row]), Blend(quad.Top, quad.Bottom, y[row + 1]));
                Add(piece, inherited, texel);
            }
        }
    }

    void Add(in Quad quad, in Inherited inherited, Vector2 texel)
    {
        Rect visible = inherited.Visible;
        Vector2 least = Vector2.Min(Vector2.Min(quad.A, quad.B), Vector2.Min(quad.C, quad.D));
        Vector2 most = Vector2.Max(Vector2.Max(quad.A, quad.B), Vector2.Max(quad.C, quad.D));
        if (most.X <= visible.X || most.Y <= visible.Y || least.X >= visible.Right || least.Y >= visible.Upper) return;
        var source = quad.Source;
        uint top = Fade(quad.Top, inherited.Alpha), bottom = quad.Bottom == quad.Top ? top : Fade(quad.Bottom, inherited.Alpha);
        var corners = quads.Add();
        if (quad.A == least && quad.C == most)
        {
            Vector2 from = Vector2.Max(least, visible.Min), to = Vector2.Min(most, visible.Min + visible.Size);
            if (from != least || to != most)
            {
                Vector2 size = most - least, start = (from - least) / size, end = (to - least) / size;
                var (left, upper, right, lower) = (source.X, source.Y, source.Z, source.W);
                source = new(left + (right - left) * start.X, upper + (lower - upper) * start.Y, left + (right - left) * end.X, upper + (lower - upper) * end.Y);
                if (top != bottom) (top, bottom) = (Blend(top, bottom, start.Y), Blend(top, bottom, end.Y));
            }
            corners[0].Position = from;
            corners[1].Position = new(to.X, from.Y);
            corners[2].Position = to;
            corners[3].Position = new(from.X, to.Y);
        }
        else
        {
            // Only upright rectangles are cut; others are whole or gone.
            corners[0].Position = quad.A;
            corners[1].Position = quad.B;
            corners[2].Position = quad.C;
            corners[3].Position = quad.D;
        }
        corners[0].Color = corners[1].Color = top;
        corners[2].Color = corners[3].Color = bottom;
        // Textures count from the bottom.
        Vector2 near = new(source.X * texel.X, 1 - source.Y * texel.Y), far = new(source.Z * texel.X, 1 - source.W * texel.Y);
        corners[0].Uv0 = near;
        corners[1].Uv0 = new(far.X, near.Y);
        corners[2].Uv0 = far;
        corners[3].Uv0 = new(near.X, far.Y);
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

    static uint Fade(uint color, float alpha) => alpha >= 1 ? color : color & 0xFFFFFF | (uint)((color >> 24) * alpha + .5f) << 24;

    static uint Blend(uint top, uint bottom, float share)
    {
        if (top == bottom || share <= 0) return top;
        if (share >= 1) return bottom;
        uint result = 0;
        for (int shift = 0; shift < 32; shift += 8)
        {
            float a = top >> shift & 255, b = bottom >> shift & 255;
            result |= (uint)(a + (b - a) * share + .5f) << shift;
        }
        return result;
    }
}
