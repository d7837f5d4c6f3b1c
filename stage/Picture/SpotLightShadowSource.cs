namespace DALU2.Live;

/// <summary>
/// What a spot light sees of the performers: red where they are in its way. The floor lies behind them and shows it as their shadow. The
/// light's camera stands on the same object.
/// </summary>
public sealed class SpotLightShadowSource : TextureSource
{
    const int ReferenceHeight = 720, MaxIterationsWithBias = 8;

    /// <summary>The blur shader's passes.</summary>
    enum Pass { Halve, Double }

    static readonly PropertyId Map = "_SpotShadow", Light = "_SpotLight", BlurAmount = "_BlurAmount", MaxBlurSize = "_MaxBlurSize", MipLevel = "_MipLevel";
    static readonly PropertyId[] Temps = [.. Enumerable.Range(0, MaxIterationsWithBias).Select(i => PropertyId.Of($"_ShadowTemp{i}"))];

    /// <summary>One light's shadow lies on the floor; those of others are only for screens.</summary>
    [Authored] bool _fallsOnFloor;
    [Authored] Shader _shadowCasterShader = Shader.Find("Stage/SpotShadow");
    [Authored] Shader _blurShader = Shader.Find("Stage/SpotShadowBlur");
    /// <summary>Height in pixels where the stage's picture has 720.</summary>
    [Authored] int _defaultResolutionHeight = 384;
    /// <summary>Samples per pixel; otherwise as many as the stage has.</summary>
    [Authored] bool _overrideMsaa;
    [Authored] int _msaa = 4;
    [Authored] bool _enableBlur;
    /// <summary>How often the shadow is halved, at one place of the picture and with each whole way from there to the right and upwards.</summary>
    [Authored] float _blur = 1;
    [Authored] Vector2 _blurByUvFocus = new(.5f), _blurByUvAmount;
    [Authored] float _maxBlurSize = 4;

    readonly CommandList blurCommands = new("SpotLightShadowBlur");
    Material blurMaterial = null!;
    Camera camera = null!;
    RenderTexture? texture;
    bool isOn;
    int halvings;
    (bool IsOn, float FieldOfView) made;

    public override Texture? Texture => texture;

    public override bool IsEnabled => isOn && IsActive;

    /// <summary>Larger pictures need more halvings for the same softness.</summary>
    float Bias => texture == null ? 0 : MathF.Log2((float)texture.Height / _defaultResolutionHeight);

    /// <summary>Switched off it leaves no shadow.</summary>
    public void SetCameraEnabled(bool isEnabled)
    {
        camera.Enabled = isOn = isEnabled;
        Publish(isEnabled);
    }

    /// <summary>Floors without this shadow have one thing less to work out for each pixel.</summary>
    void Publish(bool isShown)
    {
        if (!_fallsOnFloor) return;
        Shader.Globals.Set(Map, isShown ? texture : null);
        Shader.GlobalKeywords["SPOT_SHADOW"] = isShown;
    }

    public override void Rest()
    {
        base.Rest();
        SetCameraEnabled(made.IsOn);
        SetCameraSetting(made.FieldOfView);
        BuildBlur();
        UpdateBlur();
    }

    /// <param name="fieldOfView">Vertical, in degrees.</param>
    public void SetCameraSetting(float fieldOfView) => camera.FieldOfView = fieldOfView;

    /// <summary>May be called in every frame.</summary>
    public void SetBlur(bool isEnabled, float size, float focusX, float focusY, float amountX, float amountY, float maxSize)
    {
        _enableBlur = isEnabled;
        if (isEnabled) (_blur, _blurByUvFocus, _blurByUvAmount, _maxBlurSize) = (size, new(focusX, focusY), new(amountX, amountY), maxSize);
        if (CountHalvings() != halvings) BuildBlur();
        if (isEnabled) UpdateBlur();
    }

    /// <summary>As many as the softest place needs.</summary>
    int CountHalvings()
    {
        if (!_enableBlur || texture == null) return 0;
        float widest = Math.Clamp(_blur + MathF.Abs(_blurByUvAmount.X) + MathF.Abs(_blurByUvAmount.Y), 0, _maxBlurSize);
        return Math.Clamp((int)MathF.Ceiling(Bias + widest), 0, MaxIterationsWithBias);
    }

