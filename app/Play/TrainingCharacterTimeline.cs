using Engine;

namespace Vemlo;

/// <summary>Lays the movements of the instructor and his props onto a program's timeline.</summary>
static class TrainingCharacterTimeline
{
    /// <summary>A prop doesn't vanish for less than a picture.</summary>
    const double ShortestAbsence = 1.0 / Time.FrameRate;

    /// <summary>Nothing of a prop is seen at no size.</summary>
    static readonly AnimationClip Hidden = new() { Name = "Hidden", Length = 1, Poses = [new("", 1) { Scales = [Vector3.Zero] }] };

    /// <param name="props">What moves each prop, by its id.</param>
    /// <exception cref="KeyNotFoundException">A prop of the program isn't on the stage.</exception>
    public static void Build(TimelineAsset timeline, Director director, TrainingProgram program, Animator character,
        IReadOnlyDictionary<long, Animator> props)
    {
        var body = timeline.Add<AnimationTrack>("CharacterAnimation");
        director.Bind(body, character);
        if (program.Music.IsStretch)
        {
            if (program.TrainingModels[0].StretchAnimationClip is { } stretch) body.AddClip(stretch, 0, stretch.Length);
            return;
        }
        var tracks = new Dictionary<long, AnimationTrack>();
        foreach (var prop in program.TrainingModels.SelectMany(model => model.Props).DistinctBy(prop => prop.Id))
        {
            var track = tracks[prop.Id] = timeline.Add<AnimationTrack>($"Prop_{prop.Id}");
            director.Bind(track, props[prop.Id]);
        }
        var chart = program.BeatKeyAsset;
        foreach (var segment in chart.ActualKeySeconds)
        {
            if (!chart.IdleMotionIndexes.Contains(segment.RawBeganIndex)) Add(body, segment, segment.AnimationClip);
            var model = program.TrainingModels[segment.AnimationIndex];
            foreach (var animation in model.TrainingPropAnimations)
                Add(tracks[animation.PropId], segment, ClipOf(model, animation.Id, segment.PlayingAnimationType));
        }
        foreach (var track in tracks.Values) HideBetweenClips(track, body.End);
    }

    static void Add(AnimationTrack track, BeatKeyAsset.ActualKeySecond segment, AnimationClip clip) =>
        track.AddClip(clip, segment.Start, segment.End - segment.Start).TimeScale = segment.AnimationSpeed;

    static AnimationClip ClipOf(TrainingModel model, long propAnimationId, BeatKeyAsset.ActualKeySecond.AnimationType type) => type switch
    {
        BeatKeyAsset.ActualKeySecond.AnimationType.WithStart => model.GetPropStartAnimationClip(propAnimationId),
        BeatKeyAsset.ActualKeySecond.AnimationType.WithEnd => model.GetPropEndAnimationClip(propAnimationId),
        _ => model.GetPropLoopAnimationClip(propAnimationId),
    };

    /// <summary>A prop is there only while its exercise is done.</summary>
    static void HideBetweenClips(AnimationTrack track, double end)
    {
        double seenUntil = 0;
        foreach (var clip in track.Clips.OrderBy(clip => clip.Start).ToArray())
        {
            if (seenUntil < clip.Start - ShortestAbsence) track.AddClip(Hidden, seenUntil, clip.Start - seenUntil);
            seenUntil = clip.End;
        }
        if (end > seenUntil) track.AddClip(Hidden, seenUntil, end - seenUntil);
    }
}
