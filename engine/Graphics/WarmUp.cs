namespace Engine;

/// <summary>
/// Draws things once out of sight. Drivers prepare a shader only when it is first drawn with, for each kind of target, mesh and
/// blending anew, and that may take a fifth of a second: long enough to be seen later.
/// </summary>
public static class WarmUp
{
    static readonly Mesh Speck = NewSpeck();

    /// <summary>All renderers below an object, switched off or not, as they will be drawn into such a target.</summary>
    public static void Run(SceneObject tree, RenderTexture target) => Draw(target, () =>
    {
        foreach (var renderer in tree.FindAll<Renderer>(inactive: true))
        {
            Game.Window?.ShowLife();
            for (int slot = 0; slot < renderer.Materials.Length; slot++)
                if (renderer.Materials[slot] is { } material && renderer.TryGetPart(slot, out var part)) part.Draw(material, null);
        }
    });

    /// <summary>Every pass of a material with the keywords it has now, as it will be drawn on something with bones.</summary>
    public static void Run(Material material, RenderTexture target) => Draw(target, () =>
    {
        var speck = MeshBuffer.Of(Speck);
        speck.SetWays(stackalloc Vector4[9]);
        foreach (var pass in material.Shader.Passes)
        {
            Game.Window?.ShowLife();
            if (pass.IsFullScreen) Drawing.FullScreen(null, material, pass.Number);
            else new DrawPart(speck, new(0, 3), Matrix4x4.Identity, null, null).Draw(pass, material.Shader, material);
        }
    });

    static void Draw(RenderTexture target, Action draw)
    {
        if (!GraphicsDevice.IsOpen) return;
        var small = RenderTexturePool.Rent(8, 8, target.Format, target.HasDepth, target.Samples);
        Rendering.BeginPicture();
        Pipeline.SetTarget(small);
        draw();
        RenderTexturePool.Return(small);
    }

    static Mesh NewSpeck()
    {
        var mesh = new Mesh { Name = "Speck", Positions = new Vector3[3], Indices = [0, 1, 2] };
        mesh.Changed();
        return mesh;
    }
}
