using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Content.Music;

/// <summary>Curves that millions of samples need: quick, and the same on every processor.</summary>
public static class Waves
{
    /// <summary>Sine of an angle in turns; the error is below a millionth.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static Vector256<float> Sine(Vector256<float> turns)
    {
        var x = turns - Vector256.Round(turns);                                    // -½ to ½
        var half = Vector256.Create(.25f) - Vector256.Abs(Vector256.Abs(x) - Vector256.Create(.25f));
        x = Vector256.CopySign(half, x) * (2 * MathF.PI);                          // the quarter that looks alike
        var square = x * x;
        var curve = (square * -.00018363f + Vector256.Create(.00830629f)) * square + Vector256.Create(-.16664824f);
        return x * (curve * square + Vector256.Create(.99999660f));
    }

    public static float Sine(float turns)
    {
        float x = turns - MathF.Round(turns);
        x = MathF.CopySign(.25f - MathF.Abs(MathF.Abs(x) - .25f), x) * (2 * MathF.PI);
        float square = x * x;
        return x * (((square * -.00018363f + .00830629f) * square - .16664824f) * square + .99999660f);
    }

    /// <summary>Gentle saturation towards ±1.</summary>
    public static float Soft(float x) => x / MathF.Sqrt(1 + x * x);
}

/// <summary>
/// Saturation towards ±1 that does not whistle: it returns the mean of the curve between two samples, which for x / √(1 + x²) is a
/// plain fraction. Lanes are independent channels.
/// </summary>
public struct Saturation
{
    Vector256<float> last;
    Vector256<float> root = Vector256<float>.One;

    public Saturation() { }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public Vector256<float> Next(Vector256<float> x)
    {
        var now = Vector256.Sqrt(x * x + Vector256<float>.One);
        var result = (x + last) / (now + root);
        (last, root) = (x, now);
        return result;
    }

    /// <summary>For a single channel; do not mix with the other form.</summary>
    public float Next(float x) => Next(Vector256.CreateScalar(x)).ToScalar();
}
