namespace Tavit;

/// <summary>Looks as high as the highest leg that points forward; straight down when none does. Skirts and long shirts hang on it.</summary>
public sealed class HighLeg : Follower
{
    [Authored] public Transform? hipPivot;
    [Authored] public TransformPair[] legs = [];

    public sealed class TransformPair
    {
        [Authored] public Transform? start, end;

        public Vector3 GetDirection() => start.Alive() == null || end.Alive() == null ? default : (end!.Position - start!.Position).Normal();
    }

    public override void Apply()
    {
        if (hipPivot.Alive() == null) return;
        Vector3 forward = hipPivot!.Forward, up = hipPivot.Up;
        float height = -1;
        foreach (var leg in legs)
            if (leg.GetDirection() is var way && way != default && Vector3.Dot(forward, way) >= 0) height = MathF.Max(height, Vector3.Dot(up, way));
        float along = MathF.Sqrt(Math.Clamp(1 - height * height, 0, 1));
        Transform.Rotation = Turn.Look(up * height + forward * along, height > -.5f ? up : forward);
    }
}
