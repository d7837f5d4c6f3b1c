using DALU2.Live.ColorV2;

namespace DALU2.Live;

/// <summary>
/// Haze and coloured light in the depth of the stage: one pass over the solid picture, which also carries its depth over to the
/// transparent one.
/// </summary>
[Runs(Late = LateOrder.GlobalShaderValues)]
public sealed class LiveSpaceEffect : TimelineTarget
{
    public const int AfterForwardAlphaPass = 0, AfterEverything = 1;
    public const float DefaultMaxDepth = 40, DefaultMaxRange = 40;

    static readonly PropertyId CameraPos = "_CameraPos", LookUvMatrix = "_LookUvMatrix", HeightFogVector = "_HeightFogVector",
        HeightFogColor = "_HeightFogColor", HeightFogCoefficient = "_HeightFogCoefficient", Temp = "_Temp";
    static readonly PropertyId[] BoundaryAxes = ["_HeightFogBoundary1Axis", "_HeightFogBoundary2Axis"];

    [Authored] Shader _shader = Shader.Find("Stage/SpaceEffect");
    [Authored] Camera? _camera;

    [Authored] public bool IsFogEnabled, IsBackFlareEnabled, IsScreenEffectEnabled, IsOverlayEnabled, IsHeightFogEnabled;
    [Authored] public FlareSetting FogSetting = new(), BackFlareSetting = new(), ScreenEffectFlareSetting = new(), OverlaySetting = new();
    [Authored] public HeightFogSettingType HeightFogSetting = new();

    [Authored] ColorObject? _fogColorObject, _backFlareColorObject, _screenEffectColorObject, _overlayColorObject, _heightFogColorObject;
    [Authored] LiveColorView? _fogColor, _backFlareColor, _screenEffectColor, _overlayColor, _heightFogColor;

    static readonly FlareNames Fog = new("Fog", "FOG"), BackFlare = new("BackFlare", "BACK_FLARE"),
        ScreenEffect = new("ScreenEffect", "SCREEN_EFFECT"), Overlay = new("Overlay", "OVERLAY");

    Material? material;

    /// <summary>The first effect was switched on, or the last one off.</summary>
    public event Action? OnHasEffectsChanged;

    /// <summary>Without effects colour and depth are only carried over.</summary>
    public bool HasEffects { get; private set; }

    sealed record FlareNames(PropertyId Transform, PropertyId Color1, PropertyId Color2, PropertyId Depth, string Keyword)
    {
        public FlareNames(string name, string keyword)
            : this($"_{name}Transform", $"_{name}Color1", $"_{name}Color2", $"_{name}Depth", keyword) { }

        public string TwoColors { get; } = $"{Keyword}_2_COLORS";
    }

    Material Material => material ??= new(_shader);

    public void Initialize()
    {
        UpdateKeywordFog();
        UpdateKeywordBackFlare();
        UpdateKeywordScreenEffect();
        UpdateKeywordOverlay();
        UpdateKeywordHeightFog();
    }

    public override void Rest()
    {
        base.Rest();
        Initialize();
    }

    void NoticeEffects()
    {
        bool now = Material.Keywords.Names.Count > 0;
        if (now == HasEffects) return;
        HasEffects = now;
        OnHasEffectsChanged?.Invoke();
    }

    public void BuildCommandBuffer(CommandList commands, CommandTexture source, RenderTexture destination)
    {
        if (HasEffects || destination.Samples > 1)
        {
            AddBlitCommand(commands, source, destination, AfterForwardAlphaPass);
            return;
        }
        commands.Copy(source, destination);
        commands.CopyDepth(source, destination);
    }

    public void AddBlitCommand(CommandList commands, CommandTexture source, CommandTexture destination, int pass)
    {
        commands.SetKeyword("COPY_DEPTH", on: true);
        if (source != destination)
        {
            commands.FullScreen(source, destination, Material, pass);
            return;
        }
        commands.RentTexture(Temp, 0, 0);
        commands.Copy(source, Temp);
        commands.FullScreen(Temp, destination, Material, pass);
        commands.ReturnTexture(Temp);
    }

    // Keywords follow the switches only here: after changing a switch, call the matching one.

    public void UpdateKeywordFog() => UpdateKeyword(Fog, IsFogEnabled, FogSetting);

    public void UpdateKeywordBackFlare() => UpdateKeyword(BackFlare, IsBackFlareEnabled, BackFlareSetting);

    public void UpdateKeywordScreenEffect() => UpdateKeyword(ScreenEffect, IsScreenEffectEnabled, ScreenEffectFlareSetting);

    public void UpdateKeywordOverlay() => UpdateKeyword(Overlay, IsOverlayEnabled, OverlaySetting);

    void UpdateKeyword(FlareNames names, bool isEnabled, FlareSetting setting)
    {
        Material.Keywords[names.Keyword] = isEnabled && !setting.UseSecondColor;
        Material.Keywords[names.TwoColors] = isEnabled && setting.UseSecondColor;
        NoticeEffects();
    }

    public void UpdateKeywordHeightFog()
    {
        int boundaries = IsHeightFogEnabled ? HeightFogSetting.BoundaryCount : -1;
        Material.Keywords["HEIGHT_FOG"] = boundaries == 0;
        Material.Keywords["HEIGHT_FOG_1_BOUNDARY"] = boundaries == 1;
        Material.Keywords["HEIGHT_FOG_2_BOUNDARY"] = boundaries == 2;
        NoticeEffects();
    }

    public bool RequiresHeightFogKeywordUpdate(HeightFogSettingType newSetting) => newSetting.BoundaryCount != HeightFogSetting.BoundaryCount;

    public Color GetFogColor() => SourceOf(_fogColorObject, _fogColor);

