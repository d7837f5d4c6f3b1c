namespace Tavit;

/// <summary>Lifts the hips by the height of the heels. The animation has to write the hips in every frame.</summary>
public sealed class HeelLifter : Follower
{
    [Authored] public bool IsActivated { get; set; }

    [Authored] public float Offset { get; set; } = .05f;

    [Authored] public Transform? HipBone { get; set; }

    public override void Apply()
    {
        if (IsActivated && HipBone.Alive() != null) HipBone!.Position += new Vector3(0, Offset, 0);
    }

    /// <summary>Lifts an object for good, by a new one between it and its parent.</summary>
    /// <remarks>Animations name objects by their paths, so animators above have to be bound anew.</remarks>
    public static SceneObject BuildOffsetParent(SceneObject targetObject, float offset)
    {
        var between = new SceneObject(targetObject.Name + " Offset", targetObject.Transform.Parent);
        targetObject.Transform.SetParent(between.Transform);
        between.Transform.LocalPosition = new(0, offset, 0);
        return between;
    }

    public SceneObject BuildOffsetParent(SceneObject targetObject) => BuildOffsetParent(targetObject, Offset);
}
