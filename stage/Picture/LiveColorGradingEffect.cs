namespace DALU2.Live;

/// <summary>
/// Grades the finished picture by a table of colours, which is baked anew with every picture: 32 slices of 32 × 32 side by side.
/// </summary>
[Runs(Late = LateOrder.GlobalShaderValues)]
public sealed class LiveColorGradingEffect : TimelineTarget
{
    const int Lut2DSize = 32;

    static readonly PropertyId Lut2DParams = "_Lut2D_Params", Lut2D = "_Lut2D", PostExposure = "_PostExposure", ColorBalance = "_ColorBalance",
        ColorFilter = "_ColorFilter", HueSatCon = "_HueSatCon", MixerRed = "_ChannelMixerRed", MixerGreen = "_ChannelMixerGreen",
        MixerBlue = "_ChannelMixerBlue", Lift = "_Lift", InvGamma = "_InvGamma", Gain = "_Gain";

    [Authored] Shader _lut2DBaker = Shader.Find("Hidden/Stage/Lut2DBaker");
    [Authored] ColorGradingSetting _setting = new();

    readonly ToneCurve toneCurve = new();
    Material? material;
    RenderTexture? table;
    bool wasEnabled;

    Material Material => material ??= new(_lut2DBaker);

    public void SetSetting(ColorGradingSetting setting) => _setting = setting;

    /// <summary>Tells the pass that applies the table.</summary>
    /// <returns>True when grading was switched since the last call.</returns>
    public bool UpdateUberMaterial(Material material)
    {
        material.Keywords["COLOR_GRADING_HDR_2D"] = _setting.IsEnabled;
        material.Set(PostExposure, LiveMathUtil.Exp2(_setting.postExposure));
        bool hasChanged = wasEnabled != _setting.IsEnabled;
        wasEnabled = _setting.IsEnabled;
        return hasChanged;
    }

    public void BuildCommand(CommandList commands)
    {
        if (!_setting.IsEnabled) return;
        table ??= new(Lut2DSize * Lut2DSize, Lut2DSize) { Name = "Color Grading Strip Lut" };
        commands.FullScreen(CommandTexture.None, table, Material);
        commands.SetGlobal(Lut2DParams, new Vector4(1f / table.Width, 1f / table.Height, table.Height - 1, 0));
        commands.SetGlobal(Lut2D, table);
    }

    protected override void OnLateUpdate()
    {
        if (_setting.IsEnabled) UpdateLut2DMaterial(_setting);
    }

    void UpdateLut2DMaterial(ColorGradingSetting setting)
    {
        const float size = Lut2DSize;
        Material.Set(Lut2DParams, new Vector4(size, .5f / (size * size), .5f / size, size / (size - 1)));
        Material.Set(ColorBalance, new Vector4(LiveColorUtil.ComputeColorBalance(setting.Temperature, setting.Tint), 0));
        Material.Set(ColorFilter, setting.ColorFilter.Vector);
        Material.Set(HueSatCon, new Vector4(setting.HueShift / 360, setting.Saturation / 100 + 1, setting.Contrast / 100 + 1, 0));
        Material.Set(MixerRed, new Vector4(setting.MixerRedOutRedIn, setting.MixerRedOutGreenIn, setting.MixerRedOutBlueIn, 0) / 100);
        Material.Set(MixerGreen, new Vector4(setting.MixerGreenOutRedIn, setting.MixerGreenOutGreenIn, setting.MixerGreenOutBlueIn, 0) / 100);
        Material.Set(MixerBlue, new Vector4(setting.MixerBlueOutRedIn, setting.MixerBlueOutGreenIn, setting.mixerBlueOutBlueIn, 0) / 100);
        Material.Set(Lift, new Vector4(AroundGrey(setting.Lift, .2f, 0), 0));
        Material.Set(InvGamma, new Vector4(Vector3.One / Vector3.Max(AroundGrey(setting.Gamma, .8f, 1), new(.001f)), 0));
        Material.Set(Gain, new Vector4(AroundGrey(setting.Gain, .8f, 1), 0));
        Material.Keywords["TONEMAPPING_NEUTRAL"] = setting.Tonemapper == Tonemapper.Neutral;
        Material.Keywords["TONEMAPPING_CUSTOM"] = setting.Tonemapper == Tonemapper.Custom;
        if (setting.Tonemapper == Tonemapper.Custom) toneCurve.Apply(setting, Material);
    }

    /// <summary>A wheel's colour without its own brightness, which the fourth part sets instead.</summary>
    static Vector3 AroundGrey(Vector4 wheel, float strength, float offset)
    {
        var color = new Vector3(wheel.X, wheel.Y, wheel.Z) * strength;
        float grey = .2126f * color.X + .7152f * color.Y + .0722f * color.Z;
        return color - new Vector3(grey) + new Vector3(wheel.W * strength + offset);
    }

    protected override void OnDestroyed() => table?.Dispose();
}
