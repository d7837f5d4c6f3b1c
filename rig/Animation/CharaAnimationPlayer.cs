using Tavit.Legacy;

namespace Tavit;

/// <summary>
/// Plays the animations of loaded sets by their names, on the figure that it sits on. Face, parts and camera follow the body, as far as the figure
/// has a <see cref="MultiBlendShapeAnimator"/>, an <see cref="OnOffPartsController"/> and a <see cref="CharaCameraAnimator"/>.
/// </summary>
public sealed class CharaAnimationPlayer : Component
{
    const int LayerCount = 2;
    /// <summary>A slower clip stands still.</summary>
    const float LeastSpeed = 1e-4f;

    [Authored] public string initialAnimationName = "";
    [Authored] public CurveWrap initialAnimationWrapMode;
    /// <summary>Seconds. What is queued begins so much before the end of what plays.</summary>
    [Authored] public float crossFadeTime = .3f;
    [Authored] public float animationSpeed = 1;
    [Authored] public CharaAnimationSet[] initialAnimationSets = [];

    ISkinAnimator skinAnimator = new NullSkinAnimator();
    MultiBlendShapeAnimator? multiBlendShapeAnimator;
    OnOffPartsController? onOffController;
    CharaCameraAnimator? cameraAnimator;
    ActionQueue animationQueue = null!;
    /// <summary>With how long a fade each layer lets go at its animation's end.</summary>
    float[] fadeTimes = [];
    /// <summary>The last speed that came from here.</summary>
    float givenSpeed = 1;
    IReadOnlyList<Renderer> registered = [];

    /// <summary>Layer and name of what was started, layer of what was stopped.</summary>
    public event Action<int, string>? OnPlayAnimation;
    public event Action<int>? OnStopAnimation;

    public AssetSetDatabase<CharaAnimationAsset> AnimationDatabase { get; } = new();

    /// <summary>The clock of the lowest layer.</summary>
    public IAnimationSyncSource ActiveAnimationSource => skinAnimator.GetSyncSource(0)!;

    public float AnimationFrameRate => onOffController?.GetCurrentAnimationFrameRate(0) ?? cameraAnimator?.GetCurrentAnimationFrameRate() ?? 60;

    /// <summary>What goes along with the body; without the component for it nothing does.</summary>
    public bool EnableCameraAnimation
    {
        get => cameraAnimator is { enableAnimation: true };
        set
        {
            if (cameraAnimator != null) cameraAnimator.enableAnimation = value;
        }
    }

    public bool EnableMorphAnimation
    {
        get => multiBlendShapeAnimator is { enableAnimation: true };
        set
        {
            if (multiBlendShapeAnimator != null) multiBlendShapeAnimator.enableAnimation = value;
        }
    }

    public bool EnableOnOffAnimation
    {
        get => onOffController is { enableAnimation: true };
        set
        {
            if (onOffController != null) onOffController.enableAnimation = value;
        }
    }

    /// <summary>The shapes of the face, if something moves them.</summary>
    public BlendShapeSet? GetBlendShapeSet() => multiBlendShapeAnimator?.BlendShapes;

    public IReadOnlyCollection<string> GetAnimationNames() => skinAnimator.GetAnimationNames();

    protected override void OnCreated()
    {
        // An animator with named states plays them; any other one plays whatever clip it is given, in layers.
        if (Object.Get<Animator>() is { } animator)
            skinAnimator = animator.States.Count > 0 ? new StateMachineSkinAnimator(animator) : new LegacySkinAnimator(animator, LayerCount);
        multiBlendShapeAnimator = Object.Get<MultiBlendShapeAnimator>();
        onOffController = Object.Get<OnOffPartsController>();
        cameraAnimator = Object.Get<CharaCameraAnimator>();
        animationQueue = Object.Add<ActionQueue>();
        fadeTimes = new float[skinAnimator.LayerCount];
    }

