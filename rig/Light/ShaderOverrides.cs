namespace Tavit;

/// <summary>
/// Draws all characters otherwise, until something else is asked for: for pictures that want only their outlines, their shape or the
/// shadows on them.
/// </summary>
public static class ShaderOverrides
{
    public enum ShaderType
    {
        Original = 0,
        /// <summary>Without light and shade.</summary>
        Constant = 1,
        /// <summary>Changes the colour alone; the last type stays.</summary>
        Facet = 2,
        DisableOutline = 3,
        DisableOutlineAndCastShadow = 4,
        SolidColorNoOutline = 5,
        RenderOutlineOnly = 6,
        /// <summary>Outlines in the one colour.</summary>
        RenderOutlineAlphaOnly = 7,
        CastShadowColorOnly = 8,
        CastShadowMaskOnly = 9,
    }

    /// <summary>What the types switch on and off, for callers that need only one of them.</summary>
    public static readonly PropertyId ForceConstantProperty = "_ForceConstant", ForceNoOutlineProperty = "_ForceNoOutline",
        DisableDropShadowProperty = "_DisableDropShadow", RenderAsSolidColorProperty = "_RenderAsSolidColor",
        RenderOutlineOnlyProperty = "_RenderOutlineOnly", RenderOutlineAsSolidColorProperty = "_RenderOutlineAsSolidColor",
        RenderDropShadowColorProperty = "_RenderDropShadowColor", RenderDropShadowMaskProperty = "_RenderDropShadowMask";

    static readonly PropertyId OverrideColor = "_OverrideColor";

    static readonly PropertyId[] Switches = [ForceConstantProperty, ForceNoOutlineProperty, RenderAsSolidColorProperty,
        RenderOutlineOnlyProperty, RenderOutlineAsSolidColorProperty, RenderDropShadowColorProperty, RenderDropShadowMaskProperty,
        DisableDropShadowProperty];

    static PropertyId[] SwitchedOnBy(ShaderType type) => type switch
    {
        ShaderType.Constant => [ForceConstantProperty],
        ShaderType.DisableOutline => [ForceNoOutlineProperty],
        ShaderType.DisableOutlineAndCastShadow => [ForceNoOutlineProperty, DisableDropShadowProperty],
        ShaderType.SolidColorNoOutline => [RenderAsSolidColorProperty, ForceNoOutlineProperty],
        ShaderType.RenderOutlineOnly => [RenderOutlineOnlyProperty],
        ShaderType.RenderOutlineAlphaOnly => [RenderOutlineOnlyProperty, RenderOutlineAsSolidColorProperty],
        ShaderType.CastShadowColorOnly => [ForceNoOutlineProperty, RenderDropShadowColorProperty],
        ShaderType.CastShadowMaskOnly => [ForceNoOutlineProperty, RenderDropShadowMaskProperty],
        _ => [],
    };

    public static void OverrideShaders(ShaderType shaderType) => OverrideShaders(shaderType, Color.White);

    public static void OverrideShaders(ShaderType shaderType, Color renderColor)
    {
        Shader.Globals.Set(OverrideColor, renderColor);
        if (shaderType == ShaderType.Facet || !Enum.IsDefined(shaderType)) return;
        ResetShaders();
        foreach (var id in SwitchedOnBy(shaderType)) Shader.Globals.Set(id, 1);
    }

    public static void ResetShaders()
    {
        foreach (var id in Switches) Shader.Globals.Set(id, 0);
    }
}
