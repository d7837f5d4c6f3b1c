/*
 * Builds live objects from an XML tree in two passes. ReadObject goes down the tree, makes objects
 * and components and sets plain values at once, while anything that refers to another object is
 * only queued in connections. Connect runs the queue after the last ReadObject or ReadData, when
 * every id is known, so a reference may point forward. Text becomes values through MarkupValue,
 * members are found through AuthoredMember, and mistakes leave as MarkupException with the place.
 * One reader shares its ids across all its ReadObject calls.
 */
using System.Collections;
using System.Reflection;
using System.Runtime.CompilerServices;
using System.Xml.Linq;

namespace Engine;

/// <summary>One reading of one file: makes objects, components and data, and connects references at the end.</summary>
/// <param name="find">Finds what data refers to among objects that are there already; what it doesn't find stays unset.</param>
sealed class MarkupReader(string file, IAssetSource assets, Func<string, SceneObject?>? find = null)
{
    /// <summary>Objects within objects. With thousands, nothing that goes through them all would have enough stack.</summary>
    const int MostLevels = 100;
    /// <summary>
    /// Has to match the nonPublic: true given to Activator, so that the check in ReadData accepts
    /// the private constructors which the creation can use.
    /// </summary>
    const BindingFlags AnyConstructor = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;
    /// <summary>
    /// Filled by ReadObject and read by Target. A nested template is built by a reader of its own,
    /// so its ids don't clash with these and are reached by a path instead.
    /// </summary>
    readonly Dictionary<string, SceneObject> ids = [];
    /// <summary>
    /// Each entry sets one member or one list slot; they run in the order in which they were read.
    /// </summary>
    readonly List<Action> connections = [];

    /// <summary>Makes the object that an element describes, without waking it.</summary>
    public SceneObject ReadObject(XElement element, Transform? parent)
    {
        CheckDepth(element);
        // Recipes come before everything else, so one named like a built-in kind replaces it. What
        // it writes passes through here again and may use further recipes.
        if (StyleSheet.Current.Recipe(element.Name.LocalName) is { } recipe) return ReadRecipe(recipe, element, parent);
        // An id serves as name too: <Box id="menu"> is called "menu", a bare <Box> "Box". For a
        // template without either, null keeps the name that its own root gave.
        string? name = (string?)element.Attribute("name") ?? (string?)element.Attribute("id");
        SceneObject made;
        Component? shown = null;
        switch (element.Name.LocalName)
        {
            case "Template":
                string path = (string?)element.Attribute("src") ?? throw Fault(element, "A template needs \"src\", the path of its markup.");
                var template = (Template?)assets.Load(path, typeof(Template)) ?? throw Fault(element, $"There is no template \"{path}\".");
                // Build has already connected the template's inner references. The attributes and
                // children read below are then laid over the finished objects.
                made = template.Build(parent);
                if (name != null) made.Name = name;
                break;
            case var kind when TransformKinds.TryGetValue(kind, out var create):
                made = new(name ?? kind, parent, create());
                break;
            // Tried only after the kinds above, so <Box at="..."> stays a plain box and isn't
            // looked up as a component.
            case var _ when HasPlace(element):
                var type = FindType(element);
                made = new(name ?? type.Name, parent, new RectTransform());
                shown = AddComponent(type, made, element);
                break;
            default:
                throw Fault(element, $"<{element.Name.LocalName}> is no object.");
        }
        // Registered before the children are read, so a child repeating its parent's id is caught
        // as well.
        if ((string?)element.Attribute("id") is { } id && !ids.TryAdd(id, made)) throw Fault(element, $"The id \"{id}\" stands here twice.");
        foreach (var attribute in element.Attributes())
        {
            switch (attribute.Name.LocalName)
            {
                case "name" or "id" or "src": break;
                case "active": made.Active = (bool)Value(attribute, typeof(bool))!; break;
                case "layer": made.Layer = Layers.IndexOf(attribute.Value) ?? throw Fault(attribute, $"There is no layer \"{attribute.Value}\"."); break;
                // The component is asked before the transform. A name that both have goes to the
                // component; one that it lacks, such as a position, falls through to the
                // transform.
                case var member when shown != null && AuthoredMember.Find(shown.GetType(), member) != null: SetMember(shown, attribute); break;
                default: SetMember(made.Transform, attribute); break;
            }
        }
        foreach (var child in element.Elements())
        {
            // Order decides here: an object first, then a member of the component shown, and only
            // then a component to add.
            if (IsObject(child)) ReadObject(child, made.Transform);
            else if (shown != null && AuthoredMember.Find(shown.GetType(), child.Name.LocalName) != null) FillMember(shown, child);
            else ReadComponent(child, made);
        }
        return made;
    }

