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
        mainColorTexture = new(screen.Width, screen.Height, TextureFormat.Rgba8, depth: true) { Beside = [normalDepthTexture, diffuseColorTexture, colorRoughnessTexture] };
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

/// <summary>Is drawn as a flat mesh over everything within its reach, so that it costs only the pixels that it lights.</summary>
public sealed class PBRDeferredPointLight : PhysicalLight
{
    static readonly PropertyId ColorAndAreaRadius = "_ColorAndAreaRadius", WorldPosition = "_WorldPosition";

    [Authored] public Shader? pointLightShader;
    /// <summary>Sees the mesh, which always faces it.</summary>
    [Authored] public Camera? pointLightCamera;
    [Authored] public float range = 10, areaLightRadius;
    /// <summary>Of the mesh for a reach of one metre.</summary>
    [Authored] public float meshScale = .1f;

    Material? material;

    protected override void OnStarted()
    {
        if (Object.Get<Renderer>() is { } renderer) renderer.Enabled = true;
        ReacquireMaterial();
    }

    public void ReacquireMaterial()
    {
        if (material != null || pointLightShader == null) return;
        material = new(pointLightShader);
        if (Object.Get<Renderer>() is { } renderer) renderer.Materials = [material];
    }

    public void ComputeLightColorAndRange(out Color lightColor, out float lightRange) =>
        (lightColor, lightRange) = (ComputeLightColor(), Lamp?.Range ?? range);

    protected override void OnLateUpdate()
    {
        areaLightRadius = MathF.Max(areaLightRadius, 0);
        ComputeLightColorAndRange(out var light, out float reach);
        ReacquireMaterial();
        if (material == null || pointLightCamera.Alive() is not { } camera) return;
        reach = MathF.Max(reach, .001f);
        Transform.LocalScale = new(reach * meshScale, 1, reach * meshScale);
        Transform.Rotation = Turn.Look(-camera.Transform.Forward, camera.Transform.Up) * Turn.FromAngles(90, 0, 0);
        material.Set(ColorAndAreaRadius, new Vector4(light.R, light.G, light.B, areaLightRadius));
        material.Set(WorldPosition, new Vector4(Transform.Position, 1 / (reach * reach)));
    }
}
