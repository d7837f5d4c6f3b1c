using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// Lets an <see cref="Animator"/> play recorded clips. Tracks of one animator lie over each other in their order, as far as their clips move
/// something. After a clip the ones below are seen again; where there are none, its last pose stays.
/// </summary>
public sealed class AnimationTrack : Track<Animator>
{
    public override bool BlendsClips => true;

    public TimelineClip AddClip(AnimationClip clip, double start, double duration) =>
        AddClip(new AnimationClipAsset { Clip = clip }, start, duration, clip.Name);

    protected internal override MixerBehaviour CreateMixer() => new AnimationMixer();
}

public sealed class AnimationClipAsset : ClipAsset
{
    [Authored] public AnimationClip Clip = new();

    protected internal override ClipBehaviour? CreateBehaviour() => null;
}

sealed class AnimationMixer : MixerBehaviour
{
    readonly List<PoseSample> samples = [];
    Animator? taken;
    int beginning;

    protected internal override void OnFrame(in TimelineFrame frame)
    {
        samples.Clear();
        MixerInput? last = null;
        foreach (var input in Inputs)
        {
            if (input.Weight > 0) Add(input, input.Clip.ToLocalTime(frame.Time), input.Weight);
            else if (input.Clip.End <= frame.Time && !(last?.Clip.End > input.Clip.End)) last = input;
        }
        bool isHeld = samples.Count == 0;
        if (isHeld && last != null) Hold(last.Clip, frame.Time - last.Clip.End);
        // The last to start decides: a clip after a pause takes the animator, and a clip player may take it back.
        if (isHeld || frame.Target is not Animator target) taken = null;
        else if (taken != target || beginning != frame.Director.Beginnings)
        {
            (taken, beginning) = (target, frame.Director.Beginnings);
            target.Take(frame.Director);
        }
        (frame.Target as Animator)?.Show(frame.Director, Layer, CollectionsMarshal.AsSpan(samples), isHeld);
    }

    void Hold(TimelineClip held, double since)
    {
        var clip = ((AnimationClipAsset)held.Asset).Clip;
        float end = Place(clip, held.ToLocalTime(held.End));
        samples.Add(new(clip, clip.Rest > 0 ? end + (float)(since % clip.Rest) : end, 1));
    }

    void Add(MixerInput input, double time, float weight)
    {
        var clip = ((AnimationClipAsset)input.Clip.Asset).Clip;
        samples.Add(new(clip, Place(clip, time), weight));
    }

    static float Place(AnimationClip clip, double time) =>
        (float)Math.Clamp(clip.Loop && clip.Length > 0 ? time % clip.Length : time, 0, clip.Length);

    public void RaiseEvents(double after, double upTo, Animator? target)
    {
        if (target == null) return;
        foreach (var input in Inputs)
        {
            var clip = input.Clip;
            if (clip.End <= after || clip.Start > upTo || clip.TimeScale <= 0) continue;
            foreach (var e in ((AnimationClipAsset)clip.Asset).Clip.Events)
            {
                double time = clip.Start + (e.Time - clip.ClipIn) / clip.TimeScale;
                if (time > after && time <= upTo && clip.Contains(time)) target.Raise(e);
            }
        }
    }
}