    SceneObject ReadRecipe(Recipe recipe, XElement use, Transform? parent)
    {
        try
        {
            return ReadObject(recipe.Write(use), parent);
        }
        catch (MarkupException e)
        {
            // What a recipe writes has no lines of its own.
            throw new MarkupException(file, use, $"<{use.Name.LocalName}>: {e.Message}", e);
        }
    }

    /// <summary>What stands for an object, and the transform that it gets. The interface adds its own.</summary>
    internal static readonly Dictionary<string, Func<Transform>> TransformKinds = new()
    {
        ["Object"] = static () => new Transform(),
        ["Box"] = static () => new RectTransform(),
    };

    /// <summary>
    /// Must accept whatever ReadObject can make. A kind known only there would be taken for a
    /// member or component when it stands as a child.
    /// </summary>
    static bool IsObject(XElement element) => element.Name.LocalName == "Template" || TransformKinds.ContainsKey(element.Name.LocalName)
        || HasPlace(element) || StyleSheet.Current.Recipe(element.Name.LocalName) != null;

    /// <summary>A component with a place of its own is an object that carries it: most things of the interface are written so.</summary>
    static bool HasPlace(XElement element) => element.Attribute("at") != null || element.Attribute("fill") != null;

    /// <summary>
    /// Only the presence of "adjust" counts, not its value. The component must have exactly this
    /// type, not a derived one; if there is none, one is added as usual.
    /// </summary>
    void ReadComponent(XElement element, SceneObject owner)
    {
        var type = FindType(element);
        // A template's own component may be adjusted where the template is used.
        var component = element.Attribute("adjust") != null ? owner.Components.FirstOrDefault(c => c.GetType() == type) : null;
        Fill(component ?? AddComponent(type, owner, element), element);
    }

    Component AddComponent(Type type, SceneObject owner, XElement element)
    {
        if (!type.IsAssignableTo(typeof(Component))) throw Fault(element, $"{type.Name} is no component.");
        var component = (Component)Activator.CreateInstance(type, nonPublic: true)!;
        owner.Attach(component);
        return component;
    }

    /// <param name="usual">Says what the element doesn't.</param>
    public object ReadData(XElement element, Type wanted, object? usual = null)
    {
        CheckDepth(element);
        if (wanted == typeof(Curve)) return ReadCurve(element);
        var type = DataType(element, wanted);
        if (type.IsAbstract) throw Fault(element, $"<{element.Name.LocalName}> is no {wanted.Name}.");
        // Pictures, materials and the like are files, and named in an attribute.
        if (!type.IsValueType && type.GetConstructor(AnyConstructor, []) == null) throw Fault(element, $"A {type.Name} can't be written here, only named.");
        // Structs pass the check above without a constructor, since Activator can make them
        // anyway. Where the usual value has this very type, its authored members are copied in
        // first.
        object data = Activator.CreateInstance(type, nonPublic: true)!;
        if (usual?.GetType() == type)
            foreach (var member in AuthoredMember.Of(type)) member.Set(data, member.Get(usual));
        // Comes after the copying, so what the element says wins and the rest keeps the usual
        // values.
        Fill(data, element);
        return data;
    }

    /// <summary>
    /// The element's name chooses a type only if that type fits. Otherwise it is just a label,
    /// often the member's name, and the wanted type is made. Sealed types, structs among them, need
    /// no search.
    /// </summary>
    static Type DataType(XElement element, Type wanted) =>
        !wanted.IsSealed && TypeNames.Find(element.Name.LocalName) is { } named && named.IsAssignableTo(wanted) ? named : wanted;

    /// <summary>Connects references, now that everything exists.</summary>
    public void Connect()
    {
        foreach (var connection in connections) connection();
        connections.Clear();
    }

