namespace Tavit;

/// <summary>
/// Lets the camera on its object fill four pictures at once: what is seen, its normals and depth, its colours, and its gloss. Any number of
/// <see cref="PBRDeferredPointLight"/> then light what they hold, whatever stands there.
/// </summary>
[Runs(Late = LateOrder.GlobalShaderValues)]
public sealed class PBRDeferredRenderTextures : Component
{
    /// <summary>Shows the finished picture.</summary>
    [Authored] public Material? deferredRenderMaterial;

    RenderTexture? mainColorTexture, normalDepthTexture, diffuseColorTexture, colorRoughnessTexture;

    protected override void OnStarted() => ReacquireTextures();

    protected override void OnLateUpdate()
    {
        var screen = Screen.Area;
        if (mainColorTexture == null || (mainColorTexture.Width, mainColorTexture.Height) != (screen.Width, screen.Height)) ReacquireTextures();
        if (Object.Get<Camera>() is not { } camera || normalDepthTexture == null) return;
        var values = Shader.Globals;
        values.Set("_ViewRange", camera.Far);
        values.Set("_InverseViewRange", 1 / camera.Far);
        values.Set("_NormalDepthMap", normalDepthTexture);
        values.Set("_DiffuseColorMap", diffuseColorTexture);
        values.Set("_ColorRoughnessMap", colorRoughnessTexture);
    }

    /// <summary>Makes the pictures anew, as large as the screen.</summary>
    public void ReacquireTextures()
    {
        var screen = Screen.Area;
        if (Object.Get<Camera>() is not { } camera || deferredRenderMaterial == null || screen.IsEmpty) return;
        DisposeTextures();
        normalDepthTexture = new(screen.Width, screen.Height, TextureFormat.Rgba32F);
        diffuseColorTexture = new(screen.Width, screen.Height, TextureFormat.Rgba8);
        colorRoughnessTexture = new(screen.Width, screen.Height, TextureFormat.Rgba8);
        mainColorTexture = new(screen.Width, screen.Height, TextureFormat.Rgba8, depth: true)
        {
            Beside = [normalDepthTexture, diffuseColorTexture, colorRoughnessTexture],
        };
        camera.Target = mainColorTexture;
        deferredRenderMaterial.Set("_MainTex", mainColorTexture);
    }

    protected override void OnDestroyed()
    {
        if (Object.Get<Camera>() is { } camera && camera.Target == mainColorTexture) camera.Target = null;
        DisposeTextures();
    }

    void DisposeTextures()
    {
        foreach (var texture in (RenderTexture?[])[mainColorTexture, normalDepthTexture, diffuseColorTexture, colorRoughnessTexture]) texture?.Dispose();
    }
}
