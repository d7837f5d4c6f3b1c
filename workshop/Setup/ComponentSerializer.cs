using System.Collections;
using Tavit.SceneObjectExtensions;
using Tavit.StringQueueExtensions;

namespace Tavit;

/// <summary>Small components that steer parts of a rig, as a row: their object's name, then for each its type and all that is authored.</summary>
public sealed class ComponentSerializer
{
    static readonly Type[] Kinds = [typeof(HighLeg), typeof(LookAt), typeof(MatchVectorToObjects)];

    readonly string[] items;

    public string Name { get; }

    /// <exception cref="FormatException">The row can't be read.</exception>
    public ComponentSerializer(Queue<string> row)
    {
        Name = row.DequeueText();
        items = [.. row];
        Fill(kind => (Component)Activator.CreateInstance(kind)!, []);
    }

    static IEnumerable<AuthoredMember> Settings(Type type) => AuthoredMember.Of(type).Where(member => member.Name != nameof(Component.Enabled));

    public static void Write(SceneObject root, CSVBuilder csv)
    {
        bool isFirst = true;
        foreach (var place in root.AllTransforms())
        {
            var components = Kinds.SelectMany(kind => place.Object.Components.Where(component => component.GetType() == kind)).ToArray();
            if (components.Length == 0) continue;
            if (isFirst) csv.AppendSection("Components");
            isFirst = false;
            csv.Append(place.Name);
            foreach (var component in components)
            {
                csv.Append(component.GetType().FullName);
                WriteSettings(csv, component);
            }
            csv.AppendLine();
        }
    }

    static void WriteSettings(CSVBuilder csv, object owner)
    {
        foreach (var setting in Settings(owner.GetType())) WriteValue(csv, setting.Get(owner), setting.Type);
    }

    static void WriteValue(CSVBuilder csv, object? value, Type type)
    {
        if (type.IsArray)
        {
            object[] present = [.. ((IEnumerable?)value ?? Array.Empty<object>()).OfType<object>()];
            csv.Append((object)present.Length);
            foreach (object item in present) WriteValue(csv, item, type.GetElementType()!);
        }
        else if (type == typeof(Transform)) csv.Append((value as Transform).Alive()?.Name);
        else if (type.IsValueType) csv.Append(value!);
        else WriteSettings(csv, value!);
    }

    /// <summary>They take the place of those of the same type on the object.</summary>
    public void Build(Dictionary<string, Transform> objects)
    {
        var owner = objects[Name].Object;
        Fill(kind => owner.Components.FirstOrDefault(component => component.GetType() == kind) ?? owner.Add(kind), objects);
    }

    void Fill(Func<Type, Component> make, Dictionary<string, Transform> objects)
    {
        var row = new Queue<string>(items);
        while (row.TryDequeue(out string? name))
        {
            if (name == "") continue;
            var kind = Array.Find(Kinds, kind => kind.FullName == name) ?? throw new FormatException($"Nothing is called \"{name}\".");
            ReadSettings(row, make(kind), objects);
        }
    }

    static object ReadSettings(Queue<string> row, object owner, Dictionary<string, Transform> objects)
    {
        foreach (var setting in Settings(owner.GetType())) setting.Set(owner, ReadValue(row, setting.Type, objects));
        return owner;
    }

    static object? ReadValue(Queue<string> row, Type type, Dictionary<string, Transform> objects)
    {
        if (type == typeof(Transform)) return objects.GetValueOrDefault(row.DequeueText());
        if (type == typeof(Vector3)) return row.DequeueVector3();
        if (type.IsEnum)
            return Enum.TryParse(type, row.DequeueText(), ignoreCase: true, out object? value) ? value : throw new FormatException($"There is no such {type.Name}.");
        if (!type.IsArray) return ReadSettings(row, Activator.CreateInstance(type)!, objects);
        var items = new ArrayList();
        for (int left = row.DequeueInt(); left > 0; left--) items.Add(ReadValue(row, type.GetElementType()!, objects));
        return items.ToArray(type.GetElementType()!);
    }
}
