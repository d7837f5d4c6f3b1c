namespace Engine;

/// <summary>
/// An object's place in the tree and in space. World values follow at once when anything above moves; they are computed when asked for.
/// </summary>
public class Transform : IMortal
{
    readonly List<Transform> children = [];
    Vector3 position, scale = Vector3.One;
    Quaternion rotation = Quaternion.Identity;
    Quaternion worldRotation = Quaternion.Identity;
    Matrix4x4 world = Matrix4x4.Identity;
    bool isStale;

    public SceneObject Object { get; internal set; } = null!;

    public Transform? Parent { get; private set; }

    /// <summary>In sibling order.</summary>
    public IReadOnlyList<Transform> Children => children;

    public bool IsAlive => Object.IsAlive;

    /// <summary>Grows whenever an object comes, goes or moves anywhere below.</summary>
    public int TreeVersion { get; private set; }

    public string Name => Object.Name;

    [Authored]
    public virtual Vector3 LocalPosition
    {
        get => position;
        set
        {
            position = value;
            Moved();
        }
    }

    [Authored]
    public Quaternion LocalRotation
    {
        get => rotation;
        set
        {
            rotation = value;
            Moved();
        }
    }

    [Authored]
    public Vector3 LocalScale
    {
        get => scale;
        set
        {
            scale = value;
            Moved();
        }
    }

    /// <summary>Degrees from 0 to 360, turned about z, then x, then y.</summary>
    public Vector3 LocalAngles
    {
        get => Turn.ToAngles(rotation);
        set => LocalRotation = Turn.FromAngles(value);
    }

    public Vector3 Position
    {
        get => World.Translation;
        set => LocalPosition = Parent == null ? value : Parent.ToLocalPoint(value);
    }

    public Quaternion Rotation
    {
        get
        {
            Refresh();
            return worldRotation;
        }
        set => LocalRotation = Parent == null ? value : Quaternion.Conjugate(Parent.Rotation) * value;
    }

    public Vector3 Angles
    {
        get => Turn.ToAngles(Rotation);
        set => Rotation = Turn.FromAngles(value);
    }

    /// <summary>The product of all scales above; exact while nothing between is both turned and unevenly scaled.</summary>
    public Vector3 Scale => Parent == null ? scale : scale * Parent.Scale;

    public Vector3 Right => Vector3.Transform(Vector3.UnitX, Rotation);
    public Vector3 Up => Vector3.Transform(Vector3.UnitY, Rotation);
    public Vector3 Forward => Vector3.Transform(Vector3.UnitZ, Rotation);

    /// <summary>From local space to the world. Rows are axes: <c>point * matrix</c>.</summary>
    public Matrix4x4 World
    {
        get
        {
            Refresh();
            return world;
        }
    }

    public Matrix4x4 WorldInverse => Matrix4x4.Invert(World, out var inverse) ? inverse : default;

    public void SetPlace(Vector3 worldPosition, Quaternion worldTurn)
    {
        Position = worldPosition;
        Rotation = worldTurn;
    }

    /// <summary>Moves the object below another parent, or to the top of its scene.</summary>
    /// <param name="keepWorld">Stay where it is in the world; otherwise the local placement is kept.</param>
    public void SetParent(Transform? parent, bool keepWorld = true)
    {
        if (parent == Parent && parent != null) return;
        for (var above = parent; above != null; above = above.Parent)
            if (above == this) throw new ArgumentException($"{Object} can't move below itself.");
        var (place, turn, size) = (Position, Rotation, Scale);
        var scene = parent?.Object.Scene ?? Object.Scene ?? Scene.Active;
        if (Parent != null)
        {
            Parent.children.Remove(this);
            Parent.ChildrenChanged();
        }
        else Object.Scene?.Remove(Object);
        Parent = parent;
        if (parent != null)
        {
            parent.children.Add(this);
            scene.SetScene(Object);
            parent.ChildrenChanged();
        }
        else scene.Add(Object);
        if (keepWorld)
        {
            LocalPosition = parent == null ? place : parent.ToLocalPoint(place);
            rotation = parent == null ? turn : Quaternion.Conjugate(parent.Rotation) * turn;
            scale = parent == null ? size : Divide(size, parent.Scale);
        }
        Moved();
        Object.Refresh();
    }

    /// <summary>The child at a path of exact names, "a/b/c".</summary>
    public Transform? Find(string path)
    {
        var place = this;
        foreach (var part in path.AsSpan().Split('/'))
        {
            var name = path.AsSpan(part);
            Transform? next = null;
            foreach (var child in place.children)
            {
                if (!name.SequenceEqual(child.Name)) continue;
                next = child;
                break;
            }
            if (next == null) return null;
            place = next;
        }
        return place;
    }

    public Vector3 ToWorldPoint(Vector3 local) => Vector3.Transform(local, World);

    public Vector3 ToLocalPoint(Vector3 point) => Vector3.Transform(point, WorldInverse);

    /// <summary>Turned and scaled, but not moved.</summary>
    public Vector3 ToWorldVector(Vector3 local) => Vector3.TransformNormal(local, World);

    public Vector3 ToLocalVector(Vector3 vector) => Vector3.TransformNormal(vector, WorldInverse);

    /// <summary>Turned only: the length stays.</summary>
    public Vector3 ToWorldDirection(Vector3 local) => Vector3.Transform(local, Rotation);

    public Vector3 ToLocalDirection(Vector3 direction) => Vector3.Transform(direction, Quaternion.Conjugate(Rotation));

    /// <summary>Called once when the place changes after it was last read.</summary>
    protected virtual void OnMoved() { }

    /// <summary>Children came, went or changed their order.</summary>
    protected virtual void OnChildrenChanged() { }

    void ChildrenChanged()
    {
        for (var above = this; above != null; above = above.Parent) above.TreeVersion++;
        OnChildrenChanged();
    }

    protected void Moved()
    {
        if (isStale) return;
        isStale = true;
        OnMoved();
        for (int i = 0; i < children.Count; i++) children[i].Moved();
    }

    internal void Leave()
    {
        if (Parent == null) Object.Scene.Remove(Object);
        else
        {
            Parent.children.Remove(this);
            Parent.ChildrenChanged();
        }
    }

    void Refresh()
    {
        if (!isStale) return;
        isStale = false;
        var local = Matrix4x4.CreateFromQuaternion(rotation);
        local.M11 *= scale.X; local.M12 *= scale.X; local.M13 *= scale.X;
        local.M21 *= scale.Y; local.M22 *= scale.Y; local.M23 *= scale.Y;
        local.M31 *= scale.Z; local.M32 *= scale.Z; local.M33 *= scale.Z;
        local.Translation = LocalPosition;
        if (Parent == null) (world, worldRotation) = (local, rotation);
        else (world, worldRotation) = (local * Parent.World, Parent.Rotation * rotation);
    }

    static Vector3 Divide(Vector3 a, Vector3 b) => new(b.X == 0 ? 0 : a.X / b.X, b.Y == 0 ? 0 : a.Y / b.Y, b.Z == 0 ? 0 : a.Z / b.Z);

    public override string ToString() => Object.ToString();
}
