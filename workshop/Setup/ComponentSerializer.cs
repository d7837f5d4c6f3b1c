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
        Fill(kind => (Component)Activator.CreateInstance(kind)!, null);
    }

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
            foreach (var component in components) csv.Append(component.GetType().FullName).AppendFields(component);
            csv.AppendLine();
        }
    }

    /// <summary>They take the place of those of the same type on the object.</summary>
    /// <param name="character">Has all that they refer to.</param>
    public void Build(Dictionary<string, Transform> objects, SceneObject character)
    {
        var owner = objects[Name].Object;
        Fill(kind => owner.Components.FirstOrDefault(component => component.GetType() == kind) ?? owner.Add(kind), character);
    }

    void Fill(Func<Type, Component> make, SceneObject? character)
    {
        var row = new Queue<string>(items);
        while (row.TryDequeue(out string? name))
        {
            if (name == "") continue;
            var kind = Array.Find(Kinds, kind => kind.FullName == name) ?? throw new FormatException($"Nothing is called \"{name}\".");
            row.DequeueFields(make(kind), character);
        }
    }
}
