/*
 * Hands a FigureLight on to the shaders by writing its values into every material slot of the
 * listed renderers. Initialize must come first: it records the renderers and their slot counts,
 * and until then nothing is written. Each late update runs UpdateProperties, where a subclass
 * picks the key light colour for a renderer and calls the shared Write. For performers a second
 * pass then adds the eye values.
 */
namespace Tavit;

/// <summary>How a thing that no scene light reaches is lit: the stage writes these every frame.</summary>
public abstract class ToonLighting : Component
{
    static readonly PropertyId RimLightDir = "_RimLightDir", RimLightColor = "_RimLightColor", RimLightOverflow = "_RimLightOverflow",
        BackRimLight = "_BackRimLight", KeyLightDir = "_DirectionalLightDir1", KeyLightColor = "_DirectionalLightColor1",
        AdditiveColorData = "_AdditiveColorData", AdditiveColor = "_AdditiveColor", BaseHeight = "_BaseHeight",
        HeightGradation = "_HeightGradation", CharaShadowColor = "_CharaShadowColor";

    public FigureLight Light = FigureLight.Usual;
    /// <summary>Height of the floor.</summary>
    public float heightGradationBaseHeight;

    protected override void OnLateUpdate() => UpdateProperties();

    /// <summary>Passes everything on to the renderers.</summary>
    public abstract void UpdateProperties();

    /// <summary>For pictures that are drawn between two frames.</summary>
    public void UpdatePropertiesManually() => UpdateProperties();

    /// <summary>Writes everything into all slots of a renderer and leaves their other values alone.</summary>
    protected void Write(Renderer renderer, int slots, Color keyLightColor)
    {
        // Destroyed renderers stay listed until the next Initialize, so they are passed over here.
        // Hidden ones catch up with the first update after they are active again.
        if (!renderer.IsAlive || !renderer.Object.IsActive) return;
        for (int i = 0; i < slots; i++)
        {
            var values = renderer.SlotValues(i);
            // The light holds the direction in which it shines, the shader gets the opposite one:
            // (0, 0, 1) is written as (0, 0, -1, 0).
            values.Set(RimLightDir, new Vector4(-Light.RimLightForward, 0));
            values.Set(RimLightColor, Light.RimLightColor);
            values.Set(RimLightOverflow, Light.RimLightOverflow);
            values.Set(BackRimLight, Light.BackRimLight);
            values.Set(AdditiveColor, Light.AdditiveColor);
            values.Set(AdditiveColorData, new Vector4(Light.AdditiveColorThreshold.X, Light.AdditiveColorThreshold.Y, 0, 0));
            values.Set(KeyLightDir, new Vector4(-Light.KeyLightForward, 0));
            values.Set(BaseHeight, heightGradationBaseHeight);
            values.Set(HeightGradation, Light.HeightGradationFactor);
            values.Set(CharaShadowColor, Light.ShadowColor);
            values.Set(KeyLightColor, keyLightColor);
        }
    }
}

/// <summary>Light on a performer. Skin, hair and clothes have a key light each; eyes glow and change their colour.</summary>
[Runs(Late = LateOrder.MaterialLighting)]
public sealed class CharaLighting : ToonLighting
{
    public enum KeyLightType { Costume = 0, Hair = 1, Skin = 2 }

    readonly record struct RendererInfo(Renderer Renderer, int MaterialCount, KeyLightType KeyLightType);

    /// <summary>
    /// Matched anywhere in a name and without regard to case: Eyebrow counts as skin because it
    /// contains eye.
    /// </summary>
    static readonly string[] SkinColorTargetMaterialNames = ["skin", "face", "eye", "tooth"];
    const string HairColorTargetMaterialName = "hair";

    static readonly PropertyId ChangeColor = "_ChangeColor", EyeGlow = "_GlowRatio", HighlightGlow = "_HighlightGlow",
        HighlightColor = "_HighlightColor";

