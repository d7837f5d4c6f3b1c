namespace Engine;

/// <summary>The part of a camera's picture in which some things appear, from (0, 0) in its lower left corner to (1, 1).</summary>
public struct PictureArea()
{
    Vector2 lowest = Vector2.One, highest = Vector2.Zero;

    public readonly Rect Rect
    {
        get
        {
            // Outlines and the like stand out a little.
            var margin = new Vector2(.01f);
            Vector2 from = Vector2.Clamp(lowest - margin, Vector2.Zero, Vector2.One), to = Vector2.Clamp(highest + margin, from, Vector2.One);
            return Rect.FromEdges(from.X, from.Y, to.X, to.Y);
        }
    }

    /// <param name="toPicture">The camera's view and projection.</param>
    public void Add(Bounds box, in Matrix4x4 toPicture)
    {
        for (int i = 0; i < 8; i++)
        {
            var corner = new Vector3((i & 1) == 0 ? box.Min.X : box.Max.X, (i & 2) == 0 ? box.Min.Y : box.Max.Y, (i & 4) == 0 ? box.Min.Z : box.Max.Z);
            var place = Vector4.Transform(corner, toPicture);
            // What reaches behind the viewer may appear anywhere.
            if (place.W <= 0) (lowest, highest) = (Vector2.Zero, Vector2.One);
            else
            {
                var at = new Vector2(place.X, place.Y) / (2 * place.W) + new Vector2(.5f);
                (lowest, highest) = (Vector2.Min(lowest, at), Vector2.Max(highest, at));
            }
        }
    }
}