    protected override void OnStarted()
    {
        foreach (var set in initialAnimationSets) AddAnimationSet(set);
        if (Object.Get<CharaAnimator>() == null)
        {
            // Otherwise the rig does this.
            registered = Object.FindAll<Renderer>(inactive: true);
            foreach (var registry in CharaAnimator.Registries) registry.RegisterCharacter(Object, registered, CharaAnimator.HeadRadius);
        }
        if (initialAnimationName != "") PlayAnimation(0, initialAnimationName, initialAnimationWrapMode, crossFade: false);
    }

    protected override void OnUpdate()
    {
        // What was paused stays so; what stands still because its speed was 0 goes on with the next one.
        if (ActiveAnimationSource.Speed > LeastSpeed || givenSpeed <= LeastSpeed) ActiveAnimationSource.Speed = givenSpeed = animationSpeed;
        skinAnimator.Update();
        // What was played over the others lets go at its end.
        for (int layer = 1; layer < skinAnimator.LayerCount; layer++)
            if (skinAnimator.GetSyncSource(layer) is { Enabled: true, WrapMode: CurveWrap.Clamp or CurveWrap.Once } source
                && source.Time >= source.Length - fadeTimes[layer]) StopAnimation(layer);
    }

    protected override void OnDestroyed()
    {
        if (registered.Count > 0)
            foreach (var registry in CharaAnimator.Registries) registry.UnregisterCharacter(Object, registered);
    }

    /// <summary>Starts an animation; whatever waits is forgotten.</summary>
    /// <param name="syncToLayer">The layer whose time it takes over.</param>
    public void PlayAnimation(
        int layer, string animationName, CurveWrap wrapMode = default,
        bool crossFade = true, int syncToLayer = -1, bool restartIfPlaying = false)
    {
        animationQueue.Clear();
        animationQueue.AddAction(new CharaAnimationAction(this, layer, animationName, wrapMode, crossFade, syncToLayer, restartIfPlaying));
    }

    /// <summary>Starts an animation when what plays comes to its end; a loop has none and gives way at once.</summary>
    public void QueueAnimation(int layer, string animationName, CurveWrap wrapMode = default, bool crossFade = true, int syncToLayer = -1) =>
        animationQueue.AddAction(new CharaAnimationAction(this, layer, animationName, wrapMode, crossFade, syncToLayer, restart: false));

    public void PlayAnimationAndReturnToPrevious(int layer, string animationName, CurveWrap previousWrapMode = default, bool crossFade = true)
    {
        string previous = skinAnimator.GetSyncSource(layer)?.Name ?? "";
        PlayAnimation(layer, animationName, CurveWrap.Once, crossFade);
        if (previous != "") QueueAnimation(layer, previous, previousWrapMode, crossFade);
    }

    /// <summary>In its last moments, when the next one may fade in, it counts as over.</summary>
    public bool IsAnimationPlaying(string animationName, int layer = 0) =>
        skinAnimator.GetSyncSource(layer) is { Enabled: true } source && source.Name == animationName
        && (source.Time < source.Length - MathF.Min(crossFadeTime, source.Length / 2) || source.WrapMode == CurveWrap.Loop);

    public void StopAnimation(int layer)
    {
        skinAnimator.Stop(layer);
        multiBlendShapeAnimator?.StopAnimation(layer, crossFadeTime);
        onOffController?.StopAnimation(layer);
        if (layer == 0) cameraAnimator?.StopAnimation();
        OnStopAnimation?.Invoke(layer);
    }

    public void PauseAnimation() => ActiveAnimationSource.Speed = 0;

    /// <summary>Where nothing plays any more, the last animation shows its pose of that time.</summary>
    public void SetAnimationTime(float time)
    {
        var source = ActiveAnimationSource;
        bool isOver = !source.Enabled || source.WrapMode is CurveWrap.Clamp or CurveWrap.Once && source.Time >= source.Length;
        if (isOver) InternalPlayAnimation(0, source.Name, source.WrapMode, crossFade: false, syncToLayer: -1);
        source.Time = time;
        if (isOver) source.Speed = 0;
    }