    public Color GetBackFlareColor() => SourceOf(_backFlareColorObject, _backFlareColor);

    public Color GetScreenEffectColor() => SourceOf(_screenEffectColorObject, _screenEffectColor);

    public Color GetOverlayColor() => SourceOf(_overlayColorObject, _overlayColor);

    public Color GetHeightFogColor() => SourceOf(_heightFogColorObject, _heightFogColor);

    static Color SourceOf(ColorObject? colorObject, LiveColorView? view) => colorObject?.GetGammaColor() ?? view?.ShownColor ?? Color.White;

    public static Color NormalizeColor(Color color) =>
        new(Math.Clamp(color.R, 0, 1), Math.Clamp(color.G, 0, 1), Math.Clamp(color.B, 0, 1), color.A);

    /// <summary>From a place in the picture to the shape, whose edge is 1 away from its middle.</summary>
    public Matrix4x4 GetEffectTransform(FlareSetting setting)
    {
        float scale = MathF.Max(setting.Scale, .01f);
        return LiveSpaceEffectUtil.GetReferenceAspectSpaceMatrix(_camera?.Aspect ?? 16f / 9)
            * Matrix4x4.CreateTranslation(-setting.PositionX, -setting.PositionY, 0)
            * Matrix4x4.CreateScale(16f / 9, 1, 0)
            * Matrix4x4.CreateRotationZ(-setting.Rotation * MathF.PI / 180)
            * Matrix4x4.CreateScale((1 - setting.DistortionX) / scale, (1 - setting.DistortionY) / scale, 1 / scale);
    }

    public static Vector4 GetDepthParams(FlareSetting setting)
    {
        float range = MathF.Max(setting.Range, .01f);
        return new(-setting.Depth / range, 1 / range, 0, 0);
    }

    /// <summary>Linear, and multiplied by its alpha.</summary>
    public static Vector4 PremultiplyAlpha(Color color, float extraAlpha)
    {
        float alpha = color.A * extraAlpha;
        var linear = color.ToLinear();
        return new(linear.R * alpha, linear.G * alpha, linear.B * alpha, alpha);
    }

    /// <summary>A plane whose distance is -1 at one wall and 1 at the other.</summary>
    public static Vector4 GetHeightFogBoundaryAxis(HeightFogBoundary boundary)
    {
        var axis = boundary.Axis switch { AxisType.X => Vector3.UnitX, AxisType.Y => Vector3.UnitY, _ => Vector3.UnitZ };
        axis = Vector3.Transform(axis, TurnOf(boundary.Direction, 90));
        float half = MathF.Abs(boundary.Max - boundary.Min) / 2;
        return new(axis / half, -(boundary.Max + boundary.Min) / 2 / half);
    }

    static Quaternion TurnOf(Vector2 direction, float degreesAboutY) =>
        Turn.About(Vector3.UnitY, direction.X * degreesAboutY) * Turn.About(Vector3.UnitX, direction.Y * 90);

    protected override void OnLateUpdate()
    {
        if (IsFogEnabled) UpdateFlare(Fog, FogSetting, GetFogColor(), clamps: false);
        if (IsBackFlareEnabled) UpdateFlare(BackFlare, BackFlareSetting, GetBackFlareColor(), clamps: false);
        if (IsScreenEffectEnabled) UpdateFlare(ScreenEffect, ScreenEffectFlareSetting, GetScreenEffectColor(), clamps: true);
        if (IsOverlayEnabled) UpdateFlare(Overlay, OverlaySetting, GetOverlayColor(), clamps: true);
        if (IsHeightFogEnabled && _camera != null) UpdateHeightFog(_camera);
    }

    void UpdateFlare(FlareNames names, FlareSetting setting, Color source, bool clamps)
    {
        Color first = setting.Color1.Times(source), second = setting.Color2;
        if (clamps) (first, second) = (NormalizeColor(first), NormalizeColor(second));
        var color1 = PremultiplyAlpha(first, setting.BlendRate);
        Material.Set(names.Transform, GetEffectTransform(setting));
        Material.Set(names.Color1, color1);
        Material.Set(names.Color2, PremultiplyAlpha(second, setting.BlendRate) - color1);
        Material.Set(names.Depth, GetDepthParams(setting));
    }

    void UpdateHeightFog(Camera camera)
    {
        var place = camera.Transform;
        float slope = MathF.Tan(camera.FieldOfView * MathF.PI / 360), wide = slope * camera.Aspect;
        Vector3 across = place.Right * wide, up = place.Up * slope, corner = place.Forward - across - up;
        Material.Set(CameraPos, new Vector4(place.Position, 0));
        Material.Set(LookUvMatrix, new Matrix4x4(
            2 * across.X, 2 * across.Y, 2 * across.Z, 0, 2 * up.X, 2 * up.Y, 2 * up.Z, 0, 0, 0, 0, 0, corner.X, corner.Y, corner.Z, 0));

        var fog = HeightFogSetting;
        var direction = Vector3.Transform(Vector3.UnitZ, TurnOf(fog.Direction, 180)) / fog.Spread;
        Material.Set(HeightFogVector, new Vector4(direction, 0));
        Material.Set(HeightFogColor, PremultiplyAlpha(GetHeightFogColor().Times(fog.Color), fog.BlendRate));
        Material.Set(HeightFogCoefficient, fog.Intensity * MathF.Exp(-Vector3.Dot(direction, place.Position - fog.Origin)));
        int next = 0;
        if (fog.Boundary1Enabled) Material.Set(BoundaryAxes[next++], GetHeightFogBoundaryAxis(fog.Boundary1));
        if (fog.Boundary2Enabled) Material.Set(BoundaryAxes[next], GetHeightFogBoundaryAxis(fog.Boundary2));
    }
}
