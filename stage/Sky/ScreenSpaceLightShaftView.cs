namespace DALU2.Live;

/// <summary>
/// Shafts of light round a place: how far light gets in each direction is measured in the solid picture, in a tiny texture of directions and distances,
/// and then drawn as a fan.
/// </summary>
[Runs(Late = LateOrder.Beams)]
public sealed class ScreenSpaceLightShaftView : Component
{
    public enum DepthModeType { Foreground = 0, ZTest = 1, DepthFade = 2 }

    enum Pass { Cover, Gather, Keep }

    const float ReferenceAspectRatio = 1.7777778f;
    const int RenderTextureHeight = 64;

    static readonly PropertyId ToScreenSpace = "_ToScreenSpace", KernelRadiusId = "_KernelRadius", DepthCenter = "_DepthCenter", DepthRangeId = "_DepthRange",
        AngleMin = "_AngleMin", AngleMax = "_AngleMax", CenterPos = "_CenterPos", Weight = "_Weight", ShadingFactorId = "_ShadingFactor", MainTex = "_MainTex",
        MaxScreenRadius = "_MaxScreenRadius", ColorId = "_Color", Power = "_Power", FadeDistanceId = "_FadeDistance", ZTest = "_ZTest",
        AngleSoftness = "_AngleSoftness";

    [Authored] Shader _samplerShader = Shader.Find("Stage/ShaftSampler"), _viewShader = Shader.Find("Stage/Shaft");
    [Authored] float _maxScreenRadius = 4;
    /// <summary>Half the opening round the object's own direction, in degrees.</summary>
    [Authored] float _angleRange = 180;
    [Authored] float _angleSoftness;
    /// <summary>How many directions are told apart.</summary>
    [Authored] int _resolutionX = 64;

    Material sampler = null!, view = null!;
    Material[] both = [];
    MeshRenderer renderer = null!;
    RenderTexture coverage1 = null!, coverage2 = null!, shafts = null!;
    bool isEnabled, isClipChanging;

    public Color Color { get; set; }
    public float Intensity { get; set; }
    public float Contrast { get; set; }
    public float ShadingFactor { get; set; }
    public float FadeDistance { get; set; }
    public float KernelRadius { get; set; }
    public float DepthRange { get; set; }
    public DepthModeType DepthMode { get; set; }
    /// <summary>The larger, the sooner shafts follow what stands in their way.</summary>
    public float RefreshSpeed { get; set; } = 6;

    /// <summary>Measures and draws.</summary>
    public bool IsEnabled
    {
        get => isEnabled;
        set
        {
            value &= IsActive;
            if (isEnabled == value || LiveMainCameraEffect.Instance is not { } picture) return;
            isEnabled = value;
            if (value) picture.AddCustomOpaqueCommand(Measure); else picture.RemoveCustomOpaqueCommand(Measure);
        }
    }

    /// <summary>What was measured before doesn't count any more.</summary>
    public void OnClipChange() => isClipChanging = true;

    protected override void OnCreated()
    {
        both = [sampler = new(_samplerShader), view = new(_viewShader)];
        (coverage1, coverage2, shafts) = (NewMap("LightShaftCoverageMap1"), NewMap("LightShaftCoverageMap2"), NewMap("LightShaftTexture"));
        renderer = new SceneObject("Shafts", Transform) { Layer = Object.Layer }.Add<MeshRenderer>();
        (renderer.Mesh, renderer.Materials, renderer.Enabled) = (NewFan(), [view], false);
    }

    RenderTexture NewMap(string name) =>
        new(_resolutionX, RenderTextureHeight, TextureFormat.R8) { Name = name, WrapX = TextureWrap.Repeat, WrapY = TextureWrap.Clamp };

    /// <summary>Columns are directions, rows are distances.</summary>
    Mesh NewFan()
    {
        const int rows = RenderTextureHeight;
        var mesh = new Mesh
        {
            Name = nameof(ScreenSpaceLightShaftView),
            Positions = [.. Enumerable.Range(0, (_resolutionX + 1) * rows).Select(i => new Vector3(i / rows / (float)_resolutionX, i % rows / (float)rows, 0))],
            Indices = [.. Enumerable.Range(0, _resolutionX).SelectMany(column => Enumerable.Range(0, rows - 1).SelectMany(row =>
            {
                int a = rows * column + row;
                return (int[])[a, a + 1, a + rows + 1, a + rows + 1, a + rows, a];
            }))],
        };
        mesh.Changed();
        return mesh;
    }

    protected override void OnDisabled() => IsEnabled = false;

    protected override void OnDestroyed()
    {
        foreach (var map in new[] { coverage1, coverage2, shafts }) map.Dispose();
    }

