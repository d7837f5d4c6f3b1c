/*
 * Writes one blush intensity into the values of the face material slots it has found. Initialize
 * fills the slot list by searching the object's children when the list is unusable, or in any case
 * once the character is assembled. After that Apply sends the intensity to each slot, called from
 * the late update or, with updateAutomatically off, by a BlushRigger. Disabling the component
 * writes 0, but leaves blushIntensity as it was.
 */
using Tavit.Costumes;

namespace Tavit.Blush;

/// <summary>Reddens the cheeks of every face material that can blush.</summary>
[Runs(Late = LateOrder.FaceDetails)]
public sealed class BlushController : Component, IAssembled
{
    public const string BlushMapProperty = "_BlushMap", BlushIntensityProperty = "_BlushIntensity";

    const string FaceShader = "Hollenmark/Corvane/Face";
    static readonly PropertyId BlushMap = BlushMapProperty, BlushIntensityId = BlushIntensityProperty;

    /// <summary>Off when a <see cref="BlushRigger"/> calls <see cref="Apply"/>.</summary>
    [Authored] public bool updateAutomatically = true;
    [Authored] float blushIntensity;
    [Authored] RendererWithMaterialIndex[] blushRenderers = [];

    /// <summary>0 to 1.</summary>
    public float BlushIntensity { get => blushIntensity; set => blushIntensity = value; }

    public RendererWithMaterialIndex[] BlushRenderers { get => blushRenderers; set => blushRenderers = value ?? []; }

    protected override void OnStarted() => Initialize(forceFindBlushRenderers: false);

    void IAssembled.OnAssembled(SceneObject character) => Initialize(forceFindBlushRenderers: true);

    protected override void OnLateUpdate()
    {
        if (updateAutomatically) Apply();
    }

    /// <summary>
    /// Without this the last written redness would stay in the materials, since nothing writes to
    /// them while the component is off.
    /// </summary>
    protected override void OnDisabled() => Write(0);

    /// <param name="forceFindBlushRenderers">Look for the materials also when they are known.</param>
    public void Initialize(bool forceFindBlushRenderers)
    {
        if (forceFindBlushRenderers || NeedToFindBlushRenderers(blushRenderers)) blushRenderers = FindBlushRenderers(Object);
    }

    /// <summary>
    /// One renderer that is gone is enough to have the entire list searched again, not just its own
    /// slot.
    /// </summary>
    public static bool NeedToFindBlushRenderers(RendererWithMaterialIndex[]? blushRenderers) =>
        blushRenderers is not { Length: > 0 } || blushRenderers.Any(slot => slot.renderer.Alive() == null);

    /// <summary>
    /// Both properties are required besides the shader's name, so variants of the face shader
    /// without blush are left out.
    /// </summary>
    public static RendererWithMaterialIndex[] FindBlushRenderers(SceneObject rootObject) =>
        [.. RendererWithMaterialIndex.FindWhere(rootObject.FindAll<Renderer>(inactive: true), static material =>
            material.Shader.Name.StartsWith(FaceShader, StringComparison.OrdinalIgnoreCase) && material.Has(BlushIntensityId) && material.Has(BlushMap))];

    public void Apply() => Write(blushIntensity);

    void Write(float intensity)
    {
        foreach (var slot in blushRenderers) slot.Values?.Set(BlushIntensityId, intensity);
    }
}

/// <summary>Marks a head that can blush.</summary>
public sealed class BlushToken : Component;
