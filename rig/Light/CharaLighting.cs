namespace Tavit;

/// <summary>How a thing that no scene light reaches is lit: the stage writes these every frame.</summary>
public abstract class ToonLighting : Component
{
    static readonly PropertyId RimLightDir = "_RimLightDir", RimLightColor = "_RimLightColor", RimLightOverflow = "_RimLightOverflow",
        BackRimLight = "_BackRimLight", KeyLightDir = "_DirectionalLightDir1", KeyLightColor = "_DirectionalLightColor1",
        AdditiveColorData = "_AdditiveColorData", AdditiveColor = "_AdditiveColor", BaseHeight = "_BaseHeight",
        HeightGradation = "_HeightGradation", CharaShadowColor = "_CharaShadowColor";

    /// <summary>Where the lights shine, in the world.</summary>
    public Vector3 rimLightForward = Vector3.UnitZ, keyLightForward = Vector3.UnitZ;
    public Color rimLightColor = Color.White, keyLightSkinColor = Color.White, keyLightCostumeColor = Color.White;
    public float rimLightOverflow, backRimLight;
    public Color additiveColor = Color.Black;
    /// <summary>Heights between which the added colour fades out; only x and y count.</summary>
    public Vector4 heightThreshold;
    /// <summary>Height of the floor.</summary>
    public float heightGradationBaseHeight;
    public float heightGradation = 1;
    public Color shadowColor = Color.White;

    protected override void OnLateUpdate() => UpdateProperties();

    /// <summary>Passes everything on to the renderers.</summary>
    public abstract void UpdateProperties();

    /// <summary>For whoever draws between two frames.</summary>
    public void UpdatePropertiesManually() => UpdateProperties();

    /// <summary>Writes everything into all slots of a renderer and leaves their other values alone.</summary>
    protected void Light(Renderer renderer, int slots, Color keyLightColor)
    {
        if (!renderer.IsAlive || !renderer.Object.IsActive) return;
        for (int i = 0; i < slots; i++)
        {
            var values = renderer.SlotValues(i);
            values.Set(RimLightDir, new Vector4(-rimLightForward, 0));
            values.Set(RimLightColor, rimLightColor);
            values.Set(RimLightOverflow, rimLightOverflow);
            values.Set(BackRimLight, backRimLight);
            values.Set(AdditiveColor, additiveColor);
            values.Set(AdditiveColorData, new Vector4(heightThreshold.X, heightThreshold.Y, 0, 0));
            values.Set(KeyLightDir, new Vector4(-keyLightForward, 0));
            values.Set(BaseHeight, heightGradationBaseHeight);
            values.Set(HeightGradation, heightGradation);
            values.Set(CharaShadowColor, shadowColor);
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

    static readonly string[] SkinColorTargetMaterialNames = ["skin", "face", "eye", "tooth"];
    const string HairColorTargetMaterialName = "hair";

    static readonly PropertyId ChangeColor = "_ChangeColor", EyeGlow = "_GlowRatio", HighlightGlow = "_HighlightGlow",
        HighlightColor = "_HighlightColor";

    public Color keyLightHairColor = Color.White;
    public Color leftEyeChangeColor = Color.Clear, rightEyeChangeColor = Color.Clear;
    public float eyeGlow, highlightGlow = 1;
    /// <summary>Its alpha says how well the lights in the eyes are seen.</summary>
    public Color highlightColor = Color.White;

    readonly List<RendererInfo> renderers = [];
    readonly List<(Renderer Renderer, int MaterialCount, bool IsLeft)> eyes = [];

    /// <summary>Says whom to light. Materials that are added later stay dark.</summary>
    public void Initialize(IEnumerable<Renderer> characterRenderers, IEnumerable<(Renderer Renderer, bool IsLeft)> eyeRenderers)
    {
        renderers.Clear();
        eyes.Clear();
        foreach (var renderer in characterRenderers) renderers.Add(new(renderer, renderer.Materials.Length, GetKeyLightType(renderer)));
        foreach (var (renderer, isLeft) in eyeRenderers) eyes.Add((renderer, renderer.Materials.Length, isLeft));
    }

    /// <summary>The first material decides for the whole renderer.</summary>
    public static KeyLightType GetKeyLightType(Renderer renderer)
    {
        string name = renderer.Materials.FirstOrDefault()?.Name ?? "";
        if (Array.Exists(SkinColorTargetMaterialNames, word => name.Contains(word, StringComparison.OrdinalIgnoreCase))) return KeyLightType.Skin;
        return name.Contains(HairColorTargetMaterialName, StringComparison.OrdinalIgnoreCase) ? KeyLightType.Hair : KeyLightType.Costume;
    }

    public Color GetCharacterKeyLightColor(KeyLightType type) => type switch
    {
        KeyLightType.Costume => keyLightCostumeColor,
        KeyLightType.Hair => keyLightHairColor,
        KeyLightType.Skin => keyLightSkinColor,
        _ => throw new ArgumentOutOfRangeException(nameof(type)),
    };

    public override void UpdateProperties()
    {
        foreach (var info in renderers) Light(info.Renderer, info.MaterialCount, GetCharacterKeyLightColor(info.KeyLightType));
        foreach (var (renderer, materialCount, isLeft) in eyes)
        {
            if (!renderer.IsAlive) continue;
            for (int i = 0; i < materialCount; i++)
            {
                var values = renderer.SlotValues(i);
                values.Set(ChangeColor, isLeft ? leftEyeChangeColor : rightEyeChangeColor);
                values.Set(EyeGlow, eyeGlow);
                values.Set(HighlightGlow, highlightGlow);
                values.Set(HighlightColor, highlightColor);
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
        foreach (var (renderer, materialCount) in renderers) Light(renderer, materialCount, keyLightCostumeColor);
    }
}
