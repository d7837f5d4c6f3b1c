/*
 * Turns one SceneObject tree into a second in two passes that share the map of originals to twins.
 * The first pass builds objects, transforms and components and records each pair; the second
 * carries authored values over, looking references up in that map. It can't start earlier, since a
 * member may point to an object further down or in another branch. Callbacks wait for Awaken at
 * the end, so OnCreated already sees finished values.
 */
namespace Engine;

/// <summary>Copies a live tree: the same shape, new components, authored members only, inner references re-pointed.</summary>
sealed class ObjectCopier
{
    readonly Dictionary<object, object> copies = new(ReferenceEqualityComparer.Instance);

    public static SceneObject Copy(SceneObject source, Transform? parent)
    {
        var copier = new ObjectCopier();
        var copy = copier.CopyTree(source, null);
        copier.CopyMembers(source);
        // Happens after the members are copied, so the copied local placement now counts from the
        // new parent; without a parent the copy stays a root of the active scene.
        if (parent != null) copy.Transform.SetParent(parent, keepWorld: false);
        copy.Awaken();
        return copy;
    }

    SceneObject CopyTree(SceneObject source, Transform? parent)
    {
        var transform = (Transform)Activator.CreateInstance(source.Transform.GetType(), nonPublic: true)!;
        var copy = new SceneObject(source.Name, parent, transform) { Layer = source.Layer, Active = source.Active };
        copies[source] = copy;
        copies[source.Transform] = transform;
        foreach (var component in source.Components)
        {
            var twin = (Component)Activator.CreateInstance(component.GetType(), nonPublic: true)!;
            // Attach leaves Created false, so setting Enabled in the second pass triggers no
            // callback.
            copy.Attach(twin);
            copies[component] = twin;
        }
        foreach (var child in source.Transform.Children) CopyTree(child.Object, transform);
        return copy;
    }

    void CopyMembers(SceneObject source)
    {
        CopyMembers(source.Transform, copies[source.Transform]);
        foreach (var component in source.Components) CopyMembers(component, copies[component]);
        foreach (var child in source.Transform.Children) CopyMembers(child.Object);
    }

    void CopyMembers(object from, object to)
    {
        foreach (var member in AuthoredMember.Of(from.GetType())) member.Set(to, CopyValue(member.Get(from)));
    }

    object? CopyValue(object? value)
    {
        switch (value)
        {
            case null or string or ValueType:
                return value;
            case Component or SceneObject or Transform:
                // A reference to a child of the source becomes the child's twin; one to an object
                // outside the tree isn't in the map and stays as it is.
                return copies.GetValueOrDefault(value, value);
            case Array array:
                var items = (Array)array.Clone();
                // Clone is shallow, so each element still needs its own copy.
                for (int i = 0; i < items.Length; i++) items.SetValue(CopyValue(items.GetValue(i)), i);
                return items;
            case System.Collections.IList list:
                var copy = (System.Collections.IList)Activator.CreateInstance(list.GetType())!;
                foreach (object? item in list) copy.Add(CopyValue(item));
                return copy;
        }
        // Plain authored data belongs to its owner; assets are shared.
        if (value is DataAsset || AuthoredMember.Of(value.GetType()).Length == 0) return value;
        object twin = Activator.CreateInstance(value.GetType(), nonPublic: true)!;
        CopyMembers(value, twin);
        return twin;
    }
}
