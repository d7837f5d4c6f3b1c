using Engine;

namespace Tavit;

/// <summary>
/// Tells all shaders where characters are hidden by things that let their silhouettes through: before its camera draws, it makes a map of
/// the picture that is white there.
/// </summary>
public sealed class SilhouetteCamera : Component
{
    static readonly PropertyId Map = "_CharaShaderSilhouetteMap", Blend = "_CharaShaderSilhouetteBlend", Depth = "_DepthTex",
        Back = "_SilhouetteBack", Step = "_BlurStep";

    [Authored] public SceneSilhouetteRenderers Renderers { get; set; } = null!;
    [Authored] int textureWidth = 960, textureHeight = 540;
    [Authored] float silhouetteGlobalBlend = 1;
    /// <summary>Share of the picture's height; 0 leaves edges sharp.</summary>
    [Authored] float blurSpread = .002f;

    readonly Material material = new(Shader.Find("Character/Silhouette"));
    readonly Material across, down;
    readonly CommandList commands = new("Silhouette");
    RenderTexture? target;
    Camera camera = null!;

    public SilhouetteCamera() => (across, down) = (new(material), new(material));

    protected override void OnCreated() => camera = Object.Get<Camera>()!;

    protected override void OnEnabled() => Camera.Culling += OnCulling;

    protected override void OnDisabled()
    {
        Camera.Culling -= OnCulling;
        Shader.Globals.Set(Blend, 0f);
    }

    protected override void OnDestroyed() => target?.Dispose();

    void OnCulling(Camera drawn)
    {
        if (drawn != camera) return;
        bool isNeeded = Renderers.MaskRenderers.Count > 0 && Renderers.SilhouetteRenderers.Count > 0;
        Shader.Globals.Set(Blend, isNeeded ? silhouetteGlobalBlend : 0);
        if (!isNeeded) return;
        int width = Math.Max(textureWidth, 8), height = Math.Max(textureHeight, 8);
        target ??= new(width, height, TextureFormat.R8, depth: true) { Name = "Silhouettes" };
        commands.Clear();
        commands.RentTexture(Depth, width, height, TextureFormat.R16F, depth: true);
        Draw(Depth, Renderers.SilhouetteRenderers, pass: 0);
        Draw(target, Renderers.MaskRenderers, pass: 1);
        commands.ReturnTexture(Depth);
        if (blurSpread > 0)
        {
            across.Set(Step, new Vector2(blurSpread * height / width, 0));
            down.Set(Step, new Vector2(0, blurSpread));
            commands.RentTexture(Back, width, height, TextureFormat.R8);
            commands.FullScreen(target, Back, across, 2);
            commands.FullScreen(Back, target, down, 2);
            commands.ReturnTexture(Back);
        }
        commands.Run();
        Shader.Globals.Set(Map, target);
    }

    void Draw(CommandTexture to, IReadOnlyList<Renderer> list, int pass)
    {
        commands.SetTarget(to);
        commands.ClearTarget(Color.Black);
        commands.SetView(camera.View, camera.Projection);
        for (int i = 0; i < list.Count; i++)
        {
            if (!list[i].IsAlive || !list[i].IsActive) continue;
            for (int slot = 0; slot < list[i].Materials.Length; slot++) commands.DrawRenderer(list[i], slot, material, pass);
        }
    }
}
