namespace DALU2.Live.ColorV2;

/// <summary>A colour that all shaders know, such as the instructor's own. Lamps that are multiplied by it stay his in every show.</summary>
public sealed class ShaderColor : ColorBehaviour
{
    [Authored] string _property = "_HisColor";
    PropertyId? id;

    public override Color GetGammaColor() => Shader.Globals.GetColor(id ??= _property);
}
