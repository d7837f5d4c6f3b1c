namespace Tavit;

/// <summary>An object's place below its parent, as a row says it.</summary>
public sealed record TransformSerializer(string Name, string ParentName, Vector3 Position, Vector3 EulerAngles, Vector3 Scale)
{
    public static TransformSerializer Read(Queue<string> row) =>
        new(row.DequeueText(), row.DequeueText(), row.DequeueVector3(), row.DequeueVector3(), row.DequeueVector3());

    /// <summary>Puts the object there, and makes it where it's missing. One of the skin's bones keeps its place.</summary>
    public SceneObject Place(Dictionary<string, Transform> objects, IReadOnlySet<Transform?> skinBones)
    {
        if (objects.TryGetValue(Name, out var known) && skinBones.Contains(known)) return known.Object;
        var parent = objects[ParentName];
        var place = parent.Children.FirstOrDefault(child => child.Name == Name) ?? new SceneObject(Name, parent).Transform;
        (place.LocalScale, place.LocalAngles, place.LocalPosition) = (Scale, EulerAngles, Position);
        return (objects[Name] = place).Object;
    }
}

/// <summary>The axes of a spring bone's angles, as a row says them.</summary>
public sealed record PivotSerializer(string Name, string ParentName, Vector3 EulerAngles)
{
    public static PivotSerializer Read(Queue<string> row) => new(row.DequeueText(), row.DequeueText(), row.DequeueVector3());

    /// <summary>Turns the pivot, and makes it where it's missing. A node of the skeleton that serves as one isn't touched.</summary>
    public void Place(Dictionary<string, Transform> objects, IReadOnlyCollection<Transform?> skinBones)
    {
        if (objects.TryGetValue(Name, out var known) && !SpringBoneSetup.IsPivotProbablySafeToDestroy(known, skinBones)) return;
        var parent = objects[ParentName];
        var pivot = parent.Children.FirstOrDefault(child => child.Name == Name) ?? new SceneObject(Name, parent).Transform;
        pivot.Object.GetOrAdd<SpringBonePivot>();
        (pivot.LocalAngles, objects[Name]) = (EulerAngles, pivot);
    }
}
