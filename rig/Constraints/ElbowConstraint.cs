namespace Tavit;

/// <summary>Turns a helper bone so that it points out of the elbow, halfway between upper arm and forearm.</summary>
public sealed class ElbowConstraint
{
    [Authored] public Transform? arm, forearm, hand, elbowBone;
    [Authored] public bool flipAxes;

    /// <summary>A constraint that turned the helper until now is switched off.</summary>
    public static ElbowConstraint CreateFromBoneNames(SceneObject rootObject, string armName, string forearmName, string handName, string elbowBoneName,
        bool shouldFlipAxes)
    {
        var elbow = rootObject.FindChildByName(elbowBoneName);
        if (elbow?.Object.Get<RotationConstraint>() is { } other) other.Enabled = false;
        return new()
        {
            arm = rootObject.FindChildByName(armName), forearm = rootObject.FindChildByName(forearmName), hand = rootObject.FindChildByName(handName),
            elbowBone = elbow, flipAxes = shouldFlipAxes,
        };
    }

    public void Apply()
    {
        if (arm.Alive() == null || forearm.Alive() == null || hand.Alive() == null || elbowBone.Alive() == null) return;
        Vector3 upper = (forearm!.Position - arm!.Position).Normal(), lower = (hand!.Position - forearm.Position).Normal();
        var bend = (lower - upper).Normal();
        var up = Vector3.Cross(bend, upper);
        if (up.LengthSquared() < 1e-8f) up = arm.Up + hand.Up;
        // A straight arm has no bend to point along.
        if (bend != default) elbowBone!.Rotation = Turn.Look(bend, flipAxes ? -up : up);
    }

    /// <summary>For skeletons whose helper doesn't point outwards: it is turned halfway between upper arm and forearm.</summary>
    public void ApplyOld()
    {
        if (arm.Alive() == null || forearm.Alive() == null || hand.Alive() == null || elbowBone.Alive() == null) return;
        elbowBone!.Rotation = Quaternion.Slerp(arm!.Rotation, forearm!.Rotation, .5f);
    }
}
