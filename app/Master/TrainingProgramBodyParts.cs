/*
 * Lists training targets; BodyPartsIcons builds its look keys from these names.
 */
namespace Vemlo;

public enum TrainingProgramBodyParts
{
    None = 0,
    Arm = 1,
    Leg = 2,
    Abs = 3,
    Spine = 4,
    Trunk = 5,
    Exercise = 6,
    Stretch = 7,
}
