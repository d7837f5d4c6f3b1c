namespace DALU2.Live;

/// <summary>When in the picture the blur happens: later, more of the transparent things are blurred too.</summary>
public enum OrderType { AfterSpaceEffect = 0, BeforeTransparentAlpha = 1, BeforeBloomEffect = 2 }

/// <summary>How a lens blurs what lies before and behind the plane in focus.</summary>
public sealed record DofSetting
{
    [Authored] public bool IsBgEnabled { get; init; }
    [Authored] public bool IsFgEnabled { get; init; }
    [Authored] public OrderType Order { get; init; } = OrderType.BeforeTransparentAlpha;
    [Authored] public bool OverrideFocusDistance { get; init; }
    /// <summary>Metres, when no target is given or it is overridden.</summary>
    [Authored] public float FocusDistance { get; init; } = 10;
    [Authored] public float Aperture { get; init; } = 1;
    [Authored] public bool OverrideFocalLength { get; init; }
    /// <summary>Millimetres; otherwise it follows from the camera's field of view.</summary>
    [Authored] public float FocalLength { get; init; } = 100;
    /// <summary>Metres around the plane that stay sharp, and over which blur begins.</summary>
    [Authored] public float FocusRange { get; init; }
    [Authored] public float FocusEdgeKnee { get; init; }
    [Authored] public float BgMultiplier { get; init; } = 1;
    [Authored] public float FgMultiplier { get; init; } = 1;
    /// <summary>A share of the picture's height.</summary>
    [Authored] public float MaxBlurSize { get; init; } = .05f;
    /// <summary>Holds back sharp things that would shine into the blur around them, and what stands in for them.</summary>
    [Authored] public float AntiBleedingRate { get; init; }
    [Authored] public Color AntiBleedingBgColor { get; init; } = Color.Black;
}

/// <summary>Blurs the stage by its distance from what is in focus.</summary>
[Runs(Late = LateOrder.GlobalShaderValues)]
public sealed class LiveDofEffect : TimelineTarget
{
    const int MaxIterations = 8;

    enum Pass { Composition, Debug, PyramidPrefilter, PyramidDown, PyramidUp, PyramidUpFinal }

    enum SchemeType { Disabled = 0, Debug = 1, Pyramid = 2 }

    readonly record struct Scheme(SchemeType Type, HookPoint CameraEvent, int Iterations);

    static readonly PropertyId Distance = "_Distance", LensCoeff = "_LensCoeff", RcpAspect = "_RcpAspect", FocusRange = "_FocusRange",
        FocusEdgeKnee = "_FocusEdgeKnee", BgMultiplier = "_BgMultiplier", FgMultiplier = "_FgMultiplier", MaxBlurSize = "_MaxBlurSize",
        AntiBleedingRate = "_AntiBleedingRate", AntiBleedingBgColor = "_AntiBleedingBgColor", BlurTex = "_BlurTex", Last = "_DofTemp1";
    static readonly PropertyId[] Downs = [.. Enumerable.Range(0, MaxIterations).Select(i => PropertyId.Of($"_DofTempDown{i}"))],
        Ups = [.. Enumerable.Range(0, MaxIterations).Select(i => PropertyId.Of($"_DofTempUp{i}"))];

    [Authored] Shader _shader = Shader.Find("Stage/DepthOfField");
    [Authored] Transform? _focusTarget;
    [Authored] Camera? _camera;
    [Authored] DofSetting _setting = new();

    Material? material;
    (int Width, int Height) resolution = (1, 1);
    Scheme scheme;

    /// <summary>The passes that were written down don't fit any more.</summary>
    public event Action? OnCommandBufferRebuildRequired;

    public bool IsEnabled => (_setting.IsBgEnabled || _setting.IsFgEnabled) && _setting.MaxBlurSize > 0;

    /// <summary>The moment of the transparent camera's picture at which the passes run.</summary>
    public HookPoint CameraEvent => scheme.CameraEvent;

    public void Initialize((int Width, int Height) resolution)
    {
        this.resolution = resolution;
        material ??= new(_shader);
    }

    public void UpdateResolution((int Width, int Height) resolution)
    {
        this.resolution = resolution;
        UpdateMaterial();
    }

    public void SetDofSetting(DofSetting setting)
    {
        _setting = setting;
        UpdateMaterial();
    }

    protected override void OnLateUpdate() => UpdateMaterial();

