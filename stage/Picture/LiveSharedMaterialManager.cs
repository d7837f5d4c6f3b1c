namespace DALU2.Live;

/// <summary>Lends all lights of a kind the same material, so that they are drawn together.</summary>
public sealed class LiveSharedMaterialManager : StageSingleton<LiveSharedMaterialManager>
{
    /// <summary>A light's glowing face in one colour, or with a gradation across it.</summary>
    public enum MaterialType
    {
        LightObjectSourceOpaque = 0,
        LightObjectGradationSourceVertical = 1,
        LightObjectGradationSourceHorizontal = 2,
        LightObjectGradationSourceVerticalLightness = 3,
        LightObjectGradationSourceHorizontalLightness = 4,
        LightObjectGradationSourceVerticalLightnessAlphaCut = 5,
        LightObjectGradationSourceHorizontalLightnessAlphaCut = 6,
    }

    const string Vertical = "_VERTICAL", Horizontal = "_HORIZONTAL", Blend = "_USE_LIGHTNESS_BLEND", AlphaCut = "_USE_LIGHTNESS_AS_ALPHA_CUT";

    static readonly string[][] Keywords =
        [[], [Vertical], [Horizontal], [Vertical, Blend], [Horizontal, Blend], [Vertical, Blend, AlphaCut], [Horizontal, Blend, AlphaCut]];

    [Authored] Shader? _lightObjectSourceShader, _lightObjectGradationSourceShader;

    readonly Dictionary<MaterialType, Material> materials = [];

    public Shader? GetShader(MaterialType materialType) => materialType switch
    {
        MaterialType.LightObjectSourceOpaque => _lightObjectSourceShader,
        >= MaterialType.LightObjectGradationSourceVertical and <= MaterialType.LightObjectGradationSourceHorizontalLightnessAlphaCut =>
            _lightObjectGradationSourceShader,
        _ => null,
    };

    /// <exception cref="ArgumentOutOfRangeException">The stage has no shader for it.</exception>
    public Material Get(MaterialType materialType)
    {
        if (materials.TryGetValue(materialType, out var material)) return material;
        material = new(GetShader(materialType) ?? throw new ArgumentOutOfRangeException(nameof(materialType), materialType, "It has no shader."));
        material.Keywords.Replace(Keywords[(int)materialType]);
        return materials[materialType] = material;
    }

    protected override void OnDisabled() => materials.Clear();
}
