using System.Text;

namespace Engine;

/// <summary>One pass of a shader with a program for each variant that was asked for.</summary>
sealed class ShaderPass
{
    static readonly string Prelude = ShaderFiles.Embedded("Prelude")!, FullScreen = ShaderFiles.Embedded("FullScreen")!;
    readonly Shader shader;
    readonly ShaderText file;
    readonly PassText text;
    readonly Dictionary<ulong, ShaderProgram> programs = [];

    public ShaderPass(Shader shader, ShaderText file, PassText text, int number) =>
        (this.shader, this.file, this.text, Number) = (shader, file, text, number);

    public string Name => text.Name;

    public int Number { get; }

    public bool IsFullScreen => text.Vertex == null;

    public ReadOnlySpan<StateValue> States => text.States;

    public string Tag(string name) => text.Tags.GetValueOrDefault(name, "");

    /// <param name="variant">From <see cref="Shader.VariantOf"/>.</param>
    public ShaderProgram Program(ulong variant)
    {
        if (programs.TryGetValue(variant, out var program)) return program;
        try
        {
            var (vertex, fragment) = Texts(variant);
            program = new(shader, vertex, fragment, file.Files);
        }
        catch (ShaderException e)
        {
            Log.Error(e.Message);
            program = shader.StandIn(this);
        }
        return programs[variant] = program;
    }

    /// <summary>Both stages, as the driver gets them.</summary>
    public (string Vertex, string Fragment) Texts(ulong variant) => (Source("VERTEX", variant), Source("FRAGMENT", variant));

    string Source(string stage, ulong variant)
    {
        var source = new StringBuilder($"#version {GraphicsDevice.ShaderVersion} core\n").Append("#define ").Append(stage).Append('\n');
        for (int i = 0; i < file.Keywords.Count; i++)
            if ((variant >> i & 1) != 0) source.Append("#define ").Append(file.Keywords[i]).Append('\n');
        source.Append(Prelude).Append(file.Common).Append(text.Common);
        if (IsFullScreen) source.Append("noperspective varying vec2 uv;\n");
        return source.Append(stage == "VERTEX" ? text.Vertex?.ToString() ?? FullScreen : text.Fragment.ToString()).ToString();
    }
}