    /// <summary>
    /// Attributes go first, so a child that fills the same member starts from the value that an
    /// attribute has just set.
    /// </summary>
    void Fill(object owner, XElement element)
    {
        foreach (var attribute in element.Attributes())
            if (attribute.Name.LocalName != "adjust") SetMember(owner, attribute);
        foreach (var child in element.Elements()) FillMember(owner, child);
    }

    /// <summary>
    /// A value may stand in the child directly or in a single element inside that names its type,
    /// as in &lt;shape&gt;&lt;Circle/&gt;&lt;/shape&gt;. The inner name counts as a type only if
    /// the member's type has no such member. Curves are exempt, or a curve with one key would be
    /// taken for a wrapper. The current value goes along as the usual one.
    /// </summary>
    void FillMember(object owner, XElement child)
    {
        var member = Member(owner, child.Name.LocalName, child);
        if (MarkupValue.ItemType(member.Type) is { } item) Set(owner, member, ReadList(child, member.Type, item), child);
        else Set(owner, member, ReadData(child.Elements().ToArray() is [var inner] && !member.Type.IsAssignableTo(typeof(Curve))
            && AuthoredMember.Find(member.Type, inner.Name.LocalName) == null ? inner : child, member.Type, member.Get(owner)), child);
    }

    object ReadList(XElement element, Type type, Type item)
    {
        var items = element.Elements().ToArray();
        IList list = type.IsArray ? Array.CreateInstance(item, items.Length) : (IList)Activator.CreateInstance(type)!;
        for (int i = 0; i < items.Length; i++)
        {
            // The loop variable is shared by all the closures and would equal items.Length by the
            // time Connect runs, so each needs its own copy.
            int index = i;
            // An array has its slots from the start; a list needs a filler so that index i exists.
            // Null doesn't fit a list of structs, hence the default instance.
            if (!type.IsArray) list.Add(item.IsValueType ? Activator.CreateInstance(item) : null);
            // An item is a reference, a whole value in text, or data with members. If the item's
            // type has a member "value", that attribute belongs to the member and the item is read
            // as data.
            if (items[i].Attribute("ref") is { } reference) Resolve(reference, item, value => list[index] = value);
            else if (items[i].Attribute("value") is { } value && IsWhole(items[i])) list[i] = Value(value, item);
            else list[i] = ReadData(items[i], item);
        }
        // Slots for references are still empty here; the queued closures fill this same list
        // later, after the owner has been given it.
        return list;

        // Some items have a member of that name.
        bool IsWhole(XElement element) => AuthoredMember.Find(DataType(element, item), "value") == null;
    }

    /// <summary>Tangents of a key reach as far as usual, unless it says how far.</summary>
    Curve ReadCurve(XElement element) => new(element.Elements().Select(key => new CurveKey(
        Number(key, "time"), Number(key, "value"), Number(key, "in"), Number(key, "out"),
        (key.Attribute("inWeight") == null ? 0 : WeightedMode.In) | (key.Attribute("outWeight") == null ? 0 : WeightedMode.Out),
        Number(key, "inWeight"), Number(key, "outWeight"))));

    /// <summary>
    /// A missing number is 0. ReadCurve takes the weighted mode from whether the attribute is
    /// there, so a written weight of 0 differs from none.
    /// </summary>
    float Number(XElement element, string name) => element.Attribute(name) is { } attribute ? (float)Value(attribute, typeof(float))! : 0;

    void SetMember(object owner, XAttribute attribute)
    {
        var member = Member(owner, attribute.Name.LocalName, attribute);
        // Only text with "#" waits for Connect. A reference without it is read at once as an
        // asset's name, and an empty one becomes null.
        if (attribute.Value.StartsWith('#') && IsReference(member.Type)) Resolve(attribute, member.Type, value => Set(owner, member, value, attribute));
        else if (MarkupValue.ItemType(member.Type) is { } item && IsReference(item)) SetReferences(owner, member, item, attribute);
        else Set(owner, member, Value(attribute, member.Type), attribute);
    }

