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
