/*
 * Draws a skeleton pose as a simple doll of tapered capsules on a 2D canvas. View projects joints
 * to pixels and keeps their depth; Mannequin holds a fixed list of body pieces, built once from
 * bone names. Draw lays down the shadow, projects the pieces, and paints them and the head from
 * far to near, since the canvas has no depth test.
 */
using SkiaSharp;

namespace Content.Motions;

/// <summary>From where a figure is looked at: no perspective, so that all phases compare.</summary>
/// <param name="Yaw">Degrees around the figure; 0 looks into its face, 90 shows its left side.</param>
/// <param name="Scale">Pixels for a metre.</param>
sealed record View(float Yaw, float Scale, Vector3 Centre, SKPoint Middle)
{
    const float Pitch = -8;
    /// <summary>
    /// The figure faces along positive z, so half a turn makes it look at the viewer when Yaw is 0.
    /// </summary>
    readonly Quaternion turn = Geometry.About(Vector3.UnitX, Pitch) * Geometry.About(Vector3.UnitY, Yaw + 180);

    /// <summary>Screen place, and the distance towards the viewer in z.</summary>
    public Vector3 Project(Vector3 point)
    {
        var seen = Vector3.Transform(point - Centre, turn);
        // Screen y grows downward, hence the minus. With Scale 100 and Middle (50, 80), a point
        // seen at (0.2, 0.3, -0.1) lands at (70, 50) with depth 0.1.
        return new(Middle.X + seen.X * Scale, Middle.Y - seen.Y * Scale, -seen.Z);
    }
}

/// <summary>A jointed doll, good enough to judge a movement: left limbs are warm, right ones cool.</summary>
static class Mannequin
{
    /// <summary>
    /// From and To are joint indices and the radii are metres. Lengthen moves the far end, in the
    /// axes of the To joint, for parts that reach beyond the last joint.
    /// </summary>
    readonly record struct Piece(int From, int To, float StartRadius, float EndRadius, SKColor Colour, Vector3 Lengthen = default);

    static readonly SKColor Skin = new(0xF3C9A8), Trunk = new(0x5B6B8C), Warm = new(0xE07A4F), Cool = new(0x3F9BA6), Hair = new(0x4A3A48);
    /// <summary>
    /// Must stay below the colours: static fields are initialised in the order of the text, and
    /// Build copies the colours into the pieces.
    /// </summary>
    static readonly Piece[] Pieces = [.. Build()];

    static IEnumerable<Piece> Build()
    {
        yield return Between("Hips", "Spine1", .125f, .115f, Trunk);
        yield return Between("Spine1", "Spine3", .115f, .135f, Trunk);
        yield return Between("Spine3", "Neck", .125f, .06f, Trunk);
        yield return Between("Neck", "Head", .048f, .05f, Skin);
        for (int side = 0; side < 2; side++)
        {
            string name = Figure.Sides[side];
            var colour = side == 0 ? Warm : Cool;
            yield return Between(name + "Shoulder", name + "Arm", .07f, .062f, Trunk);
            yield return Between(name + "Arm", name + "ForeArm", .055f, .042f, colour);
            yield return Between(name + "ForeArm", name + "Hand", .040f, .028f, Skin);
            yield return Between("Hips", name + "UpLeg", .11f, .095f, Trunk);
            yield return Between(name + "UpLeg", name + "Leg", .088f, .056f, colour);
            yield return Between(name + "Leg", name + "Foot", .056f, .040f, colour);
            yield return Between(name + "Foot", name + "ToeBase", .045f, .040f, Trunk);
            // No joint is used beyond the toe base, so this piece starts and ends there and
            // Lengthen carries it 7.5 cm ahead.
            yield return new(Skeleton.IndexOf(name + "ToeBase"), Skeleton.IndexOf(name + "ToeBase"), .038f, .026f, Trunk, new(0, -.004f, .075f));
            foreach (string finger in Skeleton.Fingers)
            {
                yield return Between(name + "Hand", $"{name}Hand{finger}1", .022f, .013f, Skin);
                // The last of three links ends at a bone with another name: 1 to 2, 2 to 3, then 3
                // to "4_end".
                for (int joint = 1; joint < 4; joint++)
                    yield return Between($"{name}Hand{finger}{joint}", $"{name}Hand{finger}{joint + 1}{(joint == 3 ? "_end" : "")}", .010f, .008f, Skin);
            }
        }
    }

    static Piece Between(string from, string to, float start, float end, SKColor colour) =>
        new(Skeleton.IndexOf(from), Skeleton.IndexOf(to), start, end, colour);

    public static void Draw(SKCanvas canvas, View view, SkeletonPose pose, (float Closed, float Open) face)
    {
        var (joints, turns) = pose.World();
        using var paint = new SKPaint { IsAntialias = true };
        DrawShadow(canvas, view, joints, paint);
        var strokes = new List<(float Depth, Action Draw)>();
        foreach (var piece in Pieces)
        {
            Vector3 a = joints[piece.From], b = joints[piece.To] + Vector3.Transform(piece.Lengthen, turns[piece.To]);
            Vector3 start = view.Project(a), end = view.Project(b);
            // A piece is sorted by the mean depth of its two ends. The strokes share one paint,
            // which works because they run one after the other and set its colour themselves.
            strokes.Add(((start.Z + end.Z) / 2, () => Capsule(canvas, paint, start, end, piece.StartRadius * view.Scale,
                piece.EndRadius * view.Scale, piece.Colour)));
        }
        int head = Skeleton.IndexOf("Head");
        // The head is sorted as one stroke, by a point 8 cm above its joint; DrawHead settles the
        // order of its parts.
        strokes.Add((view.Project(joints[head] + Vector3.Transform(new(0, .08f, 0), turns[head])).Z,
            () => DrawHead(canvas, paint, view, joints[head], turns[head], face)));
        // Greater depth is nearer to the viewer, so ascending order lets near limbs cover far
        // ones.
        foreach (var (_, draw) in strokes.OrderBy(s => s.Depth)) draw();
    }

