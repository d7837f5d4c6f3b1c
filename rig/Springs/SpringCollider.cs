namespace Tavit;

/// <summary>Keeps the tails of <see cref="SpringBone"/>s out of a body. Its object places, turns and scales it.</summary>
public abstract class SpringCollider : Component
{
    /// <summary>It also acts on bones of others; see <see cref="SpringBoneSceneColliders"/>.</summary>
    [Authored] public bool collideWithOtherCharacters;

    public bool cachedIsEnabled;
    private protected Matrix4x4 localToWorld, worldToLocal;

    /// <summary>Whose character it belongs to; none for things of the scene.</summary>
    public SpringManager? Manager { get; set; }

    /// <param name="length">The bone's, from its head to its tail.</param>
    /// <param name="tailPosition">Changed only by a hit, like the normal.</param>
    public abstract SpringBone.CollisionStatus CheckForCollisionAndReact(Vector3 headPosition, float length, ref Vector3 tailPosition,
        float tailRadius, ref Vector3 hitNormal);

    /// <summary>Works out once a frame what all bones need.</summary>
    public virtual void CachePerFrameData()
    {
        (localToWorld, worldToLocal) = (Transform.World, Transform.WorldInverse);
        // What has shrunk to nothing has no space of its own, where every tail would seem to lie in its middle.
        cachedIsEnabled = Enabled && worldToLocal != default;
    }

    protected override void OnStarted()
    {
        if (SpringBoneSceneColliders.TryGetInstance(out var shared)) shared.RegisterCollider(this);
    }

    protected override void OnDestroyed()
    {
        if (SpringBoneSceneColliders.TryGetInstance(out var shared)) shared.UnregisterCollider(this);
    }

    /// <summary>A length as the collider's own space has it, which may be scaled.</summary>
    private protected static float ToLocalLength(in Matrix4x4 toLocal, float length) =>
        length * new Vector3(toLocal.M11, toLocal.M12, toLocal.M13).Length();

    private protected static Vector3 ToWorldDirection(in Matrix4x4 toWorld, Vector3 direction) => Vector3.TransformNormal(direction, toWorld).Normal();
}
