using System.Text;

namespace Engine;

/// <summary>Where shaders' texts come from: the makers' own folder, the shipped resources, the engine itself.</summary>
static class ShaderFiles
{
    public static string? Folder;

    /// <returns>Null when there is no such file.</returns>
    public static string? Read(string name)
    {
        if (PathOf(name) is { } path && File.Exists(path)) return File.ReadAllText(path);
        return Resources.Load<string>(name) ?? Embedded(name);
    }

    /// <summary>When the file last changed; the beginning of time for files outside the makers' folder.</summary>
    public static DateTime ChangeOf(string name) =>
        PathOf(name) is { } path && File.Exists(path) ? File.GetLastWriteTimeUtc(path) : default;

    public static string? Embedded(string name)
    {
        using var stream = typeof(ShaderFiles).Assembly.GetManifestResourceStream($"{name}.glsl");
        return stream == null ? null : new StreamReader(stream, Encoding.UTF8).ReadToEnd();
    }

    static string? PathOf(string name) => Folder == null ? null : Path.Combine(Folder, name + ".glsl");
}
