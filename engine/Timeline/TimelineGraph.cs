namespace Engine;

/// <summary>The behaviours and mixers of one playing timeline. What fails says so once and tries again in the next frame; the rest plays on.</summary>
sealed class TimelineGraph
{
    readonly Director director;
    readonly Row[] rows;

    public double Duration { get; }

    sealed record Row(Track Track, MixerBehaviour Mixer)
    {
        public bool HasFailed;
    }

    public TimelineGraph(Director director, TimelineAsset asset)
    {
        this.director = director;
        Duration = asset.Duration;
        rows = [.. asset.OutputTracks.Where(IsHeard).Select((track, i) =>
        {
            var mixer = track.CreateMixer();
            mixer.Layer = i;
            mixer.Inputs = [.. track.Clips.Select(clip => new MixerInput(clip, clip.Asset.CreateBehaviour()))];
            return new Row(track, mixer);
        })];
    }

    static bool IsHeard(Track track)
    {
        for (var above = track; above != null; above = above.Parent)
            if (above.Muted) return false;
        return true;
    }

    public void Evaluate(double time, float delta, bool isPlaying)
    {
        foreach (var row in rows)
        {
            var frame = new TimelineFrame(director, time, delta, director.GetBinding(row.Track), isPlaying);
            foreach (var input in row.Mixer.Inputs) Evaluate(row, input, in frame);
            try
            {
                row.Mixer.OnFrame(in frame);
            }
            catch (Exception e)
            {
                if (!row.HasFailed) Log.Error($"The track \"{row.Track.Name}\" of {director} failed at {time:0.000} s.", e);
                row.HasFailed = true;
            }
        }
    }

    /// <summary>Shows what it moves at once, although the next frame hasn't come yet.</summary>
    public void Apply()
    {
        foreach (var row in rows)
            if (row.Mixer is AnimationMixer) (director.GetBinding(row.Track) as Animator)?.Apply();
    }

    static void Evaluate(Row row, MixerInput input, in TimelineFrame frame)
    {
        input.Weight = 0;
        try
        {
            if (!IsIn(input, in frame))
            {
                Leave(input);
                return;
            }
            input.Weight = row.Track.BlendsClips ? Share(row.Mixer.Inputs, input, in frame) : 1;
            if (input.Behaviour == null) return;
            double time = input.Clip.ToLocalTime(frame.Time);
            var own = frame with { Time = time, Rate = (float)time / (float)input.Clip.Duration };
            if (!input.HasEntered) input.Behaviour.OnEnter(in own);
            input.HasEntered = true;
            input.Behaviour.OnFrame(in own);
        }
        catch (Exception e)
        {
            if (!input.HasFailed)
                Log.Error($"The clip \"{input.Clip.DisplayName}\" of the track \"{row.Track.Name}\" failed at {frame.Time:0.000} s.", e);
            input.HasFailed = true;
        }
    }

    static bool IsIn(MixerInput input, in TimelineFrame frame) => input.Clip.Contains(frame.Time) && input.Clip.Asset.IsMeantFor(frame.Target);

    static void Leave(MixerInput input)
    {
        if (!input.HasEntered) return;
        input.HasEntered = false;
        input.Behaviour?.OnLeave();
    }

    /// <summary>Beside its own easing: where clips overlap, the weight moves gently from the earlier to the later one.</summary>
    static float Share(MixerInput[] inputs, MixerInput input, in TimelineFrame frame)
    {
        double time = frame.Time, weight = input.Clip.EaseAt(time);
        foreach (var other in inputs)
        {
            if (other == input || !IsIn(other, in frame)) continue;
            var (first, second) = other.Clip.Start <= input.Clip.Start ? (other.Clip, input.Clip) : (input.Clip, other.Clip);
            double overlap = Math.Min(first.End, second.End) - second.Start;
            double share = overlap > 0 ? Ease.InOutSine.At((float)Math.Clamp((time - second.Start) / overlap, 0, 1)) : 1;
            weight *= second == input.Clip ? share : 1 - share;
        }
        return (float)Math.Max(weight, 1e-6);
    }

    /// <summary>Signals and events of clips after one time, up to and including another.</summary>
    public void Fire(double after, double upTo)
    {
        foreach (var row in rows)
        {
            if (row.Track is SignalTrack signals) signals.Fire(after, upTo, director.GetBinding(row.Track) as SignalReceiver);
            else if (row.Mixer is AnimationMixer animation) animation.RaiseEvents(after, upTo, director.GetBinding(row.Track) as Animator);
        }
    }

    public void Destroy()
    {
        foreach (var row in rows)
        {
            foreach (var input in row.Mixer.Inputs) Leave(input);
            row.Mixer.OnDestroyed();
            row.Track.Release(director.GetBinding(row.Track));
        }
    }
}
