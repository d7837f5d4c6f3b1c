namespace Tavit;

/// <summary>
/// Angles as the modelling tool counts them: about x, then y, then z, in a space that mirrors ours in x, so that turns about y and z have
/// the other sign.
/// </summary>
public static class AuthoringEulerAngles
{
    public static Vector3 QuaternionToAuthoringEuler(Quaternion rotation)
    {
        var (x, y, z, w) = (rotation.X, rotation.Y, rotation.Z, rotation.W);
        float sine = 2 * (w * y - x * z);
        // At a right angle, x and z turn about the same axis: x takes it all.
        if (MathF.Abs(sine) > .999999f)
            return new(DrivenKey.ClampDegrees(float.RadiansToDegrees(2 * MathF.Atan2(x, w))), MathF.CopySign(90, -sine), 0);
        float aboutX = MathF.Atan2(2 * (y * z + w * x), w * w - x * x - y * y + z * z), aboutY = MathF.Asin(sine);
        float aboutZ = MathF.Atan2(2 * (x * y + w * z), w * w + x * x - y * y - z * z);
        return new(float.RadiansToDegrees(aboutX), -float.RadiansToDegrees(aboutY), -float.RadiansToDegrees(aboutZ));
    }

    /// <param name="authoringJointOrient">Angles that the joint has at rest; they don't count.</param>
    public static Vector3 QuaternionToAuthoringEuler(Quaternion rotation, Vector3 authoringJointOrient) =>
        QuaternionToAuthoringEuler(rotation) - authoringJointOrient;

    public static Quaternion AuthoringEulerToQuaternion(Vector3 authoringEulerAngles) =>
        Turn.About(Vector3.UnitZ, -authoringEulerAngles.Z)
        * Turn.About(Vector3.UnitY, -authoringEulerAngles.Y)
        * Turn.About(Vector3.UnitX, authoringEulerAngles.X);

    public static Quaternion AuthoringEulerToQuaternion(Vector3 authoringEuler, Vector3 authoringJointOrient) =>
        AuthoringEulerToQuaternion(authoringEuler + authoringJointOrient);

    public static Vector3 EngineToAuthoringEuler(Vector3 engineAngles) => QuaternionToAuthoringEuler(Turn.FromAngles(engineAngles));
}

/// <summary>Directions of the modelling tool, which mirrors our x.</summary>
public static class AuthoringAxisConversion
{
    public static Quaternion LookAtAuthoringAxes(Vector3 authoringForward, Vector3 authoringUp) =>
        Turn.Look(authoringForward with { X = -authoringForward.X }, authoringUp with { X = -authoringUp.X });
}
