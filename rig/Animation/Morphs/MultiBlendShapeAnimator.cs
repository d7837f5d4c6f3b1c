using System.Text.RegularExpressions;

namespace Tavit.Legacy;

/// <summary>
/// Plays animations of a face in layers, each over those below. Every shape of the face is written in every frame, also to 0, so others must leave the
/// face alone, or say before each update that what they did counts.
/// </summary>
[Runs(Late = LateOrder.BlendShapes)]
public sealed class MultiBlendShapeAnimator : Component
{
    /// <summary>Less isn't seen.</summary>
    const float LeastWeight = .001f;

    /// <summary>One shape while a layer is laid over those below.</summary>
    struct Mixture
    {
        public float Weight;
        float sum, cover;

        public void Add(float value, float share)
        {
            sum += value * share;
            cover += share;
        }

        public void EndLayer()
        {
            Weight = sum + Weight * MathF.Max(1 - cover, 0);
            (sum, cover) = (0, 0);
        }
    }

    readonly record struct Target(int Mesh, int Shape, MorphTargetWeightAnimation Weights);

    [Authored] public int initialLayerCount = 3;
    [Authored] public bool updateAutomatically = true;
    /// <summary>Whatever is played switches it on again.</summary>
    [Authored] public bool enableAnimation = true;

    /// <summary>They lie over all layers.</summary>
    public readonly List<MorphAnimationInstance> instances = [];

    readonly Dictionary<MorphAnimation, Target[]> known = [];
    Mixture[][] workingTargetWeights = [];
    MorphAnimationLayer[] animationLayers = [];

    public BlendShapeSet BlendShapes { get; private set; } = null!;

    protected override void OnCreated()
    {
        BlendShapes = new(Object);
        workingTargetWeights = [.. Enumerable.Range(0, BlendShapes.BaseObjectCount).Select(mesh => new Mixture[BlendShapes.GetTargetCount(mesh)])];
        SetLayerCount(initialLayerCount);
    }

    /// <summary>Another number of layers forgets what plays.</summary>
    public void SetLayerCount(int count)
    {
        if (animationLayers.Length != count)
            animationLayers = [.. Enumerable.Range(0, count).Select(_ => new MorphAnimationLayer(BlendShapes.BaseObjectCount))];
    }

    /// <returns>Null for a layer that isn't there.</returns>
    public MorphAnimationLayer? GetLayer(int layer) => (uint)layer < animationLayers.Length ? animationLayers[layer] : null;

    /// <summary>What the layer played before fades out, also when nothing comes after it.</summary>
    public void PlayAnimation(int layer, MorphAnimation? animation, float crossFadeTime, IAnimationSyncSource? syncSource = null, bool looping = false)
    {
        if (GetLayer(layer) is not { } target) return;
        if (animation == null) target.FadeOutAnimation(crossFadeTime);
        else target.CrossFadeAnimation(animation, crossFadeTime, syncSource, looping);
        enableAnimation = true;
    }

    public void StopAnimation(int layer, float fadeOutTime)
    {
        if (fadeOutTime > 0) GetLayer(layer)?.FadeOutAnimation(fadeOutTime);
        else GetLayer(layer)?.StopAnimation();
    }

    public void StopAllAnimation()
    {
        foreach (var layer in animationLayers) layer.StopAnimation();
    }

    public bool IsAnimationPaused(int layer) => GetLayer(layer) is { isPaused: true };

    public void SetAnimationPaused(int layer, bool pause)
    {
        if (GetLayer(layer) is { } target) target.isPaused = pause;
    }

    public void SetAnimationPaused(bool pause)
    {
        foreach (var layer in animationLayers) layer.isPaused = pause;
    }

    /// <summary>Others are told this time from now on; the animation itself runs on.</summary>
    public void OverrideAnimationTime(int layer, float animationTime)
    {
        if (GetLayer(layer) is { } target) target.overriddenAnimationTime = animationTime;
    }

    public void StopOverridingAnimationTime(int layer)
    {
        if (GetLayer(layer) is { } target) target.overriddenAnimationTime = null;
    }

    /// <summary>Says for all meshes how much every layer has to say about them.</summary>
    public void SetAllLayerObjectWeights(float weight)
    {
        foreach (var layer in animationLayers) Array.Fill(layer.objectWeights, weight);
    }

    /// <summary>Says for some meshes how much a layer has to say about them.</summary>
    public void SetLayerObjectWeightsByRegularExpression(int layer, float weight, string objectNamePattern, RegexOptions options = RegexOptions.None)
    {
        for (int mesh = 0; mesh < BlendShapes.BaseObjectCount; mesh++)
            if (GetLayer(layer) is { } target && Regex.IsMatch(BlendShapes.GetRenderer(mesh).Object.Name, objectNamePattern, options))
                target.objectWeights[mesh] = weight;
    }

    protected override void OnLateUpdate()
    {
        if (updateAutomatically) PerformUpdate();
    }

    /// <summary>In the next update the layers lie over what the face shows now.</summary>
    public void SetWorkingWeightsFromRenderers()
    {
        for (int mesh = 0; mesh < workingTargetWeights.Length; mesh++)
            for (int shape = 0; shape < workingTargetWeights[mesh].Length; shape++)
                workingTargetWeights[mesh][shape].Weight = BlendShapes.GetRenderer(mesh).GetShape(shape);
    }

    public void PerformUpdate()
    {
        if (!enableAnimation) return;
        foreach (var layer in animationLayers)
        {
            layer.Update(Time.Delta);
            Blend(layer);
        }
        foreach (var instance in instances)
        {
            instance.Update(Time.Delta);
            if (instance.Animation is { } animation) Blend(animation, instance.CurrentTime, instance.Weight, null);
            EndLayer();
        }
        for (int mesh = 0; mesh < workingTargetWeights.Length; mesh++)
        {
            var renderer = BlendShapes.GetRenderer(mesh);
            var weights = workingTargetWeights[mesh];
            for (int shape = 0; shape < weights.Length; shape++) renderer.SetShape(shape, weights[shape].Weight);
            Array.Clear(weights);
        }
    }

    void Blend(MorphAnimationLayer layer)
    {
        foreach (var slot in layer.tracks)
            if (slot.Track.animation is { } animation) Blend(animation, slot.Track.currentTime, layer.weight * slot.Weight, layer.objectWeights);
        EndLayer();
    }

    /// <param name="objectWeights">None when it has as much to say about every mesh.</param>
    void Blend(MorphAnimation animation, float time, float weight, float[]? objectWeights)
    {
        if (weight <= LeastWeight) return;
        foreach (var (mesh, shape, weights) in TargetsOf(animation))
            if (weight * (objectWeights?[mesh] ?? 1) is > LeastWeight and var share) workingTargetWeights[mesh][shape].Add(weights.GetValueAt(time), share);
    }

    void EndLayer()
    {
        foreach (var weights in workingTargetWeights)
            for (int shape = 0; shape < weights.Length; shape++) weights[shape].EndLayer();
    }

    /// <summary>Where its shapes are in this face. What the face doesn't have is left out.</summary>
    Target[] TargetsOf(MorphAnimation animation)
    {
        if (known.TryGetValue(animation, out var targets)) return targets;
        return known[animation] = [.. from weights in animation.morphTargetAnimations
                                      let mesh = BlendShapes.GetBaseObjectIndex(weights.baseObjectName)
                                      where mesh >= 0
                                      let shape = BlendShapes.GetTargetIndex(mesh, weights.targetName)
                                      where shape >= 0
                                      select new Target(mesh, shape, weights)];
    }
}
