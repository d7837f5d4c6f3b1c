namespace Engine;

/// <summary>Lets an <see cref="Animator"/> play recorded clips. Between two clips the last pose stays.</summary>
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
    Animator? animator;

    protected internal override void OnFrame(in TimelineFrame frame)
    {
        if (frame.Target is not Animator target) return;
        samples.Clear();
        foreach (var input in Inputs)
        {
            if (input.Weight <= 0) continue;
            var clip = ((AnimationClipAsset)input.Clip.Asset).Clip;
            double time = input.Clip.ToLocalTime(frame.Time);
            if (clip.Loop && clip.Length > 0) time %= clip.Length;
            samples.Add(new(clip, (float)Math.Clamp(time, 0, clip.Length), input.Weight));
        }
        if (samples.Count == 0) return;
        // Whoever starts last decides: the first clip takes the animator, and a clip player may take it back.
        if (animator != target)
        {
            animator = target;
            target.Take(this);
        }
        target.Show(this, System.Runtime.InteropServices.CollectionsMarshal.AsSpan(samples));
    }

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
