using static Content.Cast.Sdf;

namespace Content.Cast;

/// <summary>Eyelids as lines and eyeballs as pictures behind them.</summary>
sealed class EyeDrawing(FaceDesign design)
{
    static readonly Vector2[] UpperLid =
        [new(1.62f, 8.72f), new(1.95f, 9.75f), new(2.85f, 10.55f), new(4.1f, 10.78f), new(5.2f, 10.25f), new(5.78f, 9.4f)];
    static readonly Vector2[] LowerLid =
        [new(1.62f, 8.72f), new(2.25f, 8.33f), new(3.1f, 8.12f), new(4.1f, 8.12f), new(5.0f, 8.45f), new(5.72f, 9.35f)];
    const float IrisHalfSize = 1.80f;

    /// <summary>Half the width of the square that the picture of his iris covers.</summary>
    public float IrisSize => IrisHalfSize * MathF.Sqrt(design.EyeWidth) * (.4f + .6f * design.EyeHeight);

    public Vector2 IrisMiddle => Fit(new(3.5f, 9.38f));

    /// <summary>The edge of the upper lid while the eye is open, from the nose outwards.</summary>
    public Vector2 UpperEdge(float t) => OpenUpper(t);

    /// <summary>From the average eye to his.</summary>
    Vector2 Fit(Vector2 p)
    {
        var d = p - new Vector2(3.5f, 9.3f);
        return new(3.55f + design.EyeGap + d.X * 1.06f * design.EyeWidth,
            9.05f + d.Y * 1.05f * design.EyeHeight + design.EyeTilt * d.X - design.LidDroop * Ramp(0, 2.2f, d.X) * .5f);
    }

    Vector2 OpenUpper(float t) => Fit(Spline.At(UpperLid, t));

    Vector2 OpenLower(float t) => Fit(Spline.At(LowerLid, t));

    Vector2 Upper(Expression now, int side, float t)
    {
        var open = OpenUpper(t) + new Vector2(0, (.34f * now.Wide - .42f * now.Squint) * MathF.Sin(t * MathF.PI));
        return Vector2.Lerp(open, Closed(now, t), BlinkOf(now, side));
    }

    Vector2 Lower(Expression now, int side, float t)
    {
        var open = OpenLower(t) + new Vector2(0, (.38f * now.Squint - .12f * now.Wide) * MathF.Sin(t * MathF.PI));
        return Vector2.Lerp(open, Closed(now, t), BlinkOf(now, side));
    }

    static float BlinkOf(Expression now, int side) => now.Wink && side < 0 ? 0 : now.Blink;

    /// <summary>Asleep or straining: along the lower lid. Happy: an arch from corner to corner.</summary>
    Vector2 Closed(Expression now, float t)
    {
        float middle = MathF.Sin(t * MathF.PI);
        var resting = OpenLower(t) + new Vector2(0, .12f + .6f * MathF.Min(0, now.LidArc) * middle);
        var arch = Vector2.Lerp(OpenLower(0), OpenLower(1), t) + new Vector2(0, 1.15f * middle - .1f);
        return Vector2.Lerp(resting, arch, MathF.Max(0, now.LidArc));
    }

    public void DrawLids(FaceCanvas canvas, int side)
    {
        float weight = design.Lash, blink = BlinkOf(canvas.Now, side), spike = weight * Mix(.35f, 1, Ramp(.6f, .85f, weight));
        Vector2 Lid(float t) => Upper(canvas.Now, side, t);
        canvas.Stroke(Paint.Lash, 28, .08f, side,
            t => Lid(MathF.Min(t / .93f, 1)) + (t > .93f ? new Vector2(.55f, -.05f) * ((t - .93f) / .07f) : default),
            t => weight * (.13f + .30f * Ramp(0, .6f, t)) * Ramp(1, .90f, t) * Ramp(-.06f, .12f, t), t => .05f * Ramp(1, .9f, t));
        // A second, shorter spike over the outer corner.
        canvas.Stroke(Paint.Lash, 5, .09f, side,
            t => Lid(.86f) + Vector2.Lerp(new(0, .12f), new Vector2(1.02f, .28f) * spike, t), t => .13f * (1 - t), t => .16f * (1 - t));
        canvas.Stroke(Paint.Lash, 14, .07f, side, t => Lower(canvas.Now, side, .42f + .58f * t), _ => .02f,
            t => .10f * weight * Ramp(0, .7f, t) + .015f);
        canvas.Stroke(Paint.Lid, 14, .06f, side, t => Vector2.Lerp(Lid(.16f + .72f * t), OpenUpper(.16f + .72f * t), .45f * blink)
            + new Vector2(.02f, .62f + .08f * t), t => .05f * MathF.Sin(t * 3.1f), t => .03f * MathF.Sin(t * 3.1f));
        canvas.Thread(1, 16, side, t => Lower(canvas.Now, side, t));
    }

    /// <summary>From the lower lid down his cheek, then inwards along the jaw.</summary>
    public Vector2 WayOfTears(float t)
    {
        var start = OpenLower(.52f);
        return new(start.X + .35f * MathF.Sin(t * 2.2f) - .9f * t * t, Mix(start.Y - .1f, 1.5f, t));
    }

    /// <summary>
    /// The only thing in its layer: white and iris together. Rows keep their place and are only pushed together where a lid covers them,
    /// so a closing eye hides its iris instead of squashing it.
    /// </summary>
    public void DrawEyeball(FaceCanvas canvas, int side)
    {
        var (now, iris, size) = (canvas.Now, IrisMiddle, IrisSize);
        const int columns = 18, rows = 12;
        canvas.Patch(Paint.EyeWhite, columns, rows, .03f, side, (t, row) =>
        {
            Vector2 rest = Rest(t, row), lower = Lower(now, side, t), upper = Upper(now, side, t);
            float height = upper.Y - lower.Y, visible = height < .01f ? 0 : Math.Clamp((rest.Y - lower.Y) / height, 0, 1);
            var p = Vector2.Lerp(lower, upper, visible) - iris;
            // A smaller iris pulls the white around it inwards; the lids stay.
            return iris + p * Mix(now.Iris, 1, Ramp(size * .8f, size * 1.5f, p.Length()));
        });
        // Coordinates follow the eye at rest. The same for both eyes, so that their lights sit on the same side.
        var span = canvas.Target.Span;
        for (int i = 0; i < span.Length; i++)
        {
            float t = i % (columns + 1) / (float)columns, row = i / (columns + 1) / (float)rows;
            var rest = Rest(t, row);
            ref var v = ref span[i];
            v.Picture = new Vector2(.5f + (rest.X - iris.X) * side * 1.1f / (2 * size), .5f + (rest.Y - iris.Y) / (2 * size));
            v.Detail = new(OpenUpper(t).Y - rest.Y, 0, 0);
        }

        Vector2 Rest(float t, float row) =>
            Vector2.Lerp(OpenLower(t) - new Vector2(0, .35f), OpenUpper(t) + new Vector2(0, .42f), row);
    }
}
