/*
 * Timeline clips that write brightness, colour or intensity into colour views. The generic bases
 * hold the work, and the sealed classes at the end bind them to one kind of target. For a group
 * target the clip passes itself to Apply and is called back with each group, its index and the
 * count; to a single view it writes directly. Colour clips also need to know which of a view's
 * colours to write, and their track tells them when it creates its mixer.
 */
namespace DALU2.Live;

// Each kind of clip comes twice: for groups of colour views, whose members are alike, and for a single view. What it writes stands once.

public abstract class ColorViewClip<TTarget> : AnimatedClip<TTarget>, ILiveColorGroupApplicable where TTarget : class
{
    protected abstract void Write(LiveColorView view, in LightObjectAnimationOutput place);

    protected sealed override void Animate(TTarget target)
    {
        if (target is LiveColorGroupAnimationTarget groups) groups.Apply(this);
        // A view by itself is as late as the second of several.
        else if (target is LiveColorView view) Write(view, At(1, 1));
    }

    public void ApplyColorGroup(LiveColorGroup group, int index, int count)
    {
        // Worked out once for the whole group, so its views get the same value. Index and count
        // belong to the group, not to the view.
        var place = At(index, count);
        for (int i = 0; i < group.ColorViews.Count; i++) Write(group.ColorViews[i], in place);
    }
}

public abstract class BrightnessClip<TTarget> : ColorViewClip<TTarget> where TTarget : class
{
    [Authored] public List<float> Brightnesses = [1];
    [Authored] public float OverrideBrightness;
    [Authored] public bool ForceOnForDebug;

    protected override int DataCount => Brightnesses.Count;

    /// <summary>
    /// The debug switch gives 1 outright and leaves Override out.
    /// </summary>
    protected override void Write(LiveColorView view, in LightObjectAnimationOutput place) =>
        view.Brightness = ForceOnForDebug ? 1 : Override(place.Of(Brightnesses), OverrideBrightness);
}

public abstract class ColorClip<TTarget> : ColorViewClip<TTarget>, IColorTypeClip where TTarget : class
{
    [Authored] public List<Color> Colors = [Color.White];

    /// <summary>
    /// Comes from the track, not from the clip's own authored data. Until the track sets it, it is
    /// Color, the enum's 0.
    /// </summary>
    public LiveColorView.ColorType ColorType { get; set; }

    protected override int DataCount => Colors.Count;

    /// <summary>
    /// SetColor is virtual: a LiveColorViewGroup passes the colour to its children and leaves its
    /// own as it was.
    /// </summary>
    protected override void Write(LiveColorView view, in LightObjectAnimationOutput place) => view.SetColor(place.Of(Colors), ColorType);
}

public abstract class IntensityClip<TTarget> : TellingClip<TTarget>, ILiveColorGroupApplicable where TTarget : class
{
    [Authored] public float Intensity = 1;

    protected sealed override void Tell(TTarget target, in TimelineFrame frame)
    {
        if (target is LiveColorGroupAnimationTarget groups) groups.Apply(this);
        else if (target is LiveColorView view) view.Intensity = Intensity;
    }

    /// <summary>
    /// Index and count are not used, since the intensity does not depend on the group's place.
    /// </summary>
    public void ApplyColorGroup(LiveColorGroup group, int index, int count)
    {
        for (int i = 0; i < group.ColorViews.Count; i++) group.ColorViews[i].Intensity = Intensity;
    }
}

interface IColorTypeClip
{
    LiveColorView.ColorType ColorType { set; }
}

/// <summary>Writes one of the three colours that views have.</summary>
public abstract class ColorTrack<TTarget> : Track<TTarget> where TTarget : class
{
    [Authored] LiveColorView.ColorType _colorType;

    /// <summary>
    /// The name follows the authored colour: a track set to AdditiveColor gives "AdditiveColor".
    /// </summary>
    protected override string ClipName => _colorType.ToString();

    protected override MixerBehaviour CreateMixer()
    {
        // Clips whose asset takes no colour type are passed over.
        foreach (var clip in Clips)
            if (clip.Asset is IColorTypeClip asset) asset.ColorType = _colorType;
        return new();
    }
}

public sealed class LiveColorGroupBrightnessTimelineTrack() : Track<LiveColorGroupAnimationTarget>("Brightness");

public sealed class LiveColorGroupBrightnessTimelineClip : BrightnessClip<LiveColorGroupAnimationTarget>;

public sealed class LiveColorGroupColorTimelineTrack : ColorTrack<LiveColorGroupAnimationTarget>;

public sealed class LiveColorGroupColorTimelineClip : ColorClip<LiveColorGroupAnimationTarget>;

public sealed class LiveColorGroupSettingTimelineTrack() : Track<LiveColorGroupAnimationTarget>("Setting");

public sealed class LiveColorGroupSettingTimelineClip : IntensityClip<LiveColorGroupAnimationTarget>;

public sealed class LiveColorViewBrightnessTimelineTrack() : Track<LiveColorView>("Brightness");

public sealed class LiveColorViewBrightnessTimelineClip : BrightnessClip<LiveColorView>;

public sealed class LiveColorViewColorTimelineTrack : ColorTrack<LiveColorView>;

public sealed class LiveColorViewColorTimelineClip : ColorClip<LiveColorView>;

public sealed class LiveColorViewSettingTimelineTrack() : Track<LiveColorView>("Setting");

public sealed class LiveColorViewSettingTimelineClip : IntensityClip<LiveColorView>;
