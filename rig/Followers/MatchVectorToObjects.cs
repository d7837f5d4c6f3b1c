namespace Tavit;

/// <summary>Its y axis points as one object lies from another.</summary>
public sealed class MatchVectorToObjects : Follower
{
    [Authored] public Transform? object1, object2;

    Vector3 originalPosition;

    protected override void OnStarted() => originalPosition = Transform.LocalPosition;

    public override void Apply()
    {
        if (object1.Alive() == null || object2.Alive() == null) return;
        var along = (object2!.Position - object1!.Position).Normal();
        var forward = Vector3.Cross(Transform.Right, along).Normal();
        if (forward != default) Transform.Rotation = Turn.Look(forward, along);
        Transform.LocalPosition = originalPosition;
    }
}