    /// <summary>"#one #two #three" for lists of references.</summary>
    void SetReferences(object owner, AuthoredMember member, Type item, XAttribute attribute)
    {
        string[] names = attribute.Value.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        // The list is built within the connection, so the owner gets it complete, unlike in
        // ReadList. Empty text gives an empty list.
        connections.Add(() =>
        {
            IList list = member.Type.IsArray ? Array.CreateInstance(item, names.Length) : (IList)Activator.CreateInstance(member.Type)!;
            for (int i = 0; i < names.Length; i++)
            {
                object? value = Target(names[i], item, attribute);
                if (member.Type.IsArray) list[i] = value; else list.Add(value);
            }
            Set(owner, member, list, attribute);
        });
    }

    /// <summary>
    /// Reflection wraps what a setter throws; unwrapping shows the setter's own message at the line
    /// of the markup.
    /// </summary>
    void Set(object owner, AuthoredMember member, object? value, XObject place)
    {
        try
        {
            member.Set(owner, value);
        }
        catch (TargetInvocationException e)
        {
            throw new MarkupException(file, place, e.InnerException!.Message, e.InnerException);
        }
    }

    /// <summary>Running out of stack would end the program without a word.</summary>
    void CheckDepth(XElement element)
    {
        // An element with 100 ancestors passes, one with 101 doesn't. The stack is checked too
        // because a template within a template starts a new tree, where the count of ancestors
        // begins again.
        if (element.Ancestors().Skip(MostLevels).Any() || !RuntimeHelpers.TryEnsureSufficientExecutionStack())
            throw Fault(element, "This lies too deep.");
    }

    void Resolve(XAttribute attribute, Type type, Action<object?> set) => connections.Add(() => set(Target(attribute.Value, type, attribute)));

    /// <summary>"#id", or "#id/child/grandchild" for what lies inside a template.</summary>
    object? Target(string reference, Type type, XObject place)
    {
        // With find, the whole path goes to it and a missing object gives null. Without it, a
        // missing id, child or part is a fault.
        if (find != null) return Part(find(reference is ['#', .. var name] ? name : reference), type);
        // Splits at the first slash only: "#menu/list/item" gives the id "menu" and the path
        // "list/item".
        string[] parts = reference.TrimStart('#').Split('/', 2);
        if (!ids.TryGetValue(parts[0], out var target)) throw Fault(place, $"Nothing here has the id \"{parts[0]}\".");
        if (parts.Length == 2)
            target = target.Transform.Find(parts[1])?.Object ?? throw Fault(place, $"\"{parts[0]}\" has no child \"{parts[1]}\".");
        return Part(target, type) ?? throw Fault(place, $"\"{reference}\" has no {type.Name}.");
    }

    /// <summary>
    /// The transform is tried before the components, of which the first that fits is taken.
    /// </summary>
    static object? Part(SceneObject? target, Type type) => target == null || type == typeof(SceneObject) ? target
        : type.IsInstanceOfType(target.Transform) ? target.Transform : target.Components.FirstOrDefault(type.IsInstanceOfType);

    object? Value(XAttribute attribute, Type type)
    {
        try
        {
            // Only failures that bad text or a missing asset can cause are given a place below;
            // others pass through unchanged.
            return MarkupValue.Read(attribute.Value, type, assets);
        }
        catch (Exception e) when (e is FormatException or ArgumentException or OverflowException or InvalidDataException or FileNotFoundException)
        {
            throw new MarkupException(file, attribute, $"{attribute.Name}=\"{attribute.Value}\": {e.Message}", e);
        }
    }

    AuthoredMember Member(object owner, string name, XObject place) => AuthoredMember.Find(owner.GetType(), name)
        ?? throw Fault(place, $"{owner.GetType().Name} has no authored member \"{name}\".");

    Type FindType(XElement element)
    {
        try
        {
            return TypeNames.Find(element.Name.LocalName) ?? throw Fault(element, $"Nothing is called <{element.Name.LocalName}>.");
        }
        catch (AmbiguousMatchException e)
        {
            throw new MarkupException(file, element, e.Message, e);
        }
    }

    /// <summary>
    /// MarkupWriter asks this too, so both sides agree on what is written with "#". Generic
    /// interfaces are left out, since collections are often declared as such.
    /// </summary>
    public static bool IsReference(Type type) => type == typeof(SceneObject) || type.IsAssignableTo(typeof(Transform))
        || type.IsAssignableTo(typeof(Component)) || type.IsInterface && !type.IsGenericType;

    MarkupException Fault(XObject place, string message) => new(file, place, message);
}
