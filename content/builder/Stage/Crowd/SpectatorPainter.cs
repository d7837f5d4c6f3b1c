/*
 * Builds a figure from ovals, rounded boxes and thick lines, in metres with y upwards and x = 0 at
 * the middle of the cell, so the caller must have moved, flipped and scaled the canvas. Draw is
 * the way in, and each of its steps covers what earlier ones left. Parts of the head go through
 * OnHead, while hands and elbows go through Place. Ball, Box and Line do the drawing, and each
 * sets the one shared paint through Use first.
 */
using SkiaSharp;

namespace Content.Stage.Crowd;

/// <summary>Draws one spectator in one pose, from the back to the front. Tones say what something is: 0 hair and ink, ½ cloth, 1 skin.</summary>
sealed class SpectatorPainter(SKCanvas canvas, Spectator who, Stance pose)
{
    /// <summary>
    /// A tone becomes the red byte, cut to a whole number: 0, 127, 255 and 183. SpectatorSheet
    /// reads it back from there.
    /// </summary>
    const float Ink = 0, Shirt = .5f, Skin = 1, Pale = .72f;

    static readonly int[] Sides = [-1, 1];

    readonly SKPaint paint = new() { IsAntialias = true, StrokeCap = SKStrokeCap.Round, StrokeJoin = SKStrokeJoin.Round };

    /// <summary>The middle of the head.</summary>
    readonly float x = pose.Aside, y = 1 - pose.Low + who.Tall;

    /// <summary>
    /// y equals 1 - down, so head, body and hands sink together: Low = .2 and Tall = .05 put them
    /// all .15 lower.
    /// </summary>
    readonly float down = pose.Low - who.Tall, shoulder = .165f * who.Wide;

    /// <summary>Where the face is turned to.</summary>
    readonly float look = pose.IsTurned ? .045f : 0;

    public void Draw()
    {
        // The order is the depth: the held thing comes after the head, to lie in front of it, and
        // before the arms, so that the hands close over it.
        OnHead(HairBehind);
        Body();
        OnHead(Head);
        OnHead(Face);
        OnHead(Headwear);
        SKPoint right = Place(pose.Right.Hand), left = Place(pose.Left.Hand);
        Thing(right, left);
        Arm(shoulder, Place(pose.Right.Elbow), right);
        Arm(-shoulder, Place(pose.Left.Elbow), left);
    }

    /// <summary>
    /// Only half of the extra width goes into the reach of the arms: Wide = 1.2 stretches X by 1.1,
    /// but the shoulders by 1.2.
    /// </summary>
    SKPoint Place(SKPoint point) => new(point.X * (.5f + .5f * who.Wide), point.Y - down);

    /// <summary>Heads are a fifth too large: faces are what one looks for.</summary>
    void OnHead(Action draw)
    {
        canvas.Save();
        // The fixed point lies .14 below the middle of the head, so the head grows upwards and
        // stays on its neck: y + .10 lands at y + .148.
        canvas.Scale(1.2f, 1.2f, x, y - .14f);
        draw();
        canvas.Restore();
    }

    void HairBehind()
    {
        if (who.Hair == Hair.Long) Box(Ink, x - .135f, y - .34f, .27f, .40f, .08f);
        if (who.Hair == Hair.Bun) Ball(Ink, x + .02f, y + .16f, .062f, .058f);
        if (who.Hair != Hair.Tails) return;
        var (out_, end) = pose.IsLively ? (.25f, .12f) : (.19f, .24f);
        foreach (int side in Sides) Line(Ink, .085f, new(x + side * .12f, y + .06f), new(x + side * .20f, y - .06f), new(x + side * out_, y - end));
    }

    void Body()
    {
        float top = .775f - down;
        Line(Shirt, .15f, new(.02f - shoulder, top - .04f), new(-.03f, top), new(.03f, top), new(shoulder - .02f, top - .04f));
        Box(Shirt, -shoulder - .03f, .4f - down, shoulder * 2 + .06f, .36f, .06f);
        // Starts at -.2 in every pose, below the cell's lower edge where the sheet clips it, so a
        // raised spectator shows no gap beneath. Its top at .55 - down overlaps the box before it,
        // which begins at .4 - down.
        Box(Shirt, -shoulder - .005f, -.2f, shoulder * 2 + .01f, .75f - down, .02f);
        // The trunk stays at x = 0 when the head moves aside, so the neck starts halfway between
        // them.
        Line(Skin, .085f, new(x / 2, top + .025f), new(x, y - .05f));
        if (who.Wear == Wear.Towel) Line(Pale, .07f, new(-.11f, .62f - down), new(-.09f, .83f - down), new(.09f, .83f - down), new(.11f, .60f - down));
        else if (who.Wide < 1.04f) Box(Pale, -.07f, .60f - down, .14f, .05f, .02f);
    }

    void Head()
    {
        // The dark oval is wider than the skin over it, which leaves hair at the sides and above.
        // A turned face is narrower and shifted, so the hair shows mostly on the far side.
        Ball(Ink, x, y + .012f, .128f, .142f);
        Ball(Skin, x + look, y - .012f, pose.IsTurned ? .092f : .106f, .122f);
        for (int i = -3; i <= 3 && who.Hair == Hair.Spikes; i++)
            Line(Ink, .05f, new(x + i * .028f, y + .09f), new(x + i * .05f, y + .175f - MathF.Abs(i) * .014f));
        for (int i = -4; i <= 4 && who.Hair == Hair.Curls; i++)
            Ball(Ink, x + MathF.Sin(i * .42f) * .135f, y + .035f + MathF.Cos(i * .42f) * .115f, .058f, .056f);
        Box(Ink, x - .115f, y + .045f, .23f, .08f, .035f);
        if (who.Hair is Hair.Bob or Hair.Long or Hair.Tails)
            foreach (int side in Sides) Line(Ink, .045f, new(x + side * .11f, y + .06f), new(x + side * .118f, y - (who.Hair == Hair.Bob ? .10f : .07f)));
    }

