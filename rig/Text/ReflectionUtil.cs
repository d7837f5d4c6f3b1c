using System.Reflection;

namespace Tavit;

/// <summary>Calls methods that a text names, for tools whose commands are written down.</summary>
public static class ReflectionUtil
{
    /// <param name="typeName">With its namespace. Of several types of that name the first that has the method counts.</param>
    public static MethodInfo? FindStaticMethod(string typeName, string methodName) => AppDomain.CurrentDomain.GetAssemblies()
        .Select(assembly => FindStaticMethod(assembly.GetType(typeName), methodName)).FirstOrDefault(method => method != null);

    static MethodInfo? FindStaticMethod(Type? type, string methodName) =>
        type?.GetMethods(BindingFlags.Public | BindingFlags.Static).FirstOrDefault(method => method.Name == methodName);

    /// <returns>False when there is no such method; the log says so.</returns>
    public static bool CallStaticMethod(string typeName, string methodName, params object?[] parameters) =>
        Call(FindStaticMethod(typeName, methodName), $"{typeName} {methodName}", parameters);

    public static bool CallStaticMethod(Type type, string methodName, params object?[] parameters) =>
        Call(FindStaticMethod(type, methodName), $"{type.Name} {methodName}", parameters);

    static bool Call(MethodInfo? method, string name, object?[] parameters)
    {
        if (method == null) Log.Error($"Method not found: {name}");
        else method.Invoke(null, parameters);
        return method != null;
    }
}
