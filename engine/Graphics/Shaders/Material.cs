using System.Globalization;

namespace Engine;

/// <summary>How a surface looks: a shader, values for its properties, and keywords that choose its variant.</summary>
public sealed class Material : ShaderValues
{
    int? queue;

    public Material(Shader shader, string? name = null) => (Shader, Name) = (shader, name ?? shader.Name);

    /// <summary>A copy with values of its own.</summary>
    public Material(Material source, string? name = null)
    {
        (Shader, Name, queue) = (source.Shader, name ?? source.Name, source.queue);
        CopyFrom(source);
        Keywords.Replace(source.Keywords.Names);
    }

    public string Name { get; set; }

    public Shader Shader { get; set; }

    public KeywordSet Keywords { get; } = new();

    /// <summary>
    /// Lower ones are drawn earlier; above <see cref="Shader.LastOpaqueQueue"/> from far to near. The shader's own unless set.
    /// </summary>
    public int Queue
    {
        get => queue ?? Shader.Queue;
        set => queue = value;
    }

    /// <summary>True when the shader declares the property or a value is set here.</summary>
    public override bool Has(PropertyId id) => Find(id) != null || Shader.Declares(id);

    /// <summary>Reading falls back on the shader's default; drawing asks for globals in between.</summary>
    internal override ShaderValue? Find(int id) => FindOwn(id) ?? Shader.Defaults.FindOwn(id);

    /// <summary>
    /// An authored material: <c>&lt;Material shader="Stage/Floor" _Gloss="0.5" _Color="FFE11F" keywords="FOG" /&gt;</c>. Values are read as
    /// the shader declares them; textures are paths.
    /// </summary>
    /// <exception cref="MarkupException">A property or value doesn't fit the shader.</exception>
    internal static Material Read(string text, string path, IAssetSource source)
    {
        var element = Markup.Parse(text, path);
        string shader = (string?)element.Attribute("shader") ?? throw new MarkupException(path, element, "A material needs a \"shader\".");
        string name = path[(path.LastIndexOf('/') + 1)..];
        var material = new Material((Shader?)source.Load(shader, typeof(Shader)) ?? Shader.Find(shader), name);
        // The log has said why; the material keeps its place.
        if (material.Shader.IsBroken) return material;
        foreach (var attribute in element.Attributes())
        {
            try
            {
                switch (attribute.Name.LocalName)
                {
                    case "shader": break;
                    case "name": material.Name = attribute.Value; break;
                    case "queue": material.Queue = int.Parse(attribute.Value, CultureInfo.InvariantCulture); break;
                    case "keywords": material.Keywords.Replace(attribute.Value.Split(' ', StringSplitOptions.RemoveEmptyEntries)); break;
                    case var property: material.Shader.Property(property).Read(attribute.Value, material, source); break;
                }
            }
            catch (Exception e) when (e is FormatException or KeyNotFoundException or FileNotFoundException)
            {
                throw new MarkupException(path, attribute, $"{attribute.Name}=\"{attribute.Value}\": {e.Message}", e);
            }
        }
        return material;
    }

    public override string ToString() => Name;
}
