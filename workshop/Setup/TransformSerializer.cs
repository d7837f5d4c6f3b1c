using Tavit.StringQueueExtensions;

namespace Tavit;

/// <summary>An object's place below its parent, as a row says it.</summary>
public sealed record TransformSerializer(string Name, string ParentName, Vector3 Position, Vector3 EulerAngles, Vector3 Scale)
{
    public static TransformSerializer Read(Queue<string> row) =>
        new(row.DequeueText(), row.DequeueText(), row.DequeueVector3(), row.DequeueVector3(), row.DequeueVector3());

    /// <summary>Only the axes of a pivot count.</summary>
    public static TransformSerializer ReadPivot(Queue<string> row) => new(row.DequeueText(), row.DequeueText(), default, row.DequeueVector3(), Vector3.One);

    /// <summary>Puts the object there, and makes it where it's missing.</summary>
    public SceneObject Place(Dictionary<string, Transform> objects)
    {
        var parent = objects[ParentName];
        var place = parent.Children.FirstOrDefault(child => child.Name == Name) ?? new SceneObject(Name, parent).Transform;
        (place.LocalScale, place.LocalAngles, place.LocalPosition) = (Scale, EulerAngles, Position);
        return (objects[Name] = place).Object;
    }
}
