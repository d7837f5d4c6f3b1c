/*
 * Supplies pupil offsets to EyeLookNew.Apply, which picks a provider by its mode. EyeLookAtTarget
 * turns the target's direction into a single offset and then limits it for each eye apart, while
 * EyeLookOverride passes on two offsets set on the owner. Both end in BuildLookAtTargetUVs, which
 * writes into the caller's arrays and puts the highlights to rest.
 */
namespace Tavit;

/// <summary>Aims both pupils at the eye look's target, at once.</summary>
public sealed class EyeLookAtTarget(EyeLookNew owner) : EyeLookNew.IEyeLookProvider
{
    Vector2[] actualEyeUVs = [];

    public void ComputeUVs(EyeLookData eyeLookData, Vector4[] eyeOffsets, Vector4[] eyeHighlightRotations, Vector4[] eyeHighlightOffsets)
    {
        var wanted = ComputeTargetUVs(eyeLookData);
        int count = owner.EyeMaterials.Count;
        if (actualEyeUVs.Length != count) actualEyeUVs = new Vector2[count];
        for (int i = 0; i < count; i++)
        {
            bool isLeft = owner.EyeMaterials[i].Side == EyeLookNew.EyeSide.Left;
            // The right eye's range is the left's, negated and swapped: uMin -0.1 and uMax 0.05
            // allow it -0.05 to 0.1.
            actualEyeUVs[i] = Vector2.Clamp(wanted, new(isLeft ? eyeLookData.uMin : -eyeLookData.uMax, eyeLookData.vMin),
                new(isLeft ? eyeLookData.uMax : -eyeLookData.uMin, eyeLookData.vMax));
        }
        EyeLookNew.BuildLookAtTargetUVs(actualEyeUVs, eyeOffsets, eyeHighlightRotations, eyeHighlightOffsets);
    }

    /// <summary>Before the eyes' limits. Zero when the target is too far away or too far to the side.</summary>
    public Vector2 ComputeTargetUVs(EyeLookData eyeLookData)
    {
        var pivot = owner.selfEyePivot.Alive() ?? owner.Transform;
        var way = owner.lookAtTargetPosition - pivot.Position;
        var direction = way.Normal();
        // The dot is the cosine of the angle off the pivot's forward, so a limit of 0 rejects what
        // lies behind.
        if (way.LengthSquared() > owner.lookAtTargetRange * owner.lookAtTargetRange
            || Vector3.Dot(direction, pivot.Forward) < owner.lookAtTargetAngleDot) return default;
        // With a sidePivotScale of -0.2, a target 30 degrees to the right gives -0.2 * 0.5 = -0.1.
        return new(eyeLookData.sidePivotScale * Vector3.Dot(direction, pivot.Right), eyeLookData.upPivotScale * Vector3.Dot(direction, pivot.Up));
    }

    /// <summary>Remembers where the eyes look while something else moves them.</summary>
    public void OverrideLookUVs(Vector4[] eyeOffsets)
    {
        if (actualEyeUVs.Length != eyeOffsets.Length) actualEyeUVs = new Vector2[eyeOffsets.Length];
        for (int i = 0; i < eyeOffsets.Length; i++) actualEyeUVs[i] = new(eyeOffsets[i].X, eyeOffsets[i].Y);
    }
}

/// <summary>Gives both pupils the eye look's fixed offsets.</summary>
public sealed class EyeLookOverride(EyeLookNew owner) : EyeLookNew.IEyeLookProvider
{
    readonly Vector2[] eyeUVs = new Vector2[2];

    public void ComputeUVs(EyeLookData eyeLookData, Vector4[] eyeOffsets, Vector4[] eyeHighlightRotations, Vector4[] eyeHighlightOffsets)
    {
        (eyeUVs[0], eyeUVs[1]) = (owner.overrideLeftEyeUVs, owner.overrideRightEyeUVs);
        // Unlike a look at a target, these offsets aren't limited by eyeLookData.
        EyeLookNew.BuildLookAtTargetUVs(eyeUVs, eyeOffsets, eyeHighlightRotations, eyeHighlightOffsets);
    }
}
