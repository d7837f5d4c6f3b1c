/*
 * Writes the current values of colour objects into shader properties through one
 * MaterialPropertySetter in each late update. Enabling comes first: it looks up the setter and
 * turns the gradation names into ids. After that, plain colours go out by name, and gradations go
 * out through those ids as a colour array with its settings.
 */
using DALU2.Live.ColorV2;

namespace DALU2.Live;

/// <summary>Feeds colour objects into materials every frame.</summary>
[Runs(Late = LateOrder.Screens)]
public sealed class MaterialColorSetter : Component
{
    public sealed class PropertySetting
    {
        [Authored] public ColorObject? Color;
        [Authored] public string ColorPropertyName = "";
        /// <summary>When given, brightness goes there and the colour comes without it.</summary>
        [Authored] public string ColorMultiplierPropertyName = "";
    }

    public sealed class GradationPropertySetting
    {
        [Authored] public ColorObject? Color;
        /// <summary>The shader's names begin with it.</summary>
        [Authored] public string PropertyName = "";
        /// <summary>
        /// Reused in each frame, so that sending a gradation needs no new array.
        /// </summary>
        internal readonly Vector4[] Colors = new Vector4[ColorObject.MaxArraySize];
        internal PropertyId[] Ids = [];
    }

    /// <summary>
    /// The order is fixed, as SetGradation picks ids by position: with the name "_Grad", Ids[0] is
    /// "_GradArrayCount" and Ids[1] is "_GradArray".
    /// </summary>
    static readonly string[] Endings = ["ArrayCount", "Array", "Rate", "UVScale", "IsLoop", "IsBlend"];

    [Authored] MaterialPropertySetter? _materialPropertySetter;
    [Authored] List<PropertySetting> _properties = [];
    [Authored] List<GradationPropertySetting> _gradationProperties = [];

    protected override void OnEnabled()
    {
        _materialPropertySetter ??= Object.Get<MaterialPropertySetter>();
        // Ids are built only here, so a gradation added or renamed later needs the component to be
        // enabled again.
        foreach (var setting in _gradationProperties) setting.Ids = [.. Endings.Select(ending => PropertyId.Of(setting.PropertyName + ending))];
    }

    protected override void OnLateUpdate()
    {
        // Without a living setter nothing is written in this frame.
        if (_materialPropertySetter.Alive() is not { } target) return;
        foreach (var setting in _properties)
        {
            if (setting.Color is not { } color || setting.ColorPropertyName == "") continue;
            bool isApart = setting.ColorMultiplierPropertyName != "";
            target.SetVector(setting.ColorPropertyName, (isApart ? color.GetLinearColorWithoutMultiplier() : color.GetLinearColor()).Vector);
            if (isApart) target.SetFloat(setting.ColorMultiplierPropertyName, color.GetLinearColorMultiplier());
        }
        foreach (var setting in _gradationProperties)
            if (setting.Color is { } color && setting.PropertyName != "") SetGradation(target, setting, color);
    }

    static void SetGradation(MaterialPropertySetter target, GradationPropertySetting setting, ColorObject color)
    {
        // The buffer has MaxArraySize places; a higher count would write past its end.
        int count = Math.Min(color.ColorArrayCount, ColorObject.MaxArraySize);
        for (int i = 0; i < count; i++) setting.Colors[i] = color.GetLinearColorArrayElement(i).Vector;
        target.SetFloat(setting.Ids[0], count);
        // The whole buffer is sent; places from count on keep what earlier frames left there.
        target.SetVectorArray(setting.Ids[1], setting.Colors);
        target.SetFloat(setting.Ids[2], color.ColorArrayRate);
        target.SetFloat(setting.Ids[3], color.ColorArrayUVScale);
        target.SetFloat(setting.Ids[4], color.ColorArrayIsLoop ? 1 : 0);
        target.SetFloat(setting.Ids[5], color.ColorArrayIsBlend ? 1 : 0);
    }
}
