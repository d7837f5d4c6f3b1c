using static Content.Motions.Geometry;

namespace Content.Motions;

/// <summary>Hips, spine, neck and head.</summary>
static class Trunk
{
    public static void Place(Body body, Moment moment, ReadOnlySpan<float> root)
    {
        body.Hips = new(root[0], root[1], root[2]);
        var correction = new Vector3(root[3], root[4], root[5]);
        float angle = correction.Length();
        var turn = angle < 1e-6f ? Quaternion.Identity : Quaternion.CreateFromAxisAngle(correction / angle, angle);
        body.HipsTurn = Quaternion.Normalize(turn * moment.Hips);
        var (position, total) = (body.Hips, body.HipsTurn);
        for (int i = 0; i < 4; i++)
        {
            position += Vector3.Transform(Figure.Spine[i], total);
            total = Quaternion.Normalize(total * moment.Spine[i]);
            (body.Spine[i], body.SpineTurn[i]) = (position, total);
        }
        PlaceHead(body, moment);
    }

    /// <summary>The head takes back half of the trunk's lean, so that the eyes stay level.</summary>
    static void PlaceHead(Body body, Moment moment)
    {
        var chest = body.Chest;
        Vector3 up = Vector3.Transform(Vector3.UnitY, chest), ahead = Vector3.Transform(Vector3.UnitZ, chest);
        float pitch = MathF.Atan2(-ahead.Y, up.Y) / Degree;
        float level = -Math.Clamp(pitch, -70, 70) * .45f * Math.Clamp(up.Y * 2, 0, 1);
        // Lying on the back with the legs up, the chin comes to the chest.
        if (up.Y < 0 && ahead.Y > 0) level = Math.Clamp(-(pitch + 90), 0, 55);
        float nod = moment.Nod + level;
        body.Neck = body.Spine[3] + Vector3.Transform(Figure.Neck, chest);
        body.NeckTurn = Quaternion.Normalize(chest * Part(.4f, .45f));
        body.Head = body.Neck + Vector3.Transform(Figure.Head, body.NeckTurn);
        body.HeadTurn = Quaternion.Normalize(body.NeckTurn * Part(.6f, .55f));

        Quaternion Part(float look, float bow) => About(Vector3.UnitY, moment.Look * look) * About(Vector3.UnitX, nod * bow)
            * About(Vector3.UnitZ, -moment.Tilt * .5f);
    }
}
