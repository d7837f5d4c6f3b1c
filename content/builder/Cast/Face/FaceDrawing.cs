using static Content.Cast.Sdf;

namespace Content.Cast;

/// <summary>Everything drawn on a face: eyes, brows, mouth, nose, and the marks that make it his.</summary>
sealed class FaceDrawing(FaceRelief relief, FaceDesign design)
{
    readonly FaceCanvas canvas = new(relief);
    readonly EyeDrawing eyes = new(design);

    Expression Now => canvas.Now;

    public sealed record Pieces(Piece Skin, Piece Lids, Piece Brows, Piece LeftEye, Piece RightEye)
    {
        public Piece[] All => [Skin, Lids, Brows, LeftEye, RightEye];
    }

    /// <summary>Draws the face at rest, then once for each expression, and keeps the differences as shapes.</summary>
    public Pieces Build()
    {
        var rest = Draw(Expression.Neutral);
        foreach (var (name, expression) in Expression.All)
        {
            var changed = Draw(expression);
            foreach (var (from, to) in rest.All.Zip(changed.All))
                from.Shapes[name] = [.. to.Vertices.Zip(from.Vertices, (b, a) => b.Position - a.Position)];
        }
        return rest;
    }

    Pieces Draw(Expression expression)
    {
        canvas.Now = expression;
        var skin = canvas.Layer();
        DrawMouth();
        DrawNose();
        foreach (int side in (int[])[1, -1])
        {
            DrawMarks(side);
            canvas.Thread(2, 20, side, eyes.WayOfTears);
        }
        var lids = canvas.Layer();
        foreach (int side in (int[])[1, -1]) eyes.DrawLids(canvas, side);
        var brows = canvas.Layer();
        foreach (int side in (int[])[1, -1]) DrawBrow(side);
        var left = canvas.Layer();
        eyes.DrawEyeball(canvas, 1);
        var right = canvas.Layer();
        eyes.DrawEyeball(canvas, -1);
        return new(skin, lids, brows, left, right);
    }

    void DrawBrow(int side)
    {
        Vector2[] line = [new(1.45f, 12.05f), new(2.7f, 12.4f), new(4.2f, 12.7f), new(5.5f, 12.45f), new(6.5f, 11.6f)];
        Vector2 Place(float t)
        {
            var p = Spline.At(line, t * design.BrowLength);
            float inner = 1 - t;
            p.Y += design.BrowHeight + design.BrowTilt * (t - .5f) + design.BrowArch * MathF.Sin(t * MathF.PI) * .5f;
            p.Y += .85f * (Now.BrowUp + (side > 0 ? Now.BrowWry * (.35f + .65f * t) : 0)) - Now.BrowFrown * (1.05f * inner * inner - .25f * t);
            p.X += design.EyeGap - .40f * Now.BrowPinch * inner;
            return p;
        }
        canvas.Stroke(Paint.Brow, 18, .07f, side, Place,
            t => design.Brow * .22f * (1 - .9f * Ramp(.45f, 1, t)) * Ramp(-.05f, .12f, t),
            t => design.Brow * .24f * (1 - .92f * Ramp(.35f, 1, t)) * Ramp(-.07f, .08f, t));
    }

    void DrawMarks(int side)
    {
        if (design.Freckles)
            foreach (var (x, y) in ((float, float)[])[(3.5f, 7.0f), (4.3f, 7.35f), (4.9f, 6.8f), (4.0f, 6.5f), (5.5f, 7.2f)])
                canvas.Dot(Paint.FaceLine, new(x, y), .09f, side);
        if (design.BeautyMark && side > 0) canvas.Dot(Paint.Lid, new(5.0f, 7.55f), .13f, side);
        if (!design.Plaster || side > 0) return;
        canvas.Patch(Paint.Plaster, 6, 2, .1f, side, (u, v) => OnPlaster((u - .5f) * 2.3f, (v - .5f) * .85f));
        canvas.Patch(Paint.PlasterPad, 2, 2, .11f, side, (u, v) => OnPlaster((u - .5f) * .8f, (v - .5f) * .85f));

        static Vector2 OnPlaster(float x, float y) => new Vector2(4.6f, 6.1f) + new Vector2(x * .94f - y * .34f, x * .34f + y * .94f);
    }

