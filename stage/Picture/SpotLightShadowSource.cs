using Engine;

namespace DALU2.Live;

/// <summary>
/// What a spot light sees of the performers: red where they are in its way. The floor lies behind them and shows it as their shadow,
/// softer the farther it is from their feet. The light's camera stands on the same object.
/// </summary>
public sealed class SpotLightShadowSource : TextureSource
{
    const int ReferenceHeight = 720;
    static readonly PropertyId Map = "_SpotShadow", Light = "_SpotLight", Step = "_BlurStep", Softness = "_BlurAmount", Back = "_SpotShadowBack";

    /// <summary>Height in pixels where the stage's picture has 720.</summary>
    [Authored] int _defaultResolutionHeight = 384;
    /// <summary>Share of the height.</summary>
    [Authored] float _blur = .004f;
    /// <summary>Added to the blur from the lower to the upper edge.</summary>
    [Authored] float _blurByHeight;

    readonly CommandList blur = new("SpotLightShadowBlur");
    Camera camera = null!;
    bool isOn;

    public override Texture? Texture => camera.Target;

    public override bool IsEnabled => isOn && IsActive;

    /// <summary>Switched off it leaves no shadow.</summary>
    public void SetCameraEnabled(bool isEnabled)
    {
        camera.Enabled = isOn = isEnabled;
        Shader.Globals.Set(Map, isEnabled ? Texture : null);
    }

    protected override void OnCreated()
    {
        camera = Object.Get<Camera>()!;
        camera.ReplacementShader = Shader.Find("Stage/SpotShadow");
        camera.CullingMask = Layers.Mask(Layers.Character);
        camera.ClearColor = Color.Black;
        camera.Attach(HookPoint.AfterEverything, blur);
    }

    protected override void OnEnabled() => Camera.Culling += OnCulling;

    protected override void OnDisabled()
    {
        Camera.Culling -= OnCulling;
        SetCameraEnabled(false);
    }

    protected override void OnDestroyed() => camera.Target?.Dispose();

    protected override void OnLateUpdate()
    {
        if (!isOn || LiveMainCameraEffect.Instance is not { Initialized: true } picture) return;
        // While the stage's picture stands still, so does this one.
        camera.Enabled = picture.OpaqueCamera.Enabled;
        float height = (float)picture.Resolution.Height / ReferenceHeight * _defaultResolutionHeight;
        int rows = 4 * (int)MathF.Round(height / 4), columns = 4 * (int)MathF.Round(height * camera.SensorSize.X / camera.SensorSize.Y / 4);
        if ((camera.Target?.Width, camera.Target?.Height) != (columns, rows)) Resize(columns, rows);
    }

    void Resize(int width, int height)
    {
        camera.Target?.Dispose();
        var target = camera.Target = new(width, height, TextureFormat.R8, depth: true) { Name = "Spot light shadow" };
        Shader.Globals.Set(Map, target);
        blur.Clear();
        blur.RentTexture(Back, width, height, TextureFormat.R8);
        blur.FullScreen(target, Back, NewBlur(new((float)height / width, 0)), 1);
        blur.FullScreen(Back, target, NewBlur(new(0, 1)), 1);
    }

    Material NewBlur(Vector2 way)
    {
        var material = new Material(camera.ReplacementShader!);
        material.Set(Step, way);
        material.Set(Softness, new Vector2(_blur, _blurByHeight));
        return material;
    }

    /// <summary>Only now is the light where it will shine from.</summary>
    void OnCulling(Camera drawn)
    {
        if (drawn == camera) Shader.Globals.Set(Light, camera.View * camera.Projection);
    }
}