    void Face()
    {
        // Eyes and mouth move 1.3 times as far as the skin, .0585 against .045, which makes a
        // turned head look round.
        float middle = x + look * 1.3f;
        foreach (int side in Sides)
        {
            float eye = middle + side * (pose.IsTurned ? .034f : .043f);
            if (pose.IsHappy) Line(Ink, .014f, new(eye - .02f, y - .012f), new(eye, y + .006f), new(eye + .02f, y - .012f));
            else Ball(Ink, eye, y - .006f, .0135f, .021f);
            if (who.Wear == Wear.Glasses) Ball(Ink, eye, y - .006f, .034f, .032f, stroke: .011f);
        }
        if (pose.IsHappy) Ball(Ink, middle, y - .072f, .026f, .022f);
        else Line(Ink, .012f, new(middle - .022f, y - .066f), new(middle, y - .076f), new(middle + .022f, y - .066f));
    }

    void Headwear()
    {
        switch (who.Wear)
        {
            case Wear.Cap:
                Ball(Shirt, x, y + .088f, .130f, .088f);
                Line(Pale, .035f, new(x - .10f + look, y + .066f), new(x + .10f + look * 1.6f, y + .066f));
                break;
            case Wear.Beanie:
                Ball(Shirt, x, y + .088f, .130f, .088f);
                Line(Pale, .045f, new(x - .105f, y + .07f), new(x + .105f, y + .07f));
                Ball(Pale, x, y + .18f, .035f, .035f);
                break;
            case Wear.Band:
                Line(Pale, .034f, new(x - .112f, y + .070f), new(x + .112f, y + .064f));
                Line(Pale, .026f, new(x - .12f, y + .064f), new(x - .19f, y + (pose.IsLively ? .09f : 0)));
                break;
            case Wear.Ears:
                foreach (int side in Sides) Line(Pale, .04f, new(x + side * .055f, y + .13f), new(x + side * .085f, y + .20f), new(x + side * .10f, y + .12f));
                break;
        }
    }

    /// <summary>
    /// Thing and pose decide together; a pair that no case names draws nothing.
    /// </summary>
    void Thing(SKPoint right, SKPoint left)
    {
        switch (who.Held)
        {
            case Held.Sign when pose.Name == "up":
                Box(Ink, -.40f, 1.29f - down, .80f, .27f, .03f);
                Box(Pale, -.38f, 1.31f - down, .76f, .23f, .02f);
                Heart(1.425f - down);
                break;
            case Held.Towel when pose.Name is "wave" or "up":
                // Both ends take the right hand's height, so the towel's ends are level whatever
                // the left hand does. Its middle sags by .01 in "up" and rises by .09 in "wave".
                float high = right.Y + .03f, hanging = pose.Name == "up" ? -.01f : .09f;
                Line(Pale, .075f, new(left.X, high), new(0, high + hanging), new(right.X, high));
                break;
            case Held.Fan when !pose.IsHappy:
                float above = left.Y + (pose.Name == "rest" ? .41f : .13f);
                Ball(Ink, left.X - .02f, above, .10f, .10f);
                Ball(Pale, left.X - .02f, above, .086f, .086f);
                break;
        }
    }

    void Heart(float height)
    {
        foreach (int side in Sides) Ball(Shirt, side * .035f, height + .02f, .042f, .042f);
        Line(Shirt, .04f, new(-.045f, height), new(0, height - .055f), new(.045f, height));
    }

    void Arm(float from, SKPoint elbow, SKPoint hand)
    {
        // The short sleeve covers 60 % of the way to the elbow: from .77 towards an elbow at .57
        // it ends at .65.
        SKPoint start = new(from, .77f - down), sleeve = new(from + (elbow.X - from) * .6f, start.Y + (elbow.Y - start.Y) * .6f);
        // Wider by .028 than the line over it, so .014 of dark outline stays on each side and
        // parts the arm from the shirt.
        Line(Ink, .112f, start, elbow, hand);
        Line(who.HasSleeves ? Shirt : Skin, .084f, start, elbow, hand);
        Line(Shirt, .10f, start, sleeve);
        Ball(Skin, hand.X, hand.Y, .052f, .055f);
    }

    /// <summary>
    /// The paint keeps its last tone and style, so this must come before each drawing call.
    /// </summary>
    void Use(float tone, float stroke) => (paint.Color, paint.Style, paint.StrokeWidth) =
        (new((byte)(tone * 255), 0, 0), stroke > 0 ? SKPaintStyle.Stroke : SKPaintStyle.Fill, stroke);

    /// <summary>
    /// Here left and low are the middle of the oval, while in Box they are its lower left corner.
    /// </summary>
    void Ball(float tone, float left, float low, float halfWidth, float halfHeight, float stroke = 0)
    {
        Use(tone, stroke);
        canvas.DrawOval(left, low, halfWidth, halfHeight, paint);
    }

    void Box(float tone, float left, float low, float width, float height, float round)
    {
        Use(tone, 0);
        canvas.DrawRoundRect(left, low, width, height, round, round, paint);
    }

    void Line(float tone, float width, params SKPoint[] points)
    {
        Use(tone, width);
        using var builder = new SKPathBuilder();
        builder.AddPoly(points, close: false);
        using var path = builder.Detach();
        canvas.DrawPath(path, paint);
    }
}
