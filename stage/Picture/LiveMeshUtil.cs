namespace DALU2.Live;

/// <summary>
/// Lets a texture lie on a quad of any shape as if it were seen in perspective, without a bend along the diagonal: the third coordinate is
/// a weight by which the shader divides the others.
/// </summary>
public static class LiveMeshUtil
{
    /// <summary>For a parallel lower and upper edge: only u is weighted.</summary>
    public static void ComputeTrapezoidUV(float bottomLength, float topLength,
        ref Vector3 bottomLeftUV, ref Vector3 bottomRightUV, ref Vector3 topLeftUV, ref Vector3 topRightUV)
    {
        (bottomLength, topLength) = (MathF.Max(bottomLength, .0001f), MathF.Max(topLength, .0001f));
        float bottom = bottomLength / topLength + 1, top = topLength / bottomLength + 1;
        Weigh(ref bottomLeftUV, bottom);
        Weigh(ref bottomRightUV, bottom);
        Weigh(ref topLeftUV, top);
        Weigh(ref topRightUV, top);

        static void Weigh(ref Vector3 uv, float weight) => uv = new(uv.X * weight, uv.Y, weight);
    }

    /// <summary>Weights follow from where the diagonals meet.</summary>
    public static void ComputeQuadrilateralUV(ref Vector3 bottomLeftUV, ref Vector3 bottomRightUV, ref Vector3 topLeftUV, ref Vector3 topRightUV,
        Vector3 bottomLeftVertex, Vector3 bottomRightVertex, Vector3 topLeftVertex, Vector3 topRightVertex)
    {
        Vector3 rising = topRightVertex - bottomLeftVertex, falling = topLeftVertex - bottomRightVertex, between = bottomLeftVertex - bottomRightVertex;
        float along = Vector3.Dot(rising, falling), risingSquare = rising.LengthSquared(), fallingSquare = falling.LengthSquared();
        float offRising = Vector3.Dot(rising, between), offFalling = Vector3.Dot(falling, between);
        float scale = risingSquare * fallingSquare - along * along;
        float risingShare = (along * offFalling - fallingSquare * offRising) / scale, fallingShare = (risingSquare * offFalling - along * offRising) / scale;
        Weigh(ref bottomLeftUV, 1 / (1 - risingShare));
        Weigh(ref topRightUV, 1 / risingShare);
        Weigh(ref bottomRightUV, 1 / (1 - fallingShare));
        Weigh(ref topLeftUV, 1 / fallingShare);

        static void Weigh(ref Vector3 uv, float weight) => uv = new(uv.X * weight, uv.Y * weight, weight);
    }
}
