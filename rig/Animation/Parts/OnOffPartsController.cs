namespace Tavit.Legacy;

/// <summary>Switches parts of a figure on and off, in layers: where two say something about one part, the higher one counts.</summary>
[Runs(Late = LateOrder.BlendShapes)]
public sealed class OnOffPartsController : Component
{
    sealed class AnimationLayer
    {
        public readonly TavitAnimationTrack<OnOffPartsAnimation> Track = new();
        public (int Channel, Renderer Part)[] OnOffObjects = [];
    }

    /// <summary>Whatever is played switches it on again.</summary>
    [Authored] public bool enableAnimation = true;
    [Authored] public int initialLayerCount = 2;

    ActiveRenderers? activeRenderers;
    AnimationLayer[] animationLayers = [];

    protected override void OnCreated()
    {
        activeRenderers = Object.Get<ActiveRenderers>();
        animationLayers = [.. Enumerable.Range(0, initialLayerCount).Select(_ => new AnimationLayer())];
    }

    public float GetCurrentAnimationFrameRate(int layer) => Layer(layer)?.Track.animation?.frameRate ?? 30;

    /// <param name="looping">Counts without a source, whose clock knows that itself.</param>
    /// <returns>False for no animation, or a layer that isn't there.</returns>
    public bool PlaySynchedAnimation(int layer, OnOffPartsAnimation? animation, IAnimationSyncSource? syncSource, bool looping = false)
    {
        if (Layer(layer) is not { } target || animation == null) return false;
        if (target.Track.animation != animation)
            target.OnOffObjects = [.. from channel in animation.ChannelNames.Index()
                                      let part = activeRenderers?.FindRendererByName(channel.Item)
                                      where part != null
                                      select (channel.Index, part)];
        target.Track.Play(animation, syncSource, looping);
        return enableAnimation = true;
    }

    /// <summary>The parts stay as they are.</summary>
    public void StopAnimation(int layer) => Layer(layer)?.Track.Stop();

    protected override void OnLateUpdate()
    {
        if (!enableAnimation) return;
        foreach (var layer in animationLayers)
        {
            layer.Track.Update(Time.Delta);
            if (layer.Track.animation is not { } animation) continue;
            foreach (var (channel, part) in layer.OnOffObjects)
                if (animation.GetValueAtTime(channel, layer.Track.currentTime) is not OnOffPartsAnimation.NoValue and var value && part.Enabled != (value != 0))
                    part.Enabled = value != 0;
        }
    }

    AnimationLayer? Layer(int layer) => (uint)layer < animationLayers.Length ? animationLayers[layer] : null;
}
