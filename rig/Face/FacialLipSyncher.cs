/*
 * Shows one expression at a time on the meshes of mouth, eyes and eyebrows. FindShapes looks up
 * the shapes of each expression, makes a blender for each mesh and starts with the default. The
 * methods that set or blend only choose the entry and restart its weight; OnLateUpdate then raises
 * that weight and moves the shapes. Names can be found only once FindShapes has built the cache.
 */
namespace Tavit.LipSync;

/// <summary>Speaks and blinks in one of several expressions, and changes to another at once or little by little.</summary>
public sealed class FacialLipSyncher : VowelLipSyncher
{
    const string EyeName = "M_Eye_B_Def", EyebrowName = "M_Brw_B_Def";

    /// <summary>1 = closed eyes.</summary>
    [Authored] public float blinkWeight;
    [Authored] public FacialLipSyncMap? facialLipSyncMap;
    [Authored] public SkinnedRenderer? eyeRenderer, eyebrowRenderer;

    FacialLipSyncCache? cache;
    FacialLipSyncCache.CachedFacialEntry? currentFacial;
    /// <summary>
    /// Null where the renderer is missing, or for a mouth that no expression moves; OnLateUpdate
    /// skips those.
    /// </summary>
    BlendShapeBlender? mouth, eyes, eyebrows;
    /// <summary>How far the current expression has come.</summary>
    float blendWeight, blendIncrementPerSecond;

    public string DefaultFacialName => $"{cache?.DefaultFacial}";

    public string CurrentFacialName => $"{currentFacial}";

    public IReadOnlyCollection<string> FacialNames => cache?.FacialNames ?? [];

    public void SetCurrentFacialToDefault() => BlendToDefaultFacial(0);

    /// <summary>
    /// The entry holds shape indices, so it must come from a cache built for the same meshes.
    /// </summary>
    public void SetFacialImmediately(FacialLipSyncCache.CachedFacialEntry newFacial) => BlendToFacial(newFacial, 0);

    public void SetCurrentFacial(string facialName) => BlendToFacial(facialName, 0);

    /// <param name="blendTime">Seconds.</param>
    public void BlendToDefaultFacial(float blendTime) => BlendTo(cache?.DefaultFacial, blendTime, "デフォルト表情が設定されていません！");

    /// <inheritdoc cref="BlendToDefaultFacial"/>
    public void BlendToFacial(string facialName, float blendTime) =>
        BlendTo(cache?.FindFacialOrNull(facialName), blendTime, $"表情が見つかりません： <b>{facialName}</b>");

    /// <inheritdoc cref="BlendToDefaultFacial"/>
    public void BlendToFacial(FacialLipSyncCache.CachedFacialEntry newFacial, float blendTime)
    {
        // Times below the tolerance, negative ones too, set the full weight at once and avoid a
        // division by zero. Otherwise the weight starts at 0 again, even for the expression
        // already shown: 0.5 seconds give a rise of 2 per second.
        currentFacial = newFacial;
        (blendWeight, blendIncrementPerSecond) = blendTime < BlendShapeBlender.Tolerance ? (1, 1) : (0, 1 / blendTime);
    }

    /// <summary>
    /// A null facial leaves the current expression as it is and logs why: no cache yet, or nothing
    /// found in it.
    /// </summary>
    void BlendTo(FacialLipSyncCache.CachedFacialEntry? facial, float blendTime, string whatIsMissing)
    {
        if (facial != null) BlendToFacial(facial, blendTime);
        else Log.Error($"<b>{Object.Name}</b> : {(cache == null ? "表情情報はまだ初期化されていません！" : whatIsMissing)}");
    }

    /// <summary>
    /// Replaces all three renderers, with null for a part not found. The cache and the blenders
    /// stay as they are until FindShapes runs.
    /// </summary>
    public void FindDefaultFacialRenderers(SceneObject? rootObject = null)
    {
        (mouthRenderer, eyeRenderer, eyebrowRenderer) = (Find(MouthName), Find(EyeName), Find(EyebrowName));

        SkinnedRenderer? Find(string name)
        {
            var part = FindPart(rootObject, name);
            if (part == null) Log.Warning($"{Object.Name} FacialLipSyncher: SkinnedMeshRenderer が見つかりません: {name}");
            return part;
        }
    }

    protected override void FindShapes()
    {
        cache = new(mouthRenderer?.Mesh, eyeRenderer?.Mesh, eyebrowRenderer?.Mesh, facialLipSyncMap);
        // A mouth that no expression knows keeps what the animation shows.
        (mouth, eyes, eyebrows) = (cache.MovesMouth ? Blender(mouthRenderer) : null, Blender(eyeRenderer), Blender(eyebrowRenderer));
        // Comes after the cache, in which the default is looked up.
        SetCurrentFacialToDefault();

        static BlendShapeBlender? Blender(SkinnedRenderer? part) => part == null ? null : new(part);
    }

    protected override void OnLateUpdate()
    {
        if (currentFacial is not { } facial) return;
        blendWeight = Math.Clamp(blendWeight + blendIncrementPerSecond * Time.Delta, 0, 1);
        float blend = Ease.SmoothStep.At(blendWeight) * weight;
        // Near zero no shape is touched, so the meshes keep what they show.
        if (MathF.Abs(blend) < BlendShapeBlender.Tolerance) return;
        var heard = audioAnalyzer.Read().AtMostWhole;
        if (mouth != null) facial.Mouth.Show(mouth, blend, heard, facial.Mouth.ClosedBy(heard));
        // Open and closed shapes share one whole: a blinkWeight of 0.3 gives 0.7 to the eye and
        // 0.3 to the blink.
        eyes?.Show(blend, (facial.Eye, 1 - blinkWeight), (facial.Blink, blinkWeight));
        eyebrows?.Show(blend, (facial.Eyebrow, 1));
    }
}