    protected override void OnCreated()
    {
        camera = Object.Get<Camera>() ?? NewCamera();
        made = (isOn = camera.Enabled, camera.FieldOfView);
        (camera.ReplacementShader, camera.ReplacementTag, camera.ClearColor) = (_shadowCasterShader, "RenderType", Color.Black);
        camera.Attach(HookPoint.AfterEverything, blurCommands);
        blurMaterial = new(_blurShader);
    }

    Camera NewCamera()
    {
        var made = Object.Add<Camera>();
        (made.Depth, made.CullingMask) = (-2, Layers.Mask(Layers.Character));
        return made;
    }

    protected override void OnEnabled()
    {
        Camera.Culling += OnCulling;
        if (LiveMainCameraEffect.Instance is not { } main) return;
        main.ResolutionUpdateEvent += UpdateCameraTarget;
        if (main.Initialized) UpdateCameraTarget(main.Resolution);
    }

    protected override void OnDisabled()
    {
        Camera.Culling -= OnCulling;
        if (LiveMainCameraEffect.HasInstance) LiveMainCameraEffect.Instance!.ResolutionUpdateEvent -= UpdateCameraTarget;
        if (isOn) Publish(isShown: false);
        texture?.Dispose();
        (camera.Enabled, camera.Target, texture) = (false, null, null);
    }

    /// <summary>While the stage's picture stands still, so does this one.</summary>
    protected override void OnLateUpdate()
    {
        camera.Enabled = isOn && LiveMainCameraEffect.IsDrawing;
    }

    void UpdateCameraTarget((int Width, int Height) main)
    {
        camera.Aspect = camera.SensorSize.X / camera.SensorSize.Y;
        float height = (float)main.Height / ReferenceHeight * _defaultResolutionHeight;
        int samples = _overrideMsaa ? _msaa : LiveMainCameraEffect.Instance!.QualitySetting.OpaqueMsaa;
        camera.Target = texture ??= new(1, 1, TextureFormat.R8, depth: true) { Name = "Spot light shadow" };
        texture.Resize(InFours(height * camera.Aspect), InFours(height), samples);
        if (isOn) Publish(isShown: true);
        BuildBlur();
        UpdateBlur();

        static int InFours(float pixels) => 4 * (int)MathF.Round(pixels / 4);
    }

    void UpdateBlur()
    {
        blurMaterial.Set(BlurAmount, new Vector4(_blurByUvAmount, 0, Bias + _blur - Vector2.Dot(_blurByUvAmount, _blurByUvFocus)));
        blurMaterial.Set(MaxBlurSize, Bias + _maxBlurSize);
    }

    void BuildBlur()
    {
        blurCommands.Clear();
        halvings = CountHalvings();
        if (texture == null) return;
        var (width, height) = (texture.Width, texture.Height);
        for (int i = 0; i < halvings; i++)
        {
            (width, height) = (Math.Max(width / 2, 1), Math.Max(height / 2, 1));
            blurCommands.RentTexture(Temps[i], width, height, TextureFormat.R8);
            Draw(i, At(i - 1), At(i), Pass.Halve);
        }
        for (int i = halvings - 1; i >= 0; i--)
        {
            Draw(i, At(i), At(i - 1), Pass.Double);
            blurCommands.ReturnTexture(Temps[i]);
        }

        CommandTexture At(int level) => level < 0 ? texture : Temps[level];

        void Draw(int level, CommandTexture source, CommandTexture target, Pass pass)
        {
            blurCommands.SetGlobal(MipLevel, level);
            blurCommands.FullScreen(source, target, blurMaterial, (int)pass);
        }
    }

    /// <summary>Only now is the light where it will shine from.</summary>
    void OnCulling(Camera drawn)
    {
        if (drawn == camera && _fallsOnFloor) Shader.Globals.Set(Light, camera.View * camera.Projection);
    }
}
