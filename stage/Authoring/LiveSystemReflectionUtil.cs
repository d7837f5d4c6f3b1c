using System.Reflection;

namespace DALU2;

/// <summary>Looks into any object by name, for the search of a fault in a running show.</summary>
public static class LiveSystemReflectionUtil
{
    const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;

    /// <summary>Calls a method without arguments, be it public or not.</summary>
    /// <returns>Its answer; null when there is no such method.</returns>
    public static object? Invoke(object obj, string methodName) => obj.GetType().GetMethod(methodName, Own, [])?.Invoke(obj, null);

    /// <summary>Writes all methods of an object into the log.</summary>
    public static void DumpMethodInfo(object obj) => Log.Info($"METHODS FOR : {obj.GetType().Name}{string.Concat(obj.GetType().GetMethods(Own)
        .Select(method => $"\nFunction :{method.Name}({string.Join(", ", method.GetParameters().Select(parameter => parameter.ParameterType.Name))})"))}");
}
