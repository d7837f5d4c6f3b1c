namespace Tavit;

/// <summary>
/// Shadows that lie beside what throws them, as a draughtsman would put them. Before the stage's camera draws, everything that throws
/// shadows is drawn a little aside into a map, then everything that receives them wipes out what doesn't lie before it.
/// </summary>
public sealed class OffsetShadowCamera : Component
{
    public const float DefaultDepthBias = .002f;
    const string GlobalEnableDropShadowKeyword = "GLOBAL_ENABLE_DROP_SHADOW";
    /// <summary>Metres for an offset of 1: a little more than the shader moves what throws shadows.</summary>
    const float FarthestAside = .02f;

    static readonly PropertyId GlobalShadowOffset = "_GlobalShadowOffset", OffsetShadowMap = "_OffsetShadowMap",
        OffsetShadowDepthBias = "_OffsetShadowDepthBias", ShadowStrength = "_ShadowStrength";

    [Authored] public bool enableDistanceCulling;
    /// <summary>Metres along the view beyond which figures have no shadows.</summary>
    [Authored] public float cameraCullDistance = 20;
    [Authored] public float shadowStrength = 1;
    [Authored] public Vector2 ShadowOffset { get; set; } = new(-1, 1);
    [Authored] public float DepthBias { get; set; } = DefaultDepthBias;
    /// <summary>The one whose picture the player sees unless given.</summary>
    [Authored] Camera? mainCamera;
    [Authored] AutoRenderTarget autoRenderTarget = new(TextureFormat.R8);
    [Authored] Shader casterShader = Shader.Find("Hollenmark/OffsetShadowMapCaster"),
        receiverShader = Shader.Find("Hollenmark/OffsetShadowMapReceiver");

    /// <summary>Of the same kind as a map: what drivers prepare depends on that.</summary>
    static readonly Texture NoShadows = new(3, 3, TextureFormat.R8);

    readonly CommandList commands = new("Offset shadows");
    readonly List<OffsetShadowCasters.CharacterRecord> seen = [];
    Material casterMaterial = null!, receiverMaterial = null!;
    bool isInitialized;

    public void ResetDepthBiasToDefault() => DepthBias = DefaultDepthBias;

    public static void EnableShadows(CommandList commands) => commands.SetKeyword(GlobalEnableDropShadowKeyword, on: true);

    public static void DisableShadows(CommandList commands) => commands.SetKeyword(GlobalEnableDropShadowKeyword, on: false);

    /// <summary>Characters that come from now on find the list.</summary>
    protected override void OnCreated()
    {
        (casterMaterial, receiverMaterial) = (new(casterShader), new(receiverShader));
        OffsetShadowCasters.SlowAcquireInstance(Object);
    }

    protected override void OnEnabled()
    {
        Shader.GlobalKeywords[GlobalEnableDropShadowKeyword] = true;
        Publish(null);
    }

    protected override void OnStarted()
    {
        if (!isInitialized) Initialize();
    }

    /// <summary>Finds the view in which the shadows lie. A camera on the same object has nothing else to draw.</summary>
    public void Initialize()
    {
        isInitialized = true;
        mainCamera = mainCamera.Alive() ?? AutoLookAtTargetToggle.FindMainCamera()?.Object.Get<Camera>();
        if (mainCamera == null) Log.Error($"カメラが登録されていません！ {Object.Name}\n{nameof(mainCamera)} : {mainCamera}");
        else if (Object.Get<Camera>() is { } own && own != mainCamera) own.Enabled = false;
    }

    protected override void OnDisabled() => Publish(null);

    protected override void OnDestroyed() => autoRenderTarget.Dispose();

    /// <summary>Draws the map for the picture that comes next. <see cref="RenderEffectCameras"/> knows when.</summary>
    public void CastShadows()
    {
        if (!isInitialized) Initialize();
        commands.Clear();
        var records = OffsetShadowCasters.Instance.CharacterRecords;
        if (!IsActive || mainCamera.Alive() is not { } camera || records.Count == 0 || autoRenderTarget.AcquireRenderTexture(camera) is not { } map)
        {
            Publish(null);
            return;
        }
        seen.Clear();
        var frustum = camera.Frustum;
        for (int i = 0; i < records.Count; i++)
            if (IsVisible(records[i], camera, frustum)) seen.Add(records[i]);
        Publish(seen.Count > 0 ? map : null);
        if (seen.Count == 0) return;
        commands.SetTarget(map);
        commands.ClearTarget(Color.Black);
        commands.SetView(camera.View, camera.Projection);
        commands.Limit(FindShadows(camera));
        foreach (var record in seen)
        {
            foreach (var slot in record.Casters)
                if (Throws(slot)) commands.DrawRenderer(slot.Renderer, slot.SubMeshIndex, casterMaterial);
            foreach (var slot in record.Receivers)
                if (slot.IsDrawn) commands.DrawRenderer(slot.Renderer, slot.SubMeshIndex, receiverMaterial);
        }
        commands.Run();
    }

    /// <summary>The part of the picture where shadows can fall. Most of a body lies outside, and there is nothing to wipe out.</summary>
    Rect FindShadows(Camera camera)
    {
        var toPicture = camera.View * camera.Projection;
        var aside = new Vector3(FarthestAside * (MathF.Abs(ShadowOffset.X) + MathF.Abs(ShadowOffset.Y)));
        var area = new PictureArea();
        foreach (var record in seen)
            foreach (var slot in record.Casters)
                if (Throws(slot) && slot.Renderer.Bounds is var box) area.Add(new(box.Min - aside, box.Max + aside), toPicture);
        return area.Rect;
    }

    /// <summary>Where the processor draws, only hair does: most of what is seen of these shadows is the fringe's.</summary>
    static bool Throws(OffsetShadowCasters.SubMeshInfo slot) => slot.IsDrawn && (!Renderer.DrawsCoarsely || slot.Renderer.Object.Name == "Hair");

    /// <summary>Where the head is in sight, the character is.</summary>
    bool IsVisible(OffsetShadowCasters.CharacterRecord record, Camera camera, in Frustum frustum)
    {
        if (!record.HasActiveRenderers) return false;
        var head = record.HeadBone.Position;
        if (enableDistanceCulling && Vector3.Dot(camera.Transform.Forward, head - camera.Transform.Position) > cameraCullDistance) return false;
        float radius = record.GetWorldScaledRadius();
        for (int i = 0; i < 6; i++)
            if (Plane.DotCoordinate(frustum[i], head) < -radius) return false;
        return true;
    }

    void Publish(Texture? map)
    {
        Shader.Globals.Set(GlobalShadowOffset, ShadowOffset);
        Shader.Globals.Set(OffsetShadowDepthBias, DepthBias);
        Shader.Globals.Set(OffsetShadowMap, map ?? NoShadows);
        Shader.Globals.Set(ShadowStrength, shadowStrength);
    }
}
