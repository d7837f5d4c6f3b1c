namespace Vemlo;

/// <summary>The screens that show the instructor, each from its own angle and in its own light.</summary>
public enum LiveSceneType
{
    Home = 0,
    Talk = 1,
    Training = 2,
    /// <summary>An exercise is being shown and explained.</summary>
    TrainingDemo = 3,
    TrainerSelect = 4,
    TrainingStart = 5,
}
