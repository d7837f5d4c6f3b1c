/*
 * Turns the quads a graphic keeps, in pixels from its own corner, into corners on the canvas and
 * appends them to the list that `quads` points at. Upright graphics are set on whole pixels,
 * turned or scaled ones go through the matrix. Quads with slices are split into up to nine pieces;
 * the overload for single quads then drops, cuts and fades what it gets. Begin must have set the
 * atlas, and Use has to run before corners are added, since drawing goes run by run.
 */
namespace Engine;

/// <remarks>Puts the quads of graphics where they are seen: sliced, cut off and on whole pixels.</remarks>
partial class InterfacePicture
{
    void Add(Graphic graphic, in Inherited inherited)
    {
        var drawn = graphic.Quads;
        if (drawn.Length == 0) return;
        // Interface space grows up, pixels grow down.
        var world = graphic.Rectangle.World;
        // Rows of the matrix are the images of its axes; with y flipped an unturned graphic gives
        // (1, 0) and (0, 1). Canvas.Scale enters through ToPixels alone, because quads are already
        // in pixels.
        Vector2 across = new(world.M11, -world.M12), down = new(-world.M21, world.M22);
        var rect = graphic.Rectangle.Rect;
        var corner = ToPixels(Vector3.Transform(new(rect.X, rect.Upper, 0), world));
        bool isUpright = across == Vector2.UnitX && down == Vector2.UnitY;
        quads.Use(graphic.OwnTexture);
        // Has to be the texture that QuadRuns.Draw binds for this run, or texels would be divided
        // by the wrong size.
        var texture = graphic.OwnTexture?.Texture ?? atlas.Texture;
        var texel = new Vector2(1f / texture.Width, 1f / texture.Height);
        foreach (ref readonly var quad in drawn)
        {
            var placed = quad;
            if (isUpright) Settle(ref placed, corner);
            else
            {
                // Sliced drawings get their empty texels from the margin in AddSlices instead.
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
        // Place and source grow alike, so the scale stays: 10 pixels read from texels 5 to 15
        // become 12 read from 4 to 16.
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
        // A drawing without slices in this direction keeps its height, so that texels still meet
        // pixels. Otherwise the lower edge is rounded by itself: 10.4 to 20.6 becomes 10 to 21,
        // and 3.2 to 3.4, which would vanish, stays 1 high.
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
            // With no soft edges to draw, one quad does for all pieces. Its source shrinks to the
            // centre of the texel past the upper left slices: 40 with a slice of 3 reads 43.5 at
            // both ends.
            var middle = new Vector2(quad.Source.X + quad.Slices.X + .5f, quad.Source.Y + quad.Slices.Y + .5f);
            Add(quad with { Source = new(middle, middle.X, middle.Y) }, inherited, texel);
            return;
        }
        int margin = isSharp ? 0 : 1;
        var slices = quad.Slices;
        // Slices that don't fit are squeezed: 8 and 8 in a width of 12 give .75, so each takes 6
        // and the middle column, left without width, is skipped below.
        float narrow = Math.Min(1, width / Math.Max(1, slices.X + slices.Z)), low = Math.Min(1, height / Math.Max(1, slices.Y + slices.W));
        // x and y are shares of the quad's sides, u and v the texels on the same lines. The margin
        // lies outside the quad, below 0 and above 1.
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
                // A middle from texel 8 to 9 is read at 8.5 on both ends, which keeps its
                // neighbours from blending in.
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
        // Touching edges count as outside. This has to come before quads.Add, which takes up room
        // for a quad. As y runs downwards, Upper is the lower edge on the screen.
        if (most.X <= visible.X || most.Y <= visible.Y || least.X >= visible.Right || least.Y >= visible.Upper) return;
        var source = quad.Source;
        uint top = Fade(quad.Top, inherited.Alpha), bottom = quad.Bottom == quad.Top ? top : Fade(quad.Bottom, inherited.Alpha);
        var corners = quads.Add();
        if (quad.A == least && quad.C == most)
        {
            Vector2 from = Vector2.Max(least, visible.Min), to = Vector2.Min(most, visible.Min + visible.Size);
            if (from != least || to != most)
            {
                // Cutting 25 off the left of 100 pixels makes start.X .25, so texels 10 to 30
                // begin at 15. Otherwise the picture would be squeezed instead of cut.
                Vector2 size = most - least, start = (from - least) / size, end = (to - least) / size;
                var (left, upper, right, lower) = (source.X, source.Y, source.Z, source.W);
                source = new(
                    left + (right - left) * start.X, upper + (lower - upper) * start.Y,
                    left + (right - left) * end.X, upper + (lower - upper) * end.Y);
                // Both ends are blended from the uncut colours before either is assigned.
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

    /// <summary>
    /// Scales only the highest byte, the alpha: 255 at .5 gives 127.5, rounded to 128.
    /// </summary>
    static uint Fade(uint color, float alpha) => alpha >= 1 ? color : color & 0xFFFFFF | (uint)((color >> 24) * alpha + .5f) << 24;

    /// <summary>
    /// Goes byte by byte, so that channels don't carry into each other; 0 to 200 at .25 gives 50.
    /// Shares outside 0 to 1, as the margin of slices has, take the nearer colour.
    /// </summary>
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
