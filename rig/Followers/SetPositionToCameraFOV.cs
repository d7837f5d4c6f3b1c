namespace Tavit;

/// <summary>Animations can only move things: this one's way to the side is a camera's angle of view.</summary>
public sealed class SetPositionToCameraFOV : Follower
{
    /// <summary>The nearest above, unless set.</summary>
    [Authored] public Camera? targetCamera;
    /// <summary>Degrees per metre.</summary>
    [Authored] public float multiplier = -100;

    protected override void OnStarted()
    {
        for (var above = Transform; above != null && targetCamera.Alive() == null; above = above.Parent) targetCamera = above.Object.Get<Camera>();
    }

    public override void Apply()
    {
        if (targetCamera.Alive() != null) targetCamera!.FieldOfView = MathF.Max(MathF.Abs(multiplier * Transform.LocalPosition.X), 1);
    }
}