    void Measure(CommandList commands, RenderTexture opaqueTexture)
    {
        commands.FullScreen(opaqueTexture, coverage1, sampler, (int)Pass.Cover);
        commands.FullScreen(coverage1, coverage2, sampler, (int)Pass.Gather);
        commands.FullScreen(coverage2, shafts, sampler, (int)Pass.Keep);
    }

    protected override void OnLateUpdate()
    {
        renderer.Enabled = false;
        if (!isEnabled || LiveMainCameraEffect.Instance is not { TransparentCamera.IsActive: true } picture) return;
        var camera = LiveApplication.Instance.MainCamera;
        float aspect = picture.Aspect;
        var toScreen = aspect >= ReferenceAspectRatio ? new Vector2(1 / aspect, 1) : new Vector2(1, aspect) / ReferenceAspectRatio;
        var place = Vector3.Transform(Transform.Position, camera.View);
        var center = camera.ToViewport(Transform.Position);
        // From metres at the light's distance to halves of the picture's height.
        float scale = -1 / (MathF.Tan(camera.FieldOfView * MathF.PI / 360) * place.Z);

        var direction = Vector3.TransformNormal(Transform.Forward, camera.View);
        bool hasDirection = direction.X * direction.X + direction.Y * direction.Y > 1e-6f;
        float middle = hasDirection ? MathF.Atan2(direction.Y, direction.X) : 0, half = hasDirection ? _angleRange * MathF.PI / 180 : MathF.PI;
        foreach (var material in both)
        {
            material.Set(ToScreenSpace, new Vector4(toScreen, 0, 0));
            material.Set(KernelRadiusId, scale * KernelRadius);
            material.Set(DepthCenter, -place.Z);
            material.Set(DepthRangeId, DepthRange);
            material.Set(AngleMin, middle - half);
            material.Set(AngleMax, middle + half);
            material.Set(CenterPos, new Vector4(center.X, center.Y, 0, 0));
            material.Set(MaxScreenRadius, _maxScreenRadius);
        }
        sampler.Set(Weight, isClipChanging ? 1 : Math.Clamp(RefreshSpeed * Time.Delta, 0, 1));
        sampler.Set(ShadingFactorId, ShadingFactor);
        view.Set(ColorId, Color.FromVector(Color.Vector * Intensity));
        view.Set(Power, Contrast);
        view.Set(FadeDistanceId, scale * FadeDistance);
        view.Set(AngleSoftness, hasDirection ? _angleSoftness : 0);
        view.Set(MainTex, shafts);
        view.Keywords["FADE_DEPTH"] = DepthMode == DepthModeType.DepthFade;
        view.Set(ZTest, (int)(DepthMode == DepthModeType.ZTest ? Compare.Less : Compare.Always));
        // The fan has no place in the world; it must only be in sight.
        renderer.Transform.Position = camera.Transform.Position + camera.Transform.Forward * 3;
        renderer.Enabled = place.Z < 0;
        isClipChanging = false;
    }
}

public sealed class ScreenSpaceLightShaftSettingTimelineTrack() : Track<ScreenSpaceLightShaftView>("Setting")
{
    protected override MixerBehaviour CreateMixer() => new Mixer();

    protected override void Release(ScreenSpaceLightShaftView target) => target.IsEnabled = false;

    sealed class Mixer : MixerBehaviour
    {
        const float Least = .01f;
        MixerInput? current;

        protected override void OnFrame(in TimelineFrame frame)
        {
            MixerInput? now = null;
            foreach (var input in Inputs)
                if (input.Weight > Least) now = input;
            // Nor does a measurement from before a jump.
            if (now != null && (now != current || frame.Delta == 0)) (frame.Target as ScreenSpaceLightShaftView)?.OnClipChange();
            current = now;
        }
    }
}

public sealed class ScreenSpaceLightShaftSettingTimelineClip : TellingClip<ScreenSpaceLightShaftView>
{
    [Authored] public bool IsEnabled;
    [Authored] public Color Color = Color.White;
    [Authored] public float Intensity = 1, Contrast = 2, ShadingFactor = 1, FadeDistance = 1, KernelRadius = 1, DepthRange = 4, RefreshSpeed = 6;
    [Authored] public ScreenSpaceLightShaftView.DepthModeType DepthMode = ScreenSpaceLightShaftView.DepthModeType.ZTest;

    protected override void Tell(ScreenSpaceLightShaftView view, in TimelineFrame frame)
    {
        view.IsEnabled = IsEnabled;
        if (!IsEnabled) return;
        (view.Color, view.Intensity, view.Contrast, view.ShadingFactor) = (Color, Intensity, Contrast, ShadingFactor);
        (view.FadeDistance, view.KernelRadius, view.DepthRange, view.DepthMode, view.RefreshSpeed) =
            (FadeDistance, KernelRadius, DepthRange, DepthMode, RefreshSpeed);
    }
}
