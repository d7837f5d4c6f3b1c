using System.Text.RegularExpressions;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>One variant of a pass on the card. It remembers what it was sent, so that only changes travel.</summary>
sealed partial class ShaderProgram
{
    readonly Shader shader;
    readonly uint name;
    readonly List<Uniform> uniforms = [];
    readonly List<Block> blocks = [];

    sealed class Uniform(int location, UniformType type, int id)
    {
        public readonly int Location = location, Id = id;
        public readonly UniformType Type = type;
        /// <summary>The unit of a texture, and whether it is read as on screen.</summary>
        public int Unit;
        public bool IsRaw;
        public Texture Default = Texture.White;
        public long Sent = -1;
    }

    sealed record Block(uint Place, int Id, int Size, UniformArray Empty);

    /// <exception cref="ShaderException">The driver refuses the text.</exception>
    public ShaderProgram(Shader shader, string vertex, string fragment, List<string> files)
    {
        this.shader = shader;
        var gl = GraphicsDevice.Gl;
        name = gl.CreateProgram();
        uint[] stages = [Compile(ShaderType.VertexShader, vertex, files), Compile(ShaderType.FragmentShader, fragment, files)];
        foreach (uint stage in stages) gl.AttachShader(name, stage);
        gl.LinkProgram(name);
        foreach (uint stage in stages) gl.DeleteShader(stage);
        if (gl.GetProgram(name, ProgramPropertyARB.LinkStatus) == 0) throw Fault(gl.GetProgramInfoLog(name), files);
        Pipeline.Use(name);
        FindUniforms();
        FindBlocks();
    }

    uint Compile(ShaderType type, string source, List<string> files)
    {
        var gl = GraphicsDevice.Gl;
        uint stage = gl.CreateShader(type);
        gl.ShaderSource(stage, source);
        gl.CompileShader(stage);
        return gl.GetShader(stage, ShaderParameterName.CompileStatus) != 0 ? stage : throw Fault(gl.GetShaderInfoLog(stage), files);
    }

    /// <summary>Drivers write "2:15(7): error", "2(15) : error" or "ERROR: 2:15:"; the first number is the file's.</summary>
    ShaderException Fault(string log, List<string> files)
    {
        string line = log.Split('\n').FirstOrDefault(l => l.Contains("error", StringComparison.OrdinalIgnoreCase)) ?? log;
        var place = Place().Match(line);
        return place.Success && int.Parse(place.Groups[1].ValueSpan) is var file && file < files.Count
            ? new($"{files[file]}:{place.Groups[2].Value}: {line[(place.Index + place.Length)..].Trim(' ', ':')}")
            : new($"{shader.Name}: {line.Trim()}");
    }

    [GeneratedRegex(@"(\d+)[:(](\d+)(\(\d+\))?\)?")]
    private static partial Regex Place();

    void FindUniforms()
    {
        var gl = GraphicsDevice.Gl;
        int units = 0;
        for (uint i = 0, count = (uint)gl.GetProgram(name, ProgramPropertyARB.ActiveUniforms); i < count; i++)
        {
            string uniformName = gl.GetActiveUniform(name, i, out _, out var type);
            int location = gl.GetUniformLocation(name, uniformName);
            // Those in blocks have no location.
            if (location < 0) continue;
            var uniform = new Uniform(location, type, PropertyId.Of(uniformName));
            uniforms.Add(uniform);
            if (type != UniformType.Sampler2D) continue;
            uniform.Unit = units++;
            gl.Uniform1(location, uniform.Unit);
            uniform.IsRaw = shader.Property(uniform.Id)?.Kind == "picture";
            uniform.Default = shader.Defaults.GetTexture(uniform.Id) ?? Texture.White;
        }
    }

    void FindBlocks()
    {
        var gl = GraphicsDevice.Gl;
        for (uint i = 0, count = (uint)gl.GetProgram(name, ProgramPropertyARB.ActiveUniformBlocks); i < count; i++)
        {
            gl.GetActiveUniformBlockName(name, i, 256, out _, out string blockName);
            gl.GetActiveUniformBlock(name, i, UniformBlockPName.DataSize, out int size);
            gl.UniformBlockBinding(name, i, i);
            blocks.Add(new(i, PropertyId.Of(blockName[..^ShaderProperty.BlockSuffix.Length]), size, new()));
        }
    }

    /// <summary>Makes the program the current one and sends what changed since it was last used.</summary>
    public void Use(in ValueLayers values)
    {
        Pipeline.Use(name);
        foreach (var uniform in uniforms)
        {
            var value = values.Find(uniform.Id);
            if (uniform.Type == UniformType.Sampler2D) Pipeline.Bind(uniform.Unit, value?.Texture, uniform.Default, uniform.IsRaw);
            else if ((value?.Version ?? 0) != uniform.Sent) Send(uniform, value);
        }
        foreach (var block in blocks) (values.Find(block.Id)?.Array ?? block.Empty).Bind(block.Place, block.Size);
    }

    static void Send(Uniform uniform, ShaderValue? value)
    {
        var gl = GraphicsDevice.Gl;
        var v = value?.Sent ?? default;
        switch (uniform.Type)
        {
            case UniformType.Float: gl.Uniform1(uniform.Location, v.X); break;
            case UniformType.Int or UniformType.Bool: gl.Uniform1(uniform.Location, (int)v.X); break;
            case UniformType.FloatVec2: gl.Uniform2(uniform.Location, v.X, v.Y); break;
            case UniformType.FloatVec3: gl.Uniform3(uniform.Location, v.X, v.Y, v.Z); break;
            case UniformType.FloatVec4: gl.Uniform4(uniform.Location, v.X, v.Y, v.Z, v.W); break;
            case UniformType.FloatMat4: Send(uniform.Location, value?.Matrix ?? Matrix4x4.Identity); break;
        }
        uniform.Sent = value?.Version ?? 0;
    }

    /// <summary>Our rows are the card's columns, so nothing has to be turned.</summary>
    static unsafe void Send(int location, Matrix4x4 matrix) => GraphicsDevice.Gl.UniformMatrix4(location, 1, false, (float*)&matrix);
}
