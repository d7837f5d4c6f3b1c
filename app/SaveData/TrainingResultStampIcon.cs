/*
 * Numbers the pictures a stamp can carry, with None marking an empty cell, and draws one at random
 * for a trainer's card.
 */
namespace Vemlo;

public enum TrainingResultStampIcon
{
    None = 0,
    Sparkles = 1,
    Muscle = 2,
    Hanamaru = 3,
    Star = 4,
    Belmor = 5,
    Tesca = 6,
    Rovin = 7,
    Kelda = 8,
    Max = Kelda,
}

public static class TrainingResultStampIconUtil
{
    /// <summary>Draws the picture of a stamp; one in ten shows the trainer.</summary>
    public static TrainingResultStampIcon GetRandomStampIcon(long trainerId)
    {
        int common = Chance.Between(1, (int)TrainingResultStampIcon.Star);
        bool isRare = Chance.Between(0, 9) == 0;
        // Trainers' pictures must follow Star in the order of their ids: trainer 2 gives 4 + 2 =
        // 6, Tesca. Any other id keeps the common picture.
        return isRare && trainerId is >= GameConsts.TrainerId_Belmor and <= GameConsts.TrainerId_Kelda
            ? TrainingResultStampIcon.Star + (int)trainerId
            : (TrainingResultStampIcon)common;
    }
}
