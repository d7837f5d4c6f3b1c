namespace Tavit;

/// <summary>Keeps helper bones on the line from shoulder to elbow, so that sleeves don't wring.</summary>
public sealed class UpperArmTwistBones : Follower
{
    public enum Axis { X, Y, Z }

    public enum ArmSide { Left, Right }

    public sealed class TwistBones
    {
        [Authored] public Transform? upperArmBone, forearmBone;
        [Authored] public Transform[] twistBones = [];
        /// <summary>How these bones were drawn.</summary>
        [Authored] public Axis upAxis;
    }

    [Authored] public TwistBones leftArmTwistBones = new(), rightArmTwistBones = new();

    public override void Apply()
    {
        OrientTwistBones(leftArmTwistBones, ArmSide.Left);
        OrientTwistBones(rightArmTwistBones, ArmSide.Right);
    }

    public static void OrientTwistBones(TwistBones armTwistBones, ArmSide armSide)
    {
        if (armTwistBones.upperArmBone.Alive() is not { } arm || armTwistBones.forearmBone.Alive() is not { } forearm) return;
        var along = (forearm.Position - arm.Position).Normal();
        float side = armSide == ArmSide.Left ? 90 : -90;
        var turn = Turn.Look(along, arm.Forward) * armTwistBones.upAxis switch
        {
            Axis.X => Turn.About(Vector3.UnitY, side) * Turn.About(Vector3.UnitX, -90),
            Axis.Y => Turn.About(Vector3.UnitX, side) * (armSide == ArmSide.Left ? Turn.About(Vector3.UnitY, 180) : Quaternion.Identity),
            _ => Quaternion.Identity,
        };
        foreach (var bone in armTwistBones.twistBones)
            if (bone.Alive() != null) bone.SetPlace(arm.Position + along * Vector3.Distance(bone.Position, arm.Position), turn);
    }
}
