namespace DALU2.Live;

public static class LiveColorUtil
{
    /// <summary>Factors for long, middle and short waves that make a light of this colour white.</summary>
    public static Vector3 ComputeColorBalance(float temperature, float tint)
    {
        float t1 = temperature / 60, t2 = tint / 60;
        float x = .31271f - t1 * (t1 < 0 ? .1f : .05f), y = StandardIlluminantY(x) + t2 * .05f;
        return new Vector3(.949237f, 1.03542f, 1.08728f) / CIExyToLMS(x, y);
    }

    public static float StandardIlluminantY(float x) => 2.87f * x - 3 * x * x - .27509508f;

    public static Vector3 CIExyToLMS(float x, float y)
    {
        float wideX = x / y, wideZ = (1 - x - y) / y;
        return new(.7328f * wideX + .4296f - .1624f * wideZ, -.7036f * wideX + 1.6975f + .0061f * wideZ,
            .0030f * wideX + .0136f + .9834f * wideZ);
    }

    public static Color PremultiplyAlpha(Color linearColor) =>
        new(linearColor.R * linearColor.A, linearColor.G * linearColor.A, linearColor.B * linearColor.A, linearColor.A);
}