    readonly List<RendererInfo> renderers = [];
    readonly List<(Renderer Renderer, int MaterialCount, bool IsLeft)> eyes = [];

    /// <summary>Says whom to light. Materials that are added later stay dark.</summary>
    public void Initialize(IEnumerable<Renderer> characterRenderers, IEnumerable<(Renderer Renderer, bool IsLeft)> eyeRenderers)
    {
        renderers.Clear();
        eyes.Clear();
        // Slot count and key light type are fixed here, so a change of materials needs another
        // Initialize.
        foreach (var renderer in characterRenderers) renderers.Add(new(renderer, renderer.Materials.Length, GetKeyLightType(renderer)));
        foreach (var (renderer, isLeft) in eyeRenderers) eyes.Add((renderer, renderer.Materials.Length, isLeft));
    }

    /// <summary>The first material decides for the whole renderer.</summary>
    public static KeyLightType GetKeyLightType(Renderer renderer)
    {
        // Without a first material there is no name to match, and the renderer counts as costume.
        // Skin is tested before hair, so a name with both, such as FaceHair, is skin.
        string name = renderer.Materials.FirstOrDefault()?.Name ?? "";
        if (Array.Exists(SkinColorTargetMaterialNames, word => name.Contains(word, StringComparison.OrdinalIgnoreCase))) return KeyLightType.Skin;
        return name.Contains(HairColorTargetMaterialName, StringComparison.OrdinalIgnoreCase) ? KeyLightType.Hair : KeyLightType.Costume;
    }

    /// <summary>
    /// Costume and hair colours are worked out at each call from the one key light colour and their
    /// saturation factors; skin gets it unchanged. With (1, 0.5, 0) and a costume factor of 0.5,
    /// the brightest part stays 1 and the others move halfway towards it: (1, 0.75, 0.5).
    /// </summary>
    public Color GetCharacterKeyLightColor(KeyLightType type) => type switch
    {
        KeyLightType.Costume => Light.KeyLightCostumeColor,
        KeyLightType.Hair => Light.KeyLightHairColor,
        KeyLightType.Skin => Light.KeyLightColor,
        _ => throw new ArgumentOutOfRangeException(nameof(type)),
    };

    public override void UpdateProperties()
    {
        foreach (var info in renderers) Write(info.Renderer, info.MaterialCount, GetCharacterKeyLightColor(info.KeyLightType));
        // Eyes may also be in the first list: the two passes write different properties, so
        // neither undoes the other.
        foreach (var (renderer, materialCount, isLeft) in eyes)
        {
            if (!renderer.IsAlive) continue;
            for (int i = 0; i < materialCount; i++)
            {
                var values = renderer.SlotValues(i);
                values.Set(ChangeColor, isLeft ? Light.LeftEyeChangeColor : Light.RightEyeChangeColor);
                values.Set(EyeGlow, Light.EyeGlow);
                values.Set(HighlightGlow, Light.HighlightGlow);
                // Visibility replaces the colour's own alpha, which serves only as a blending
                // weight in FigureLight.Towards.
                values.Set(HighlightColor, Light.HighlightColor with { A = Light.HighlightVisibility });
            }
        }
    }
}

/// <summary>Light on a thing that a performer holds.</summary>
[Runs(Late = LateOrder.MaterialLighting)]
public sealed class PropLighting : ToonLighting
{
    readonly List<(Renderer Renderer, int MaterialCount)> renderers = [];

    public void Initialize(IEnumerable<Renderer> propRenderers)
    {
        renderers.Clear();
        foreach (var renderer in propRenderers) renderers.Add((renderer, renderer.Materials.Length));
    }

    public override void UpdateProperties()
    {
        // Props aren't sorted by material name; all take the colour of clothes.
        foreach (var (renderer, materialCount) in renderers) Write(renderer, materialCount, Light.KeyLightCostumeColor);
    }
}
