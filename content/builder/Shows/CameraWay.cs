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

    /// <summary>The narrower a portrait becomes, the more of it belongs to the face.</summary>
    /// <param name="width">1 leaves it as wide as it is.</param>
    /// <param name="aside">Metres from the face to the picture's middle.</param>
    public CameraWay Narrow(float width, float aside)
    {
        Vector3 aim = new(FirstAim.X + aside, float.Lerp(FaceHeight, FirstAim.Y, width), FirstAim.Z);
        float half = MathF.Atan(MathF.Tan(float.DegreesToRadians(Lens / 2)) * width);
        return this with { FirstAim = aim, LastAim = aim, Lens = float.RadiansToDegrees(half) * 2 };
    }
}
