using System.Globalization;

namespace Engine;

/// <summary>A colour as seen on screen (gamma); parts may exceed 1. It becomes linear on its way to the graphics card.</summary>
public readonly record struct Color(float R, float G, float B, float A = 1)
{
    public static readonly Color White = new(1, 1, 1), Black = new(0, 0, 0), Clear = new(0, 0, 0, 0);

    public Vector4 Vector => new(R, G, B, A);

    public Color WithAlpha(float alpha) => this with { A = alpha };

    /// <summary>One colour seen through another.</summary>
    public Color Times(Color other) => FromVector(Vector * other.Vector);

    /// <summary>All four parts, also the alpha.</summary>
    public Color Times(float factor) => FromVector(Vector * factor);

    public static Color Lerp(Color a, Color b, float share) => FromVector(Vector4.Lerp(a.Vector, b.Vector, share));

    public static Color FromVector(Vector4 v) => new(v.X, v.Y, v.Z, v.W);

    /// <summary>"RRGGBB" or "RRGGBBAA", with or without "#".</summary>
    /// <exception cref="FormatException">The text is no colour.</exception>
    public static Color Parse(string text)
    {
        var digits = text.AsSpan().TrimStart('#');
        if (digits.Length is not (6 or 8) || !uint.TryParse(digits, NumberStyles.HexNumber, CultureInfo.InvariantCulture, out uint value))
            throw new FormatException($"\"{text}\" is no colour; write it as \"FFE11F\".");
        if (digits.Length == 6) value = value << 8 | 0xFF;
        return new((value >> 24) / 255f, (value >> 16 & 255) / 255f, (value >> 8 & 255) / 255f, (value & 255) / 255f);
    }

    /// <summary>Four bytes for a vertex, red lowest.</summary>
    public uint Packed => Byte(R) | Byte(G) << 8 | Byte(B) << 16 | Byte(A) << 24;

    public Color ToLinear() => new(ToLinear(R), ToLinear(G), ToLinear(B), A);

    public Color ToGamma() => new(ToGamma(R), ToGamma(G), ToGamma(B), A);

    /// <summary>One part from screen to light, also above 1.</summary>
    public static float ToLinear(float value) => value <= .04045f ? value / 12.92f : MathF.Pow((value + .055f) / 1.055f, 2.4f);

    public static float ToGamma(float value) => value <= .0031308f ? value * 12.92f : 1.055f * MathF.Pow(value, 1 / 2.4f) - .055f;

    static uint Byte(float value) => (uint)(Math.Clamp(value, 0, 1) * 255 + .5f);
}
