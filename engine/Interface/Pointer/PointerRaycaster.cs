namespace Engine;

/// <summary>
/// Lets the pointer reach what this object's <see cref="Camera"/> shows, where the interface is empty. The camera's picture fills the canvas.
/// </summary>
public sealed class PointerRaycaster : Component
{
    static readonly List<PointerRaycaster> Present = [];

    /// <summary>A mask of the layers whose colliders count.</summary>
    [Authored] public uint EventMask { get; set; } = Layers.All;

    protected internal override void OnEnabled() => Present.Add(this);

    protected internal override void OnDisabled() => Present.Remove(this);

    /// <param name="point">In interface units.</param>
    internal static SceneObject? Find(Vector2 point)
    {
        for (int i = Present.Count - 1; i >= 0; i--)
        {
            var (caster, place) = (Present[i], new Vector3(point.X / Canvas.Width + .5f, point.Y / Canvas.Height + .5f, 1));
            if (caster.Object.Get<Camera>() is not { IsActive: true } camera) continue;
            Vector3 near = camera.ToWorld(place), far = camera.ToWorld(place with { Z = 2 });
            if (Collider.Meet(near, far - near, caster.EventMask) is { } met) return met.Object;
        }
        return null;
    }
}