    /// <summary>A pointed tooth with its outline, about the place from which it hangs.</summary>
    public static Piece Fang()
    {
        var tooth = new Piece { Outline = 0, Lift = .15f };
        foreach (var (size, nearer, paint) in ((float, float, Paint)[])[(1, 0, Paint.MouthLine), (.68f, .01f, Paint.Teeth)])
        {
            int Corner(float x, float y) => tooth.Add(new(x * size, y * size - .02f, nearer), Vector3.UnitZ);
            tooth.AddQuad(Corner(-.24f, 0), Corner(-.06f, -.44f), Corner(.04f, -.44f), Corner(.22f, 0), paint);
        }
        return tooth;
    }

    /// <summary>The shadow under its tip; a strong nose also shows a wing.</summary>
    void DrawNose()
    {
        float size = design.Nose;
        canvas.Stroke(Paint.FaceLine, 8, .06f, 1, t => new(-.12f + (.42f + .26f * size) * t, 5.84f + .16f * t * t),
            t => .05f * size * MathF.Sin(t * 3.14f), t => .09f * size * MathF.Sin(t * 3.14f));
        float wing = Ramp(1, 1.3f, size);
        canvas.Stroke(Paint.FaceLine, 6, .06f, 1, t => new(.78f + .16f * MathF.Sin(t * 2.6f), 5.95f + .62f * t),
            _ => 0, t => .07f * wing * MathF.Sin(t * 3.14f));
    }

    void DrawMouth()
    {
        float middle = 4 - Now.MouthDrop, width = Now.MouthWidth * design.MouthWidth, open = Now.MouthOpen, round = Now.MouthRound;
        float curve = Now.MouthCurve * design.Smile, teeth = MathF.Min(1, Now.Teeth * MathF.Min(1.4f, 1.1f / MathF.Max(open, .3f)));
        // The floor of the mouth, then what lies in it, each a little nearer.
        canvas.Patch(Paint.Mouth, 20, 3, .05f, 1, Inside);
        canvas.Patch(Paint.Tongue, 16, 2, .07f, 1, (t, v) =>
        {
            float hump = MathF.Sqrt(MathF.Max(0, 1 - (t * 2 - 1) * (t * 2 - 1)));
            return Inside(Mix(.2f, .8f, t), v * Now.Tongue * .42f * hump);
        });
        canvas.Patch(Paint.Teeth, 20, 2, .09f, 1, (t, v) => Inside(Mix(.05f, .95f, t),
            1 - (1 - v) * (Now.Teeth > .7f ? .92f : teeth) * Ramp(0, .08f, MathF.Min(t, 1 - t) + .02f)));
        canvas.Patch(Paint.Teeth, 20, 2, .1f, 1, (t, v) => Inside(Mix(.08f, .92f, t), v * Now.LowerTeeth * .82f));
        canvas.Stroke(Paint.MouthLine, 24, .13f, 1, Upper, Thin, Thin);
        canvas.Stroke(Paint.MouthLine, 20, .13f, 1, Lower, _ => MathF.Min(open, 1) * .04f, _ => MathF.Min(open, 1) * .045f);
        // The shadow under the lower lip.
        canvas.Stroke(Paint.FaceLine, 8, .05f, 1, t => new((t - .5f) * 1.1f, middle - .95f - open * .78f - .06f * MathF.Sin(t * 3.14f)),
            _ => 0, t => .07f * MathF.Sin(t * 3.14f));

        static float Thin(float t) => .09f * Ramp(0, .25f, MathF.Min(t, 1 - t) + .05f);

        // The line between the lips while they are shut; the skew lifts one corner more than the other.
        Vector2 Between(float x) => new(x * width / 2,
            middle + curve * x * x * (1 - round) + .25f * open * (1 - round) + Now.Skew * (x > 0 ? x * x : -.15f * x * x));

        Vector2 Upper(float t)
        {
            float x = t * 2 - 1;
            float arch = MathF.Pow(MathF.Max(0, 1 - MathF.Pow(MathF.Abs(x), Mix(2.6f, 2, round))), Mix(.8f, .5f, round));
            return Between(x) + new Vector2(0, open * Mix(.22f, .5f, round) * arch);
        }

        Vector2 Lower(float t)
        {
            float x = t * 2 - 1, bowl = MathF.Pow(MathF.Max(0, 1 - MathF.Pow(MathF.Abs(x), 2.2f)), .62f);
            return Between(x) - new Vector2(0, open * Mix(.78f, .5f, round) * bowl);
        }

        Vector2 Inside(float t, float up) => Vector2.Lerp(Lower(t), Upper(t), up);
    }
}
