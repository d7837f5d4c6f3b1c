using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Content.Music;

/// <summary>Two poles that stay stable while they are swept. Lanes are independent channels, each with its own frequency if need be.</summary>
public struct SweptFilter
{
    Vector256<float> a1, a2, a3, damping, first, second;

    public void Tune(float hertz, float q)
    {
        var (b1, b2, b3, d) = Coefficients(hertz, q);
        (a1, a2, a3, damping) = (Vector256.Create(b1), Vector256.Create(b2), Vector256.Create(b3), Vector256.Create(d));
    }

    public void Tune(int lane, float hertz, float q)
    {
        var (b1, b2, b3, d) = Coefficients(hertz, q);
        (a1, a2, a3, damping) = (a1.WithElement(lane, b1), a2.WithElement(lane, b2), a3.WithElement(lane, b3), damping.WithElement(lane, d));
    }

    static (float, float, float, float) Coefficients(float hertz, float q)
    {
        float g = MathF.Tan(MathF.PI * Math.Clamp(hertz, 20, 18000) / Tone.Rate), damping = 1 / q;
        float a1 = 1 / (1 + g * (g + damping));
        return (a1, g * a1, g * g * a1, damping);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public Vector256<float> LowPass(Vector256<float> x) => Run(x).Low;

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public Vector256<float> BandPass(Vector256<float> x) => Run(x).Band * damping;

    public float LowPass(float x) => LowPass(Vector256.CreateScalar(x)).ToScalar();

    public float BandPass(float x) => BandPass(Vector256.CreateScalar(x)).ToScalar();

    public float HighPass(float x)
    {
        var input = Vector256.CreateScalar(x);
        var (band, low) = Run(input);
        return (input - damping * band - low).ToScalar();
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    (Vector256<float> Band, Vector256<float> Low) Run(Vector256<float> x)
    {
        var rest = x - second;
        var band = a1 * first + a2 * rest;
        var low = second + a2 * first + a3 * rest;
        first = band + band - first;
        second = low + low - second;
        return (band, low);
    }
}
