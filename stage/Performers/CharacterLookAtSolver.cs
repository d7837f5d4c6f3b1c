namespace DALU2.Live.Character;

/// <summary>Tips a head and the neck below it, over what the animation has set. Sits on the head.</summary>
public sealed class CharacterLookAtSolver : Component
{
    Quaternion headAtRest, neckAtRest;

    Transform Neck => Transform.Parent!;

    protected override void OnEnabled() => (headAtRest, neckAtRest) = (Transform.LocalRotation, Neck.LocalRotation);

    /// <summary>To be done before each animation step, or the head tips further in every frame whose clips leave it alone.</summary>
    public void ResetJoints() => (Transform.LocalRotation, Neck.LocalRotation) = (headAtRest, neckAtRest);

    /// <param name="degrees">Down when positive.</param>
    /// <param name="headShare">The neck takes the rest.</param>
    public void Resolve(float degrees, float headShare = .5f)
    {
        Neck.LocalRotation *= Turn.FromAngles(degrees * (1 - headShare), 0, 0);
        Transform.LocalRotation *= Turn.FromAngles(degrees * headShare, 0, 0);
    }

    /// <summary>How far a tall man lowers his head to a small one, who lifts his. Both angles count for each tenth of difference.</summary>
    public static float AngleBySize(float ownScale, float otherScale, float angleIfLarger, float angleIfSmaller)
    {
        float tenths = (ownScale / ((ownScale + otherScale) / 2) - 1) / .1f;
        return tenths * (tenths > 0 ? angleIfLarger : angleIfSmaller);
    }

    /// <summary>How far a look from one place to another goes down. What is right above or below leaves the head alone.</summary>
    public static float AngleTowards(Vector3 from, Vector3 to, float upLimit, float downLimit)
    {
        var way = (to - from).Normal();
        float across = new Vector2(way.X, way.Z).Length();
        if (across < 1e-6f) return 0;
        return MathF.Max(-upLimit, MathF.Min(downLimit, float.RadiansToDegrees(MathF.Atan2(-way.Y, across))));
    }
}
