namespace Vemlo;

static class BodyParts
{
    /// <summary>The parts that are trained, in the order in which they are shown.</summary>
    public static readonly TrainingProgramBodyParts[] Trained =
    [
        TrainingProgramBodyParts.Arm, TrainingProgramBodyParts.Leg, TrainingProgramBodyParts.Abs, TrainingProgramBodyParts.Spine,
        TrainingProgramBodyParts.Trunk,
    ];
}

/// <summary>The order in which parts are shown; whatever is none comes first.</summary>
public sealed class BodyPartsComparer : IComparer<TrainingProgramBodyParts>
{
    public int Compare(TrainingProgramBodyParts one, TrainingProgramBodyParts other) => PlaceOf(one).CompareTo(PlaceOf(other));

    static int PlaceOf(TrainingProgramBodyParts part) => Enum.IsDefined(part) ? (int)part : 0;
}
