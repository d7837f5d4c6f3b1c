namespace Content.Shows;

/// <summary>A camera's flight over the stage, and what it looks at.</summary>
/// <param name="Lens">Degrees from top to bottom.</param>
readonly record struct CameraWay(Vector3 From, Vector3 To, Vector3 FirstAim, Vector3 LastAim, float Lens)
{
    const float FaceHeight = 1.58f;

    /// <summary>It sets off at once and arrives slowly.</summary>
    /// <param name="rate">From 0 to 1.</param>
    public (Vector3 Place, Vector3 Aim) At(float rate)
    {
        float share = MathF.Sin(rate * MathF.PI / 2);
        return (Vector3.Lerp(From, To, share), Vector3.Lerp(FirstAim, LastAim, share));
    }

    /// <summary>The narrower it becomes, the more of the picture belongs to the face.</summary>
    /// <param name="width">1 leaves it as wide as it is.</param>
    /// <param name="shift">Metres by which it looks past what it looked at.</param>
    public CameraWay Reframe(float width, Vector3 shift)
    {
        shift.Y += (FaceHeight - FirstAim.Y) * Math.Max(1 - width, 0);
        float half = MathF.Atan(MathF.Tan(float.DegreesToRadians(Lens / 2)) * width);
        return this with { FirstAim = FirstAim + shift, LastAim = LastAim + shift, Lens = float.RadiansToDegrees(half) * 2 };
    }
}
