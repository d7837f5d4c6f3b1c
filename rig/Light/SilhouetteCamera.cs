namespace Tavit;

/// <summary>
/// Tells all shaders where characters are hidden by things that let their silhouettes through: before its camera draws, it makes a map of
/// the picture that is white there.
/// </summary>
public sealed class SilhouetteCamera : Component
{
    static readonly PropertyId GlobalSilhouetteTexture = "_CharaShaderSilhouetteMap", GlobalSilhouetteBlend = "_CharaShaderSilhouetteBlend",
        DepthTexture = "_DepthTex", DepthScale = "_DepthScale", DepthThreshold = "_DepthThreshold", BlurSpread = "_BlurSpread",
        BlurSource = "_BlurSource";

    static readonly PropertyId[] Between = ["_SilhouetteA", "_SilhouetteB"];

    [Authored] int textureWidth = 960, textureHeight = 540;
    [Authored] TextureFormat depthTextureFormat = TextureFormat.R16F, maskTextureFormat = TextureFormat.R8;
    [Authored] float silhouetteGlobalBlend = 1;
    /// <summary>How far behind its cover a figure must be, and how suddenly it is seen then; depths are in hundreds of metres.</summary>
    [Authored] float silhouetteDepthThreshold = -.0015f, silhouetteDepthScale = 300;
    /// <summary>Pixels of the map. The nearer a figure is to its cover, the sharper it is on it.</summary>
    [Authored] float blurSpread = 10;
    [Authored] float blurDepthScale = 600;
    /// <summary>0 leaves edges sharp.</summary>
    [Authored] int blurPassCount = 3;
    [Authored] Shader maskShader = Shader.Find("Character/SilhouetteMask"), blurShader = Shader.Find("Character/SilhouetteBlur");

    readonly CommandList commands = new("Silhouette");
    Material maskMaterial = null!, blurMaterial = null!;
    RenderTexture? maskTarget;
    Camera? targetCamera;

    protected override void OnCreated()
    {
        (maskMaterial, blurMaterial) = (new(maskShader), new(blurShader));
        targetCamera = Object.Get<Camera>();
    }

    protected override void OnEnabled() => Camera.Culling += OnCulling;

    protected override void OnDisabled()
    {
        Camera.Culling -= OnCulling;
        Shader.Globals.Set(GlobalSilhouetteBlend, 0f);
    }

    protected override void OnDestroyed() => maskTarget?.Dispose();

    void OnCulling(Camera camera)
    {
        if (camera != targetCamera) return;
        bool isNeeded = SceneSilhouetteRenderers.TryGetInstance(out var registry) && registry.MaskRenderers.Count > 0
            && registry.GetTotalSilhouetteRendererCount() > 0;
        // No silhouette stays behind when its figure has gone.
        Shader.Globals.Set(GlobalSilhouetteBlend, isNeeded ? silhouetteGlobalBlend : 0);
        if (!isNeeded) return;
        registry!.SortMaskRenderers(camera);
        int width = Math.Max(textureWidth, 8), height = Math.Max(textureHeight, 8);
        if (maskTarget?.Width != width || maskTarget.Height != height || maskTarget.Format != maskTextureFormat)
        {
            maskTarget?.Dispose();
            maskTarget = new(width, height, maskTextureFormat) { Name = "Silhouettes" };
        }
        commands.Clear();
        commands.RentTexture(DepthTexture, width, height, depthTextureFormat, depth: true);
        Begin(DepthTexture);
        foreach (var list in registry.Silhouettes)
            foreach (var item in list)
                if (item.Renderer.IsAlive && item.Renderer.IsActive) commands.DrawRenderer(item.Renderer, item.MaterialIndex, item.Material);
        DrawMasks(registry);
        commands.ReturnTexture(DepthTexture);
        commands.Run();
        Shader.Globals.Set(GlobalSilhouetteTexture, maskTarget);
    }

    /// <summary>Each pass but the last goes into a texture that the next one reads. Only what covers others is ever drawn.</summary>
    void DrawMasks(SceneSilhouetteRenderers registry)
    {
        maskMaterial.Set(DepthScale, silhouetteDepthScale);
        maskMaterial.Set(DepthThreshold, silhouetteDepthThreshold);
        blurMaterial.Set(DepthScale, blurDepthScale);
        blurMaterial.Set(BlurSpread, blurSpread);
        for (int pass = 0; pass <= blurPassCount; pass++)
        {
            var (source, destination) = (Between[(pass + 1) % 2], Between[pass % 2]);
            if (pass < blurPassCount) commands.RentTexture(destination, maskTarget!.Width, maskTarget.Height, maskTextureFormat);
            if (pass > 0) commands.SetGlobal(BlurSource, (CommandTexture)source);
            Begin(pass < blurPassCount ? destination : maskTarget);
            for (int i = 0; i < registry.MaskRenderers.Count; i++)
                if (registry.MaskRenderers[i].IsActive) commands.DrawRenderer(registry.MaskRenderers[i], 0, pass == 0 ? maskMaterial : blurMaterial);
            if (pass > 0) commands.ReturnTexture(source);
        }
    }

    void Begin(CommandTexture target)
    {
        commands.SetTarget(target);
        commands.ClearTarget(Color.Black);
        commands.SetView(targetCamera!.View, targetCamera.Projection);
    }
}
