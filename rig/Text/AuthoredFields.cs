using System.Collections;
using System.Globalization;

namespace Tavit.StringQueueExtensions;

/// <summary>
/// Writes what is authored of a thing into the cells of a row, and reads it back. Objects, components and assets are written as their names.
/// </summary>
public static class AuthoredFields
{
    static readonly Dictionary<Type, Func<Queue<string>, object>> Readers = new()
    {
        [typeof(string)] = row => row.DequeueText(),
        [typeof(bool)] = row => row.DequeueBool(),
        [typeof(int)] = row => row.DequeueInt(),
        [typeof(uint)] = row => uint.Parse(row.DequeueText(), CultureInfo.InvariantCulture),
        [typeof(float)] = row => row.DequeueFloat(),
        [typeof(double)] = row => double.Parse(row.DequeueText(), CultureInfo.InvariantCulture),
        [typeof(Vector2)] = row => new Vector2(row.DequeueFloat(), row.DequeueFloat()),
        [typeof(Vector3)] = row => row.DequeueVector3(),
        [typeof(Vector4)] = row => row.DequeueQuaternion().AsVector4(),
        [typeof(Quaternion)] = row => row.DequeueQuaternion(),
        [typeof(Color)] = row => Color.FromVector(row.DequeueQuaternion().AsVector4()),
    };

    static IEnumerable<AuthoredMember> FieldsOf(Type type) => AuthoredMember.Of(type).Where(member => member.Name != nameof(Component.Enabled));

    /// <summary>What an array or list holds, or a value that may be missing; null for everything else.</summary>
    static Type? ItemType(Type type) => type.IsArray ? type.GetElementType() : Nullable.GetUnderlyingType(type)
        ?? (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>) ? type.GetGenericArguments()[0] : null);

    static bool IsReference(Type type) =>
        type.IsAssignableTo(typeof(IMortal)) || type.IsAssignableTo(typeof(DataAsset)) || type.IsClass && AuthoredMember.Of(type).Length == 0;

    static string NameOf(object? value) => value switch
    {
        IMortal thing => thing.IsAlive ? SceneObjectUtil.NameOf(thing) : "",
        DataAsset asset => asset.Name,
        Texture texture => texture.Name,
        Material material => material.Name,
        Mesh mesh => mesh.Name,
        Shader shader => shader.Name,
        AnimationClip clip => clip.Name,
        _ => "",
    };

    public static CSVBuilder AppendFields(this CSVBuilder row, object owner)
    {
        foreach (var field in FieldsOf(owner.GetType())) AppendValue(row, field.Get(owner), field.Type);
        return row;
    }

    static void AppendValue(CSVBuilder row, object? value, Type type)
    {
        if (ItemType(type) is { } itemType)
        {
            object[] present = value is IEnumerable list ? [.. list.OfType<object>()] : value == null ? [] : [value];
            row.Append((object)present.Length);
            foreach (object item in present) AppendValue(row, item, itemType);
        }
        else if (type == typeof(string)) row.Append((string?)value);
        else if (IsReference(type)) row.Append(NameOf(value));
        else if (type.IsEnum || Readers.ContainsKey(type)) row.Append(value!);
        else row.AppendFields(value ?? Activator.CreateInstance(type)!);
    }

    /// <param name="root">Things are looked for on and below it; null to see only whether the row can be read.</param>
    /// <returns>The same thing.</returns>
    public static object DequeueFields(this Queue<string> queue, object owner, SceneObject? root)
    {
        foreach (var field in FieldsOf(owner.GetType()))
        {
            object? value = DequeueValue(queue, field.Type, root);
            // Nothing finds an asset by its name alone: the usual one stays.
            if (value != null || field.Type.IsAssignableTo(typeof(IMortal))) field.Set(owner, value);
        }
        return owner;
    }

    static object? DequeueValue(Queue<string> queue, Type type, SceneObject? root)
    {
        if (Readers.TryGetValue(type, out var read)) return read(queue);
        if (type.IsEnum)
            return Enum.TryParse(type, queue.DequeueText(), ignoreCase: true, out object? value) ? value
                : throw new FormatException($"There is no such {type.Name}.");
        if (ItemType(type) is { } itemType)
        {
            var items = new ArrayList();
            for (int left = queue.DequeueInt(); left > 0; left--) items.Add(DequeueValue(queue, itemType, root));
            var array = items.ToArray(itemType);
            return type.IsArray ? array : type.IsValueType ? items.Cast<object>().FirstOrDefault() : Activator.CreateInstance(type, array);
        }
        if (!IsReference(type)) return queue.DequeueFields(Activator.CreateInstance(type)!, root);
        string name = queue.DequeueText();
        if (name == "" || root == null || !type.IsAssignableTo(typeof(IMortal))) return null;
        IMortal[] present =
            [.. root.AllTransforms().SelectMany(place => (IMortal[])[place, place.Object, .. place.Object.Components]).Where(type.IsInstanceOfType)];
        // A mesh is often called like its bone, but for letter case or namespace.
        var found = Array.Find(present, thing => SceneObjectUtil.NameOf(thing) == name) ?? SceneObjectUtil.FindObjectByName(present, name);
        if (found == null) Log.Error($"Component not found: {name}  Type: {type}");
        return found;
    }

    /// <summary>Adds a component with the row's values. Nodes are looked for below its object.</summary>
    /// <returns>Null, with nothing added, for a row with a fault; the log names it.</returns>
    public static Component? DequeueComponent(this Queue<string> queue, Type type, SceneObject owner)
    {
        var component = owner.Add(type);
        try
        {
            return (Component)queue.DequeueFields(component, owner);
        }
        catch (Exception e) when (e is FormatException or OverflowException)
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