    public void SetNormalizedAnimationTime(float normalizedTime) => SetAnimationTime(normalizedTime * ActiveAnimationSource.Length);

    public bool HasAnimationSet(string setName) => AnimationDatabase.FindSet(setName) != null;

    /// <returns>False when there is a set of that name already.</returns>
    public bool AddAnimationSet(CharaAnimationSet newSet)
    {
        if (!AnimationDatabase.AddSet(newSet)) return false;
        skinAnimator.AddAnimationSet(newSet);
        return true;
    }

    /// <summary>What no other set has is stopped.</summary>
    /// <returns>The set that was removed.</returns>
    public CharaAnimationSet? RemoveAnimationSet(string setName)
    {
        if (AnimationDatabase.RemoveSet(setName) is not CharaAnimationSet removed) return null;
        skinAnimator.RemoveAllAnimations();
        foreach (var set in AnimationDatabase.Sets) skinAnimator.AddAnimationSet((CharaAnimationSet)set);
        for (int layer = 0; layer < skinAnimator.LayerCount; layer++)
            if (!GetAnimationNames().Contains(skinAnimator.GetSyncSource(layer)!.Name)) StopAnimation(layer);
        return removed;
    }

    public void RemoveAllAnimationSets()
    {
        foreach (var set in AnimationDatabase.Sets.ToArray()) RemoveAnimationSet(set.GetName());
    }

    /// <returns>The clock of what was started; null when nothing was.</returns>
    IAnimationSyncSource? InternalPlayAnimation(int layer, string animationName, CurveWrap wrapMode, bool crossFade, int syncToLayer)
    {
        string? before = skinAnimator.GetSyncSource(layer)?.Name;
        if (AnimationDatabase.FindAsset(animationName) is not { } asset)
        {
            Log.Error($"Animation not found: {animationName}");
            return null;
        }
        // Over the others even a wink has a middle in which it is wholly seen.
        float fadeTime = !crossFade ? 0 : layer == 0 ? crossFadeTime : MathF.Min(crossFadeTime, asset.skinAnimation.Length / 2);
        if (!skinAnimator.Play(layer, animationName, wrapMode, fadeTime)) return null;
        // An animator with states has one layer, whichever is asked for.
        if (layer < fadeTimes.Length) fadeTimes[layer] = fadeTime;
        var source = skinAnimator.GetSyncSource(layer)!;
        if (source.Name != before) source.NormalizedTime = 0;
        source.SyncSource = syncToLayer >= 0 && syncToLayer != layer ? skinAnimator.GetSyncSource(syncToLayer) : null;
        multiBlendShapeAnimator?.PlayAnimation(layer, asset.blendShapeAnimation, fadeTime, source);
        onOffController?.PlaySynchedAnimation(layer, asset.onOffPartsAnimation, source);
        cameraAnimator?.PlaySynchedAnimation(asset.cameraAnimation, source);
        source.Speed = givenSpeed = animationSpeed;
        OnPlayAnimation?.Invoke(layer, animationName);
        return source;
    }

    sealed class CharaAnimationAction(
        CharaAnimationPlayer player, int layer, string animationName, CurveWrap wrapMode, bool crossFade, int syncToLayer, bool restart)
        : GameAction
    {
        public override void Activate()
        {
            var started = player.InternalPlayAnimation(layer, animationName, wrapMode, crossFade, syncToLayer);
            if (restart && started != null) started.Time = 0;
        }

        /// <summary>A clip may loop by itself, too.</summary>
        public override bool Update() =>
            player.skinAnimator.GetSyncSource(layer) is not { WrapMode: CurveWrap.Loop } && player.IsAnimationPlaying(animationName, layer);
    }
}

/// <summary>Jumps to a time of the body's animation when its turn has come.</summary>
public sealed class SetAnimationTimeAction(CharaAnimationPlayer animationPlayer, float playTime) : GameAction
{
    public override void Activate() => animationPlayer.SetAnimationTime(playTime);
}
