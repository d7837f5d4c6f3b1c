using System.Reflection;

namespace Engine;

/// <summary>Finds components, tracks and data by the names that markup uses.</summary>
public static class TypeNames
{
    static readonly Dictionary<string, List<Type>> ByName = [];
    static readonly HashSet<Assembly> Known = [];
    static readonly HashSet<string> Loaded = [];
    static readonly Lock Gate = new();
    static HashSet<Assembly>? reached;

    /// <summary>Tools have types that the game lacks. While they read markup as the game will, only the game and what it refers to count.</summary>
    /// <param name="program">None for the running program.</param>
    public static void ReadAs(Assembly? program)
    {
        lock (Gate)
        {
            reached = program == null ? null : [];
            if (program != null) Reach(program);
        }

        static void Reach(Assembly assembly)
        {
            if (!IsOurs(assembly) || !reached!.Add(assembly)) return;
            foreach (var other in assembly.GetReferencedAssemblies()) Reach(Assembly.Load(other));
        }
    }

    /// <summary>The type with this short name, or full name where a short one exists twice; null when there is none.</summary>
    /// <exception cref="AmbiguousMatchException">Several types have the name.</exception>
    public static Type? Find(string name)
    {
        lock (Gate)
        {
            LearnLoaded();
            if (!ByName.ContainsKey(name)) LoadOthers();
            if (!ByName.TryGetValue(name, out var types)) return null;
            if (reached != null) types = types.FindAll(type => reached.Contains(type.Assembly));
            if (types.Count < 2) return types.FirstOrDefault();
            // Tools have types of their own that no content means.
            if (types.FindAll(type => AuthoredMember.Of(type).Length > 0) is [var only]) return only;
            // Types within others are meant only where these are: there the member's own type says which.
            if (types.FindAll(type => !type.IsNested) is [var free]) return free;
            throw new AmbiguousMatchException($"\"{name}\" may be {string.Join(" or ", types.Select(t => t.FullName))}; write the full name.");
        }
    }

    /// <summary>The name by which <see cref="Find"/> finds the type.</summary>
    public static string NameOf(Type type)
    {
        lock (Gate)
        {
            LearnLoaded();
            return ByName.TryGetValue(type.Name, out var types) && types.Count > 1 ? FullName(type) : type.Name;
        }
    }

    static void LearnLoaded()
    {
        foreach (var assembly in AppDomain.CurrentDomain.GetAssemblies())
            if (Known.Add(assembly) && IsOurs(assembly)) Learn(assembly);
    }

    /// <summary>A part of the game that no code has touched yet isn't loaded, but markup may name what is in it.</summary>
    static void LoadOthers()
    {
        int before;
        do
        {
            before = Known.Count;
            foreach (var assembly in Known.Where(IsOurs).ToArray())
                foreach (var other in assembly.GetReferencedAssemblies())
                    if (Loaded.Add(other.FullName)) Assembly.Load(other);
            LearnLoaded();
        }
        while (Known.Count > before);
    }

    static bool IsOurs(Assembly assembly) => assembly == typeof(TypeNames).Assembly
        || assembly.GetReferencedAssemblies().Any(r => r.Name == typeof(TypeNames).Assembly.GetName().Name);

    static void Learn(Assembly assembly)
    {
        foreach (var type in assembly.GetTypes())
        {
            if (type.IsAbstract || type.IsGenericTypeDefinition || !type.IsClass || type.Name.Contains('<')) continue;
            string full = FullName(type);
            Add(type.Name, type);
            if (full != type.Name) Add(full, type);
        }

        static void Add(string name, Type type)
        {
            if (!ByName.TryGetValue(name, out var types)) ByName[name] = types = [];
            types.Add(type);
        }
    }

    static string FullName(Type type) => type.FullName!.Replace('+', '.');
}
