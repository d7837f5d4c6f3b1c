namespace Engine;

/// <summary>Some triangles with everything that belongs to them but the shader.</summary>
readonly record struct DrawPart(MeshBuffer Buffer, SubMesh Indices, Matrix4x4 World, ShaderValues? Values, ShaderValues? SlotValues)
{
    /// <param name="shader">The material's own, or one that stands in for it.</param>
    public void Draw(ShaderPass pass, Shader shader, Material material)
    {
        Pipeline.Begin(pass, shader, material, Values, SlotValues, World);
        Buffer.Draw(Indices);
    }

    /// <summary>One pass of a material, or all that draw surfaces.</summary>
    public void Draw(Material material, int? number)
    {
        foreach (var pass in material.Shader.Passes)
            if (number == null ? !pass.IsFullScreen : number == pass.Number) Draw(pass, material.Shader, material);
    }
}
