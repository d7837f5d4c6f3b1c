/*
 * Writes allHighlightFade into the eye material slots below its object, in each late update or
 * when Apply is called. The slots are those whose shader name starts with EyeShader.
 */
using Tavit.Costumes;

namespace Tavit;

/// <summary>Fades the highlights of both eyes.</summary>
[Runs(Late = LateOrder.FaceDetails)]
public sealed class EyeHighlightFader : Component, IAssembled
{
    internal const string EyeShader = "Hollenmark/Corvane/Eye";
    static readonly PropertyId HighlightFade = "_HighlightFade";

    [Authored] public bool applyAutomatically = true;
    [Authored] public float allHighlightFade;
    [Authored] public List<RendererWithMaterialIndex> eyeRenderers = [];

    protected override void OnStarted() => Initialize();

    void IAssembled.OnAssembled(SceneObject character) => FindEyeRenderers();

    protected override void OnLateUpdate()
    {
        if (applyAutomatically) Apply();
    }

    public void Initialize()
    {
        // An authored list is kept at the start, whereas assembly searches anew in any case,
        // because the character's renderers may have been replaced by then.
        if (eyeRenderers.Count == 0) FindEyeRenderers();
    }

    public void FindEyeRenderers() => eyeRenderers = RendererWithMaterialIndex.FindWhere(Object.FindAll<Renderer>(inactive: true),
        static material => material.Shader.Name.StartsWith(EyeShader, StringComparison.OrdinalIgnoreCase));

    public void Apply()
    {
        foreach (var eye in eyeRenderers) eye.Values?.Set(HighlightFade, allHighlightFade);
    }
}
