namespace Vemlo;

/// <summary>An exercise with its movements, for as long as it is played.</summary>
public sealed class ExerciseClips(TrainingModel model)
{
    public TrainingModel Model => model;

    public TrainingAnimation Row => model.TrainingAnimation;

    /// <summary>The one movement of a stretch, which has none of the others.</summary>
    public AnimationClip? StretchAnimationClip { get; init; }

    /// <summary>One clip, or one for the left and one for the right side.</summary>
    public AnimationClip[] StartAnimationClips { get; init; } = [];

    public AnimationClip[] LoopAnimationClips { get; init; } = [];

    public AnimationClip[] EndAnimationClips { get; init; } = [];

    /// <summary>How its props move along.</summary>
    public TrainingPropAnimationModel[] Props { get; init; } = [];

    /// <summary>Beat keys in a repetition.</summary>
    public int LoopLengthMagnification => Math.Max(Row.LoopLengthMagnification, 1);

    /// <summary>Seconds of the clips in a beat key.</summary>
    public float LoopNormalizedTime => LoopAnimationClips[0].Length / LoopLengthMagnification;

    /// <summary>Beat keys that the start clip touches.</summary>
    public int StartAnimationUseKeySecondCount => KeysOf(StartAnimationClips[0]);

    public int EndAnimationUseKeySecondCount => KeysOf(EndAnimationClips[0]);

    /// <summary>Loads the movements of a program's exercises.</summary>
    /// <param name="assets">Keeps them.</param>
    public static async Task<ExerciseClips[]> LoadAsync(IReadOnlyList<TrainingModel> exercises, LiveResourceHandler assets)
    {
        foreach (var exercise in exercises)
        {
            assets.AddTrainingAnimationModel(new(exercise.TrainingAnimation));
            foreach (var animation in exercise.TrainingPropAnimations) assets.AddTrainingPropAnimationModel(new(animation));
        }
        await assets.LoadAsync();
        return [.. exercises.Select(exercise => Find(exercise, assets))];
    }

    /// <summary>The beat keys that a demonstration takes: the start clip and as many whole repetitions as fit.</summary>
    public int CalculateDemoBeatCount(int maxDemoBeatCount)
    {
        int start = StartAnimationUseKeySecondCount;
        return maxDemoBeatCount < start ? start : maxDemoBeatCount - (maxDemoBeatCount - start) % LoopLengthMagnification;
    }

    static ExerciseClips Find(TrainingModel exercise, LiveResourceHandler assets)
    {
        var body = assets.GetTrainingAnimationModel(exercise.TrainingAnimation.Id)!;
        return new(exercise)
        {
            StretchAnimationClip = body.StretchAnimationClip,
            StartAnimationClips = body.StartAnimationClips,
            LoopAnimationClips = body.LoopAnimationClips,
            EndAnimationClips = body.EndAnimationClips,
            Props = [.. exercise.TrainingPropAnimations.Select(animation => assets.GetTrainingPropAnimationModel(animation.Id)!)],
        };
    }

    /// <summary>A clip made for whole keys must not touch a further one by rounding.</summary>
    int KeysOf(AnimationClip clip) => (int)MathF.Ceiling(clip.Length / LoopNormalizedTime - .001f);
}
