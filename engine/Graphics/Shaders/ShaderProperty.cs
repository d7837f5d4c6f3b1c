using System.Globalization;

namespace Engine;

/// <summary>A value that a shader's text declares.</summary>
/// <param name="Kind">
/// "float", "int", "vector", "color", "matrix", "texture", or "picture": a texture that is read as seen on screen.
/// </param>
/// <param name="Length">0 for a single value.</param>
sealed record ShaderProperty(string Name, string Kind, int Length)
{
    static readonly Dictionary<string, string> Types = new()
    {
        ["float"] = "float", ["int"] = "int", ["vector"] = "vec4", ["color"] = "vec4", ["matrix"] = "mat4", ["texture"] = "sampler2D",
        ["picture"] = "sampler2D",
    };

    static readonly Dictionary<string, Texture> Plain =
        new[] { Texture.White, Texture.Black, Texture.Clear, Texture.Gray }.ToDictionary(texture => texture.Name);

    public const string BlockSuffix = "Block";

    public PropertyId Id { get; } = Name;

    public static bool IsKind(string kind) => Types.ContainsKey(kind);

    /// <summary>
    /// How the program declares it. Arrays get a block of their own, since plain uniforms have room for few vectors only.
    /// </summary>
    public string Declaration => Length == 0 ? $"uniform {Types[Kind]} {Name};"
        : $"layout(std140) uniform {Name}{BlockSuffix} {{ {Types[Kind]} {Name}[{Length}]; }};";

    /// <summary>Sets what a text says: numbers between spaces or commas, a colour as "FFE11F", a texture's path or "White".</summary>
    /// <exception cref="FormatException">It doesn't fit the kind.</exception>
    /// <exception cref="FileNotFoundException">There is no such texture.</exception>
    public void Read(string text, ShaderValues into, IAssetSource source)
    {
        switch (Kind)
        {
            case "texture" or "picture":
                into.Set(Id, Plain.GetValueOrDefault(text) ?? (Texture?)source.Load(text, typeof(Texture))
                    ?? throw new FileNotFoundException("There is no such texture."));
                break;
            case "color":
                into.Set(Id, Color.Parse(text));
                break;
            case "matrix":
                throw new FormatException("A matrix can't be written as text.");
            default:
                float[] numbers = [.. text.Split([' ', ','], StringSplitOptions.RemoveEmptyEntries)
                    .Select(part => float.Parse(part, CultureInfo.InvariantCulture))];
                if (numbers.Length != (Kind == "vector" ? 4 : 1)) throw new FormatException($"\"{text}\" is no {Kind}.");
                if (Kind == "vector") into.Set(Id, new Vector4(numbers)); else into.Set(Id, numbers[0]);
                break;
        }
    }
}
