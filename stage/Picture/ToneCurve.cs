namespace DALU2.Live;

/// <summary>
/// The response of film: a toe for the shadows, a straight middle and a shoulder for the lights, each a power curve that joins its
/// neighbour without a bend.
/// </summary>
sealed class ToneCurve
{
    static readonly PropertyId Curve = "_CustomToneCurve";
    static readonly (PropertyId A, PropertyId B)[] Names =
        [("_ToeSegmentA", "_ToeSegmentB"), ("_MidSegmentA", "_MidSegmentB"), ("_ShoSegmentA", "_ShoSegmentB")];

    /// <summary>y = exp(LnA + B · ln((x - OffsetX) · ScaleX)) · ScaleY + OffsetY</summary>
    readonly record struct Segment(float OffsetX, float OffsetY, float ScaleX, float ScaleY, float LnA, float B)
    {
        public float Evaluate(float x)
        {
            float from = (x - OffsetX) * ScaleX;
            return (from > 0 ? MathF.Exp(LnA + B * MathF.Log(from)) : 0) * ScaleY + OffsetY;
        }

        /// <summary>A power curve from the origin through a point, where it has this slope.</summary>
        public static (float LnA, float B) Through(float x, float y, float slope)
        {
            float b = slope * x / y;
            return (MathF.Log(y) - b * MathF.Log(x), b);
        }
    }

    public void Apply(ColorGradingSetting setting, Material material)
    {
        // Lengths feel even when they are bent a little; everything else is a share.
        float toeLength = MathF.Pow(Math.Clamp(setting.ToneCurveToeLength, 0, 1), 2.2f), toeStrength = Math.Clamp(setting.ToneCurveToeStrength, 0, 1);
        float shoulderLength = Math.Clamp(setting.ToneCurveShoulderLength, 1e-5f, 1), angle = Math.Clamp(setting.ToneCurveShoulderAngle, 0, 1);
        float gamma = MathF.Max(setting.ToneCurveGamma, 1e-5f), stops = MathF.Max(setting.ToneCurveShoulderStrength, 0);

        float x0 = toeLength * .5f, y0 = (1 - toeStrength) * x0, left = 1 - y0;
        float x1 = x0 + (1 - shoulderLength) * left, y1 = y0 + (1 - shoulderLength) * left;
        float white = x0 + left + MathF.Pow(2, stops) - 1;
        float overshootX = white * 2 * angle * stops, overshootY = .5f * angle * stops;
        (x0, x1, overshootX) = (x0 / white, x1 / white, overshootX / white);

        // The straight middle, bent by gamma: (slope · x + start)^gamma.
        float run = x1 - x0, slope = run < 1e-5f ? 1 : (y1 - y0) / run, start = y0 - x0 * slope;
        var middle = new Segment(-start / slope, 0, 1, 1, gamma * MathF.Log(slope), gamma);
        float toeSlope = SlopeAt(x0), shoulderSlope = SlopeAt(x1);
        (y0, y1) = (MathF.Max(1e-5f, MathF.Pow(y0, gamma)), MathF.Max(1e-5f, MathF.Pow(y1, gamma)));
        overshootY = MathF.Pow(1 + overshootY, gamma) - 1;

        var toe = Segment.Through(MathF.Max(x0, 1e-5f), y0, toeSlope);
        var shoulder = Segment.Through(1 + overshootX - x1, MathF.Max(1 + overshootY - y1, 1e-5f), shoulderSlope);
        Segment[] segments = [new(0, 0, 1, 1, toe.LnA, toe.B), middle, new(1 + overshootX, 1 + overshootY, -1, -1, shoulder.LnA, shoulder.B)];
        float scale = 1 / segments[2].Evaluate(1);

        material.Set(Curve, new Vector4(1 / white, x0, x1, 0));
        for (int i = 0; i < segments.Length; i++)
        {
            var s = segments[i];
            material.Set(Names[i].A, new Vector4(s.OffsetX, s.OffsetY * scale, s.ScaleX, s.ScaleY * scale));
            material.Set(Names[i].B, new Vector4(s.LnA, s.B, 0, 0));
        }

        float SlopeAt(float x) => gamma * slope * MathF.Pow(MathF.Max(slope * x + start, 1e-5f), gamma - 1);
    }
}
