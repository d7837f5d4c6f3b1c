namespace Tavit;

/// <summary>
/// Looks along a light at all figures below an object and keeps how far away they are. Whatever reads the map lies in their shadow. The camera
/// stands on the same object; while it is switched off, the last shadow stays.
/// </summary>
[Runs(Late = LateOrder.GlobalShaderValues)]
public sealed class ShadowCamera : Component
{
    public const string Keyword = "GLOBAL_ENABLE_DROP_SHADOW";

    static readonly PropertyId ViewMatrix = "ShadowLightViewMtx", ProjectionMatrix = "ShadowLightProjMtx", Map = "ShadowMap", LightDirection = "ShadowLightDir",
        Strength = "ShadowStrength", Bias = "ShadowBias", Noise = "ShadowNoiseTexture", NoiseSpread = "ShadowNoiseSpread";

    [Authored] public float shadowStrength = 1;
    /// <summary>How often, in seconds, it looks for new figures.</summary>
    [Authored] public float updateInterval = .01f;
    [Authored] public Texture? noiseTexture;
    [Authored] public float shadowNoiseSpread = .001f, shadowBias = .0018f;
    [Authored] public SceneObject shadowLight = null!;
    [Authored] SceneObject? shadowTarget;
    /// <summary>Only figures are on it, and only while the map is drawn.</summary>
    [Authored] public int renderLayer = 30;
    [Authored] public int shadowMapResolution = 2048;
    [Authored] public TextureFormat shadowMapFormat = TextureFormat.R32F;
    [Authored] public Shader? shadowMapShader;

    readonly List<Renderer> casters = [], figures = [], found = [];
    readonly List<Animator> animators = [];
    readonly List<int> layers = [];
    Camera camera = null!;
    float untilNextLook;

    public RenderTexture? RenderTarget { get; private set; }

    public bool IsInitialized => RenderTarget != null;

    public void SetShadowTarget(SceneObject rootObject)
    {
        shadowTarget = rootObject;
        RefreshTargets();
    }

    public void RefreshTargets() => untilNextLook = 0;

    protected override void OnStarted()
    {
        camera = Object.Get<Camera>() ?? throw new InvalidOperationException($"{this} has no camera.");
        RenderTarget = new(shadowMapResolution, shadowMapResolution, shadowMapFormat, depth: true) { Name = "ShadowMap" };
        (camera.Target, camera.ReplacementShader, camera.ReplacementTag) = (RenderTarget, shadowMapShader, "");
        (camera.Enabled, camera.IsOrthographic) = (true, true);
    }

    protected override void OnEnabled()
    {
        Camera.Culling += OnCulling;
        Camera.Rendered += OnRendered;
        Shader.GlobalKeywords[Keyword] = true;
    }

    /// <summary>Other shadows use the same word: those on figures, and those of a scene that comes before this one has gone.</summary>
    protected override void OnDisabled()
    {
        Camera.Culling -= OnCulling;
        Camera.Rendered -= OnRendered;
        Shader.GlobalKeywords[Keyword] = Scene.FindAnywhere<ShadowCamera>() is { IsActive: true }
            || Scene.FindAnywhere<OffsetShadowCamera>() is { IsActive: true };
    }

    protected override void OnDestroyed() => RenderTarget?.Dispose();

    protected override void OnLateUpdate()
    {
        if (!camera.IsActive) return;
        camera.CullingMask = 1u << renderLayer;
        untilNextLook -= Time.Delta;
        if (untilNextLook <= 0 && shadowTarget.Alive() is { } target)
        {
            untilNextLook = updateInterval;
            casters.Clear();
            figures.Clear();
            animators.Clear();
            target.FindAll(casters, inactive: true);
            target.FindAll(animators, inactive: true);
            foreach (var animator in animators) animator.Object.FindAll(figures, inactive: true);
        }
        Fit();
        var values = Shader.Globals;
        values.Set(ViewMatrix, camera.View);
        values.Set(ProjectionMatrix, camera.Projection);
        values.Set(Map, RenderTarget);
        values.Set(LightDirection, new Vector4(shadowLight.Transform.Forward, 0));
        values.Set(Strength, shadowStrength);
        values.Set(Bias, shadowBias);
        values.Set(Noise, noiseTexture);
        values.Set(NoiseSpread, shadowNoiseSpread);
    }

    /// <summary>All figures, with a little air round them: a floor below the same object would make their shadows coarse.</summary>
    void Fit()
    {
        Bounds? all = null;
        foreach (var part in figures.Count > 0 ? figures : casters)
            if (part.IsAlive) all = all?.Join(part.Bounds) ?? part.Bounds;
        var box = all ?? default;
        var half = box.Size / 2;
        var light = shadowLight.Transform;
        Transform.SetPlace(box.Center - light.Forward * ((camera.Far - camera.Near) / 2), Turn.Look(light.Forward, light.Up));
        camera.OrthographicSize = MathF.Max(MathF.Max(half.X, MathF.Max(half.Y, half.Z)), .01f) * 1.2f;
    }

    void OnCulling(Camera culling)
    {
        if (culling != camera) return;
        found.Clear();
        layers.Clear();
        foreach (var caster in casters)
        {
            if (!caster.IsAlive) continue;
            found.Add(caster);
            layers.Add(caster.Object.Layer);
            caster.Object.Layer = renderLayer;
        }
    }

    void OnRendered(Camera rendered)
    {
        if (rendered != camera) return;
        // Backwards: an object with two renderers gets its own layer last.
        for (int i = found.Count - 1; i >= 0; i--) found[i].Object.Layer = layers[i];
    }
}

/// <summary>Is there while the map is.</summary>
public sealed class DropShadowPlane : Component
{
    [Authored] public ShadowCamera? shadowCamera;

    protected override void OnUpdate()
    {
        if (shadowCamera.Alive() is { } camera && Object.Get<Renderer>() is { } renderer) renderer.Enabled = camera.IsInitialized && camera.Enabled;
    }
}

/// <summary>Switches such shadows on and off, with all that lies below its object.</summary>
public sealed class ShadowEnabler : Component
{
    [Authored] public bool enableShadows;
    bool? lastEnableShadows;

    protected override void OnUpdate()
    {
        if (enableShadows != lastEnableShadows) SetShadowsEnabled(enableShadows);
    }

    public void SetShadowsEnabled(bool isEnabled)
    {
        lastEnableShadows = enableShadows = isEnabled;
        foreach (var child in Transform.Children) child.Object.Active = isEnabled;
        Shader.GlobalKeywords[ShadowCamera.Keyword] = isEnabled;
    }
}
