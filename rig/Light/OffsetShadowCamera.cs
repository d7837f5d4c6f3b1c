using Engine;

namespace Tavit;

/// <summary>
/// Shadows that lie beside what throws them, as a draughtsman would put them. Before the stage's camera draws, everything that throws
/// shadows is drawn a little aside into a map, then everything that receives them wipes out what doesn't lie before it.
/// </summary>
public sealed class OffsetShadowCamera : Component
{
    public const float DefaultDepthBias = .002f;
    const string GlobalEnableDropShadowKeyword = "GLOBAL_ENABLE_DROP_SHADOW";

    static readonly PropertyId GlobalShadowOffset = "_GlobalShadowOffset", OffsetShadowMap = "_OffsetShadowMap",
        OffsetShadowDepthBias = "_OffsetShadowDepthBias", ShadowStrength = "_ShadowStrength";

    [Authored] public bool enableDistanceCulling;
    /// <summary>Metres along the view beyond which nobody has shadows.</summary>
    [Authored] public float cameraCullDistance = 20;
    [Authored] public float shadowStrength = 1;
    [Authored] public Vector2 ShadowOffset { get; set; } = new(-1, 1);
    [Authored] public float DepthBias { get; set; } = DefaultDepthBias;
    [Authored] Camera? mainCamera;

    /// <summary>Of the same kind as a map: what drivers prepare depends on that.</summary>
    static readonly Texture NoShadows = new(3, 3, TextureFormat.R8);

    readonly Material casterMaterial = new(Shader.Find("Hollenmark/OffsetShadowMapCaster")),
        receiverMaterial = new(Shader.Find("Hollenmark/OffsetShadowMapReceiver"));
    readonly AutoRenderTarget autoRenderTarget = new(TextureFormat.R8);
    readonly CommandList commands = new("Offset shadows");

    public void ResetDepthBiasToDefault() => DepthBias = DefaultDepthBias;

    public static void EnableShadows(CommandList commands) => commands.SetKeyword(GlobalEnableDropShadowKeyword, true);

    public static void DisableShadows(CommandList commands) => commands.SetKeyword(GlobalEnableDropShadowKeyword, false);

    protected override void OnEnabled()
    {
        Shader.GlobalKeywords[GlobalEnableDropShadowKeyword] = true;
        Publish(null);
        Camera.Culling += OnCulling;
    }

    /// <summary>Characters that come from now on find the list.</summary>
    protected override void OnCreated() => OffsetShadowCasters.SlowAcquireInstance(Object);

    protected override void OnDisabled()
    {
        Camera.Culling -= OnCulling;
        Publish(null);
    }

    protected override void OnDestroyed() => autoRenderTarget.Dispose();

    void OnCulling(Camera camera)
    {
        if (camera == (mainCamera ??= OutlineController.FindCamera(Object))) CastShadows(camera);
    }

    void CastShadows(Camera camera)
    {
        commands.Clear();
        var records = OffsetShadowCasters.Instance.CharacterRecords;
        if (records.Count == 0 || autoRenderTarget.AcquireRenderTexture(camera) is not { } map)
        {
            Publish(null);
            return;
        }
        bool hasBegun = false;
        for (int i = 0; i < records.Count; i++)
        {
            if (!IsVisible(records[i], camera)) continue;
            if (!hasBegun) Begin(camera, map);
            hasBegun = true;
            if (Draw(records[i].Casters, casterMaterial)) Draw(records[i].Receivers, receiverMaterial);
        }
        Publish(hasBegun ? map : null);
        if (hasBegun) commands.Run();
    }

    void Begin(Camera camera, RenderTexture map)
    {
        commands.SetTarget(map);
        commands.ClearTarget(Color.Black);
        commands.SetView(camera.View, camera.Projection);
    }

    bool Draw(OffsetShadowCasters.SubMeshInfo[] slots, Material material)
    {
        bool hasDrawn = false;
        foreach (var slot in slots)
        {
            if (!slot.IsDrawn) continue;
            commands.DrawRenderer(slot.Renderer, slot.SubMeshIndex, material);
            hasDrawn = true;
        }
        return hasDrawn;
    }

    bool IsVisible(OffsetShadowCasters.CharacterRecord record, Camera camera)
    {
        if (!record.HasActiveRenderers) return false;
        Vector3 head = record.HeadBone.Position, eye = camera.Transform.Position;
        if (enableDistanceCulling && Vector3.Dot(camera.Transform.Forward, head - eye) > cameraCullDistance) return false;
        var radius = new Vector3(record.GetWorldScaledRadius());
        return camera.Frustum.Touches(new(head - radius, head + radius));
    }

    void Publish(Texture? map)
    {
        Shader.Globals.Set(GlobalShadowOffset, ShadowOffset);
        Shader.Globals.Set(OffsetShadowDepthBias, DepthBias);
        Shader.Globals.Set(OffsetShadowMap, map ?? NoShadows);
        Shader.Globals.Set(ShadowStrength, shadowStrength);
    }
}