    void UpdateMaterial()
    {
        if (material == null || _camera == null) return;
        var wanted = IsEnabled ? UpdateLens(material, _camera) : scheme with { Type = SchemeType.Disabled };
        if (wanted == scheme) return;
        scheme = wanted;
        OnCommandBufferRebuildRequired?.Invoke();
    }

    Scheme UpdateLens(Material material, Camera camera)
    {
        var setting = _setting;
        float distance = setting.OverrideFocusDistance || _focusTarget == null ? setting.FocusDistance
            : Vector3.Dot(_focusTarget.Position - camera.Transform.Position, camera.Transform.Forward);
        distance = MathF.Max(distance, float.Epsilon);
        float film = camera.SensorSize.Y / 1000;
        float focalLength = setting.OverrideFocalLength ? setting.FocalLength / 1000
            : .5f * film / MathF.Tan(camera.FieldOfView * MathF.PI / 360);
        float lens = focalLength * focalLength / (film * setting.Aperture * MathF.Max(distance - focalLength, float.Epsilon) * 2);
        lens = Math.Clamp(lens, 0, 1);

        material.Set(Distance, distance);
        material.Set(LensCoeff, lens);
        material.Set(RcpAspect, (float)resolution.Height / resolution.Width);
        material.Set(FocusRange, setting.FocusRange);
        material.Set(FocusEdgeKnee, setting.FocusEdgeKnee);
        material.Set(BgMultiplier, setting.BgMultiplier);
        material.Set(FgMultiplier, setting.FgMultiplier);
        material.Set(MaxBlurSize, setting.MaxBlurSize);
        material.Set(AntiBleedingRate, setting.AntiBleedingRate);
        material.Set(AntiBleedingBgColor, setting.AntiBleedingBgColor.ToLinear().Vector);
        material.Keywords["_DOF_BG_FG"] = setting is { IsBgEnabled: true, IsFgEnabled: true };
        material.Keywords["_DOF_BG"] = setting is { IsBgEnabled: true, IsFgEnabled: false };
        material.Keywords["_DOF_FG"] = setting is { IsBgEnabled: false, IsFgEnabled: true };

        float blur = setting.IsFgEnabled ? setting.MaxBlurSize : Math.Clamp(lens * setting.BgMultiplier, 0, setting.MaxBlurSize);
        int iterations = (int)Math.Clamp(MathF.Floor(MathF.Log2(blur * resolution.Height) - .5f), 1, MaxIterations);
        var moment = setting.Order switch
        {
            OrderType.AfterSpaceEffect => HookPoint.BeforeOpaque,
            OrderType.BeforeTransparentAlpha => HookPoint.BeforeTransparent,
            _ => HookPoint.BeforeImageEffects,
        };
        return new(SchemeType.Pyramid, moment, iterations);
    }

    /// <summary>Blurs a picture in place; adds nothing while the effect is off.</summary>
    public void BuildCommandBuffer(CommandList commands, RenderTexture destination)
    {
        if (scheme.Type != SchemeType.Pyramid) return;
        int count = scheme.Iterations, width = resolution.Width / 2, height = resolution.Height / 2;
        for (int i = 0; i < count; i++)
        {
            commands.RentTexture(Downs[i], width, height);
            commands.RentTexture(Ups[i], width, height);
            (width, height) = (Math.Max(width / 2, 1), Math.Max(height / 2, 1));
        }
        commands.RentTexture(Last, width, height);
        Draw(destination, Downs[0], Pass.PyramidPrefilter);
        for (int i = 0; i < count; i++) Draw(Downs[i], i < count - 1 ? Downs[i + 1] : Last, Pass.PyramidDown);
        for (int i = count - 1; i >= 0; i--)
        {
            commands.SetGlobal(BlurTex, (CommandTexture)Downs[i]);
            Draw(i < count - 1 ? Ups[i + 1] : Last, Ups[i], i == 0 ? Pass.PyramidUpFinal : Pass.PyramidUp);
        }
        Draw(Ups[0], destination, Pass.Composition);
        commands.ReturnTexture(Last);
        for (int i = 0; i < count; i++)
        {
            commands.ReturnTexture(Downs[i]);
            commands.ReturnTexture(Ups[i]);
        }

        void Draw(CommandTexture source, CommandTexture target, Pass pass) => commands.FullScreen(source, target, material!, (int)pass);
    }
}
