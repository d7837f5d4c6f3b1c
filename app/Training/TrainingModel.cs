using DaluFramework;
using Engine;

namespace Vemlo;

/// <summary>One exercise of a program. Only its id is saved; its clips are loaded before it is played.</summary>
public sealed class TrainingModel
{
    [Saved] long _trainingAnimationId;

    TrainingModel() { }

    /// <param name="database">Where its props are found; the game's own unless something else is wanted.</param>
    /// <exception cref="KeyNotFoundException">The exercise uses a prop that doesn't exist.</exception>
    public TrainingModel(TrainingAnimation trainingAnimation, MemoryDatabase? database = null)
    {
        _trainingAnimationId = trainingAnimation.Id;
        Bind(database ?? MasterManager.Instance.Database);
    }

    public TrainingAnimation TrainingAnimation { get; private set; } = null!;

    public TrainingPropAnimation[] TrainingPropAnimations { get; private set; } = [];

    /// <summary>The prop of each of the <see cref="TrainingPropAnimations"/>.</summary>
    public Prop[] Props { get; private set; } = [];

    public AnimationClip? StretchAnimationClip { get; set; }

    /// <summary>One clip, or one for the left and one for the right side.</summary>
    public AnimationClip[] StartAnimationClips { get; set; } = [];

    public AnimationClip[] LoopAnimationClips { get; set; } = [];

    public AnimationClip[] EndAnimationClips { get; set; } = [];

    /// <summary>By the ids of the <see cref="TrainingPropAnimations"/>.</summary>
    public Dictionary<long, AnimationClip[]> PropStartAnimationClips { get; set; } = [];

    public Dictionary<long, AnimationClip[]> PropLoopAnimationClips { get; set; } = [];

    public Dictionary<long, AnimationClip[]> PropEndAnimationClips { get; set; } = [];

    public string Name => TrainingAnimation.Name ?? "";

    public string Description => TrainingAnimation.Description ?? "";

    public int EndLoopLengthMagnification => TrainingAnimation.EndLoopLengthMagnification;

    public float StartOffsetSeconds => TrainingAnimation.StartOffsetSeconds;

    /// <summary>Beat keys in a repetition.</summary>
    public int LoopLengthMagnification => Math.Max(TrainingAnimation.LoopLengthMagnification, 1);

    /// <summary>Seconds of the clips in a beat key.</summary>
    public float LoopNormalizedTime => LoopAnimationClips[0].Length / LoopLengthMagnification;

    /// <summary>Beat keys that the start clip touches.</summary>
    public int StartAnimationUseKeySecondCount => KeysOf(StartAnimationClips[0]);

    public int EndAnimationUseKeySecondCount => KeysOf(EndAnimationClips[0]);

    /// <summary>The one exercise of a stretching program.</summary>
    public static List<TrainingModel> CalculateStretchModels(BeatKeyAsset chart) =>
        [new(MasterManager.Instance.Database.TrainingAnimationTable.FindById(chart.StretchTrainingAnimationId))];

    /// <summary>The training that the player's chart allows.</summary>
    public static List<TrainingAnimation> GetTrainingAnimationByDifficultyAndSmallRoomMode(GameData gameData) =>
        RemoveNonePartTraining(Allowed(gameData, TrainingType.Training), gameData);

    /// <summary>The exercises that the player's chart allows, whatever parts of the body it leaves out.</summary>
    public static List<TrainingAnimation> GetExerciseAnimationByDifficultyAndSmallRoomMode(GameData gameData) =>
        [.. Allowed(gameData, TrainingType.Exercise)];

    /// <summary>Leaves out what works a part of the body that the player doesn't want to train, or none at all.</summary>
    public static List<TrainingAnimation> RemoveNonePartTraining(IEnumerable<TrainingAnimation> rows, GameData gameData) =>
        [.. rows.Where(row => BodyParts.Trained.Where(row.FillParts).ToArray() is { Length: > 0 } parts
            && parts.All(part => gameData.GetBodyPartsDifficulty(part) != TrainingPartDifficulty.None))];

    public AnimationClip GetStartAnimationClip() => StartAnimationClips[0];

    public AnimationClip GetLoopAnimationClip(int index) => LoopAnimationClips[index];

    /// <summary>An exercise ends on the side that it changed to.</summary>
    public AnimationClip GetEndAnimationClip() => EndAnimationClips[^1];

    public AnimationClip GetPropStartAnimationClip(long propAnimationId) => PropStartAnimationClips[propAnimationId][0];

    public AnimationClip GetPropLoopAnimationClip(long propAnimationId) => PropLoopAnimationClips[propAnimationId][0];

    public AnimationClip GetPropEndAnimationClip(long propAnimationId) => PropEndAnimationClips[propAnimationId][0];

    /// <summary>The beat keys that a demonstration takes: the start clip and as many whole repetitions as fit.</summary>
    public int CalculateDemoBeatCount(int maxDemoBeatCount)
    {
        int start = StartAnimationUseKeySecondCount;
        return maxDemoBeatCount < start ? start : maxDemoBeatCount - (maxDemoBeatCount - start) % LoopLengthMagnification;
    }

    /// <summary>What the exercise works.</summary>
    public List<TrainingProgramBodyParts> GetBodyParts() => TrainingAnimation.TrainingType switch
    {
        TrainingType.Stretch => [TrainingProgramBodyParts.Stretch],
        TrainingType.Exercise => [TrainingProgramBodyParts.Exercise],
        _ => [.. BodyParts.Trained.Where(TrainingAnimation.FillParts)],
    };

    /// <summary>Brings the parts of several exercises into the order in which they are shown.</summary>
    public static List<TrainingProgramBodyParts> SortBodyParts(List<TrainingProgramBodyParts> parts)
    {
        parts.Sort();
        return parts;
    }

    /// <summary>Finds the master rows for the saved id.</summary>
    /// <exception cref="KeyNotFoundException">The exercise, or a prop of it, doesn't exist.</exception>
    internal void Bind(MemoryDatabase database)
    {
        TrainingAnimation = database.TrainingAnimationTable.FindById(_trainingAnimationId);
        TrainingPropAnimations = [.. database.TrainingPropAnimationTable.FindByTrainingAnimationId(_trainingAnimationId)];
        Props = [.. TrainingPropAnimations.Select(animation => database.PropTable.FindById((int)animation.PropId))];
    }

    /// <summary>A clip made for whole keys must not touch a further one by rounding.</summary>
    int KeysOf(AnimationClip clip) => (int)MathF.Ceiling(clip.Length / LoopNormalizedTime - .001f);

    static IEnumerable<TrainingAnimation> Allowed(GameData gameData, TrainingType type) =>
        MasterManager.Instance.Database.TrainingAnimationTable.All.Where(row =>
            row.TrainingType == type
            && !(row.LargeSpaceRequired && gameData.SmallRoomMode == TrainingChartSmallRoomMode.On)
            && gameData.TrainingDifficulty switch
            {
                TrainingDifficulty.Easy => row.Easy,
                TrainingDifficulty.Normal => row.Normal,
                TrainingDifficulty.Hard => row.Hard,
                _ => false,
            });
}