    static void DrawShadow(SKCanvas canvas, View view, Vector3[] joints, SKPaint paint)
    {
        paint.Color = new(0x28202840);
        foreach (var piece in Pieces)
        {
            // Setting y to 0 drops the middle of the piece onto the floor. The ovals are
            // translucent and add up where pieces overlap.
            var at = view.Project((joints[piece.From] + joints[piece.To]) / 2 * new Vector3(1, 0, 1));
            float radius = piece.StartRadius * view.Scale * 1.3f;
            canvas.DrawOval(at.X, at.Y, radius, radius * .25f, paint);
        }
    }

    static void Capsule(SKCanvas canvas, SKPaint paint, Vector3 a, Vector3 b, float first, float second, SKColor colour)
    {
        var line = new Vector2(b.X - a.X, b.Y - a.Y);
        // Ends that fall on one pixel, as for the nose and the ball of hair, have no direction;
        // normalising a zero vector would give NaN.
        var aside = line.Length() < .01f ? Vector2.UnitX : Vector2.Normalize(new(-line.Y, line.X));
        Shape(first + 1, second + 1, Darker(colour, .55f));
        Shape(first, second, colour);
        // Light from the upper left.
        var light = new Vector2(-.3f, -.35f);
        // Shape reads a and b when it is called, so moving them here shifts only the highlight.
        // For a radius of 10 it moves by (-3, -3.5) and shrinks to 4.5; it reaches 9.1 from the
        // old centre and stays inside.
        a += new Vector3(light * first, 0);
        b += new Vector3(light * second, 0);
        Shape(first * .45f, second * .45f, Lighter(colour, .22f));

        void Shape(float start, float end, SKColor fill)
        {
            paint.Color = fill;
            using var builder = new SKPathBuilder();
            // The quad joins the two end circles across the line, with its own half-width at
            // either end.
            builder.AddPoly([Point(a, start), Point(b, end), Point(b, -end), Point(a, -start)], true);
            using var path = builder.Detach();
            canvas.DrawPath(path, paint);
            canvas.DrawCircle(a.X, a.Y, start, paint);
            canvas.DrawCircle(b.X, b.Y, end, paint);
        }

        SKPoint Point(Vector3 at, float radius) => new(at.X + aside.X * radius, at.Y + aside.Y * radius);
    }

    static void DrawHead(SKCanvas canvas, SKPaint paint, View view, Vector3 joint, Quaternion turn, (float Closed, float Open) face)
    {
        Vector3 At(float x, float y, float z) => view.Project(joint + Vector3.Transform(new(x, y, z), turn));
        Vector3 skull = At(0, .10f, -.005f), jaw = At(0, .03f, .035f), hair = At(0, .125f, -.03f), nose = At(0, .055f, .115f);
        // The nose nearer than the skull's middle means that the face is seen. Then hair goes
        // behind the skin; from the back it covers the skin and the features are left out.
        bool facing = nose.Z > skull.Z;
        if (facing) Capsule(canvas, paint, hair, hair, .108f * view.Scale, .108f * view.Scale, Hair);
        Capsule(canvas, paint, skull, jaw, .095f * view.Scale, .06f * view.Scale, Skin);
        if (!facing) Capsule(canvas, paint, hair, hair, .108f * view.Scale, .108f * view.Scale, Hair);
        if (!facing) return;
        paint.Color = new(0xFF3A2A30);
        foreach (float side in (float[])[-.04f, .04f])
        {
            var eye = At(side, .075f, .092f);
            // In a side view the far eye lies behind the skull's middle and is skipped. A fully
            // closed eye keeps 15 percent of its height, a thin line.
            if (eye.Z > skull.Z) canvas.DrawOval(eye.X, eye.Y, .014f * view.Scale, .02f * view.Scale * (1 - .85f * face.Closed), paint);
        }
        var mouth = At(0, .022f, .09f);
        // Half the mouth's height runs from 4 mm when shut to 18 mm when fully open, which makes
        // it round.
        canvas.DrawOval(mouth.X, mouth.Y, .018f * view.Scale, (.004f + .014f * face.Open) * view.Scale, paint);
        Capsule(canvas, paint, nose, nose, .01f * view.Scale, .01f * view.Scale, Skin);
        Capsule(canvas, paint, At(-.06f, .165f, .05f), At(.06f, .165f, .05f), .032f * view.Scale, .032f * view.Scale, Hair);
    }

    static SKColor Darker(SKColor c, float by) => new((byte)(c.Red * by), (byte)(c.Green * by), (byte)(c.Blue * by));

    static SKColor Lighter(SKColor c, float by) => new(Up(c.Red, by), Up(c.Green, by), Up(c.Blue, by));

    /// <summary>
    /// Moves a channel part of the way to 255, so it can't overflow while by is at most 1: 200 by
    /// 0.22 gives 212.
    /// </summary>
    static byte Up(byte value, float by) => (byte)(value + (255 - value) * by);
}
