using Engine;

namespace DALU2.Live.Character;

/// <summary>Tips a head and the neck below it, over what the animation has set. Sits on the head.</summary>
public sealed class CharacterLookAtSolver : Component
{
    Quaternion headAtRest, neckAtRest;

    Transform Neck => Transform.Parent!;

    protected override void OnEnabled() => (headAtRest, neckAtRest) = (Transform.LocalRotation, Neck.LocalRotation);

    /// <summary>To be done before each animation step, or the head tips further in every frame whose clips leave it alone.</summary>
    public void ResetJoints() => (Transform.LocalRotation, Neck.LocalRotation) = (headAtRest, neckAtRest);

    /// <param name="degrees">Down when positive; each joint takes half.</param>
    public void Resolve(float degrees)
    {
        var half = Turn.FromAngles(degrees / 2, 0, 0);
        Neck.LocalRotation *= half;
        Transform.LocalRotation *= half;
    }
}
