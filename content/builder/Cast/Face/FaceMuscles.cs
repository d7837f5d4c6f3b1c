using static Content.Cast.Sdf;

namespace Content.Cast;

/// <summary>Moves the skin of the face: the chin drops with the mouth, the cheeks rise with a smile.</summary>
static class FaceMuscles
{
    const float JawDrop = .95f;

    public static Vector3 Offset(Vector3 p, Expression now)
    {
        float jaw = now.Jaw * Ramp(5.4f, 1.8f, p.Y) * Ramp(-2.2f, 1.5f, p.Z) * Ramp(-3.5f, -.4f, p.Y);
        float cheek = now.Cheeks * Bell(MathF.Abs(p.X) - 4.6f, 1.5f) * Bell(p.Y - 6.4f, 1.3f) * Ramp(1, 5, p.Z);
        return jaw < 1e-4f && cheek < 1e-4f ? default : new(0, -JawDrop * jaw + .10f * cheek, -.25f * jaw + .22f * cheek);
    }
}
