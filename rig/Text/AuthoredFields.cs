using System.Collections;

namespace Tavit.StringQueueExtensions;

/// <summary>Writes what is authored of a thing into the cells of a row, and reads it back. Nodes are written as their names.</summary>
public static class AuthoredFields
{
    static IEnumerable<AuthoredMember> FieldsOf(Type type) => AuthoredMember.Of(type).Where(member => member.Name != nameof(Component.Enabled));

    public static CSVBuilder AppendFields(this CSVBuilder row, object owner)
    {
        foreach (var field in FieldsOf(owner.GetType())) AppendValue(row, field.Get(owner), field.Type);
        return row;
    }

    static void AppendValue(CSVBuilder row, object? value, Type type)
    {
        if (type.IsArray)
        {
            object[] present = [.. ((IEnumerable?)value ?? Array.Empty<object>()).OfType<object>()];
            row.Append((object)present.Length);
            foreach (object item in present) AppendValue(row, item, type.GetElementType()!);
        }
        else if (type == typeof(Transform)) row.Append((value as Transform).Alive()?.Name);
        else if (type == typeof(string)) row.Append((string?)value);
        else if (type.IsValueType) row.Append(value!);
        else row.AppendFields(value!);
    }

    /// <param name="objects">Nodes by their names.</param>
    /// <returns>The same thing.</returns>
    public static object DequeueFields(this Queue<string> queue, object owner, IReadOnlyDictionary<string, Transform> objects)
    {
        foreach (var field in FieldsOf(owner.GetType())) field.Set(owner, DequeueValue(queue, field.Type, objects));
        return owner;
    }

    static object? DequeueValue(Queue<string> queue, Type type, IReadOnlyDictionary<string, Transform> objects)
    {
        if (type == typeof(Transform)) return objects.GetValueOrDefault(queue.DequeueText());
        if (type == typeof(string)) return queue.DequeueText();
        if (type == typeof(bool)) return queue.DequeueBool();
        if (type == typeof(int)) return queue.DequeueInt();
        if (type == typeof(float)) return queue.DequeueFloat();
        if (type == typeof(Vector3)) return queue.DequeueVector3();
        if (type.IsEnum)
            return Enum.TryParse(type, queue.DequeueText(), ignoreCase: true, out object? value) ? value
                : throw new FormatException($"There is no such {type.Name}.");
        if (!type.IsArray) return queue.DequeueFields(Activator.CreateInstance(type)!, objects);
        var items = new ArrayList();
        for (int left = queue.DequeueInt(); left > 0; left--) items.Add(DequeueValue(queue, type.GetElementType()!, objects));
        return items.ToArray(type.GetElementType()!);
    }

    /// <summary>Adds a component with the row's values. Nodes are looked for below its object.</summary>
    /// <returns>Null, with nothing added, for a row with a fault; the log names it.</returns>
    public static Component? DequeueComponent(this Queue<string> queue, Type type, SceneObject owner)
    {
        var component = owner.Add(type);
        try
        {
            return (Component)queue.DequeueFields(component, SceneObjectUtil.BuildNameToObjectMap(owner.AllTransforms()));
        }
        catch (FormatException e)
        {
            Log.Error($"Error dequeuing fields for {type}\n\n{e.Message}");
            component.DestroyNow();
            return null;
        }
    }

    /// <summary>Gives an object the place that <see cref="CSVBuilder"/> wrote: parent, position, angles and scale.</summary>
    public static Transform DequeueTransform(this Queue<string> queue, SceneObject sceneObject)
    {
        var place = sceneObject.Transform;
        string name = queue.DequeueText();
        var own = sceneObject.AllTransforms();
        var parent = name == "" ? null : SceneObjectUtil.GetAllSceneTransforms().Find(other => other.Name == name && !own.Contains(other));
        if (name != "" && parent == null) Log.Error($"Valid parent not found: {name}");
        place.SetParent(parent);
        (place.LocalPosition, place.LocalAngles, place.LocalScale) = (queue.DequeueVector3(), queue.DequeueVector3(), queue.DequeueVector3());
        return place;
    }
}
