using System.Collections.Concurrent;
using System.Reflection;

namespace Engine;

/// <summary>A field or property that content may set.</summary>
public sealed class AuthoredMember
{
    static readonly ConcurrentDictionary<Type, AuthoredMember[]> Known = [];
    readonly FieldInfo? variable;
    readonly PropertyInfo? property;

    AuthoredMember(MemberInfo member) => (variable, property) = (member as FieldInfo, member as PropertyInfo);

    public string Name => variable?.Name ?? property!.Name;

    public Type Type => variable?.FieldType ?? property!.PropertyType;

    /// <summary>All authored members of a type, those of base types first, in the order of their declaration.</summary>
    public static AuthoredMember[] Of(Type type) => Known.GetOrAdd(type, static type =>
    {
        var members = new List<AuthoredMember>();
        if (type.BaseType is { } parent) members.AddRange(Of(parent));
        const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        var own = type.GetMembers(Own).Where(m => m.IsDefined(typeof(AuthoredAttribute), false)).OrderBy(m => m.MetadataToken);
        foreach (var member in own)
        {
            // An override replaces its base's entry.
            members.RemoveAll(m => m.property != null && m.Name == member.Name);
            members.Add(new(member));
        }
        return [.. members];
    });

    /// <summary>The member of this name. In markup all of them may begin with a small letter.</summary>
    public static AuthoredMember? Find(Type type, string name) => Array.Find(Of(type), m => m.Name == name)
        ?? Array.Find(Of(type), m => char.ToLowerInvariant(m.Name[0]) == name[0] && m.Name.AsSpan(1).SequenceEqual(name.AsSpan(1)));

    public bool IsMarked<T>() where T : Attribute => (variable ?? (MemberInfo)property!).IsDefined(typeof(T));

    public object? Get(object owner) => variable != null ? variable.GetValue(owner) : property!.GetValue(owner);

    public void Set(object owner, object? value)
    {
        if (variable != null) variable.SetValue(owner, value); else property!.SetValue(owner, value);
    }
}
