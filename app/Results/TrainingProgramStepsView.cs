/*
 * Shows one numbered step per program of the day. Initialize must come before PlayAnimation,
 * because each step chooses there which animation it will play.
 */
namespace Vemlo;

/// <summary>The row of a day's programs.</summary>
public sealed class TrainingProgramStepsView : View
{
    [Authored] TrainingResultDialogProgramStepView _firstStepView = null!;
    readonly List<TrainingResultDialogProgramStepView> steps = [];

    /// <param name="hideCurrentChecked">The current program is still to be done.</param>
    public void Initialize(int currentNum, int count, bool hideCurrentChecked)
    {
        // From an empty list, a count of 3 takes the authored step itself and two copies; later
        // calls reuse them.
        while (steps.Count < count)
            steps.Add(steps.Count == 0 ? _firstStepView : _firstStepView.Object.Copy(Transform).Get<TrainingResultDialogProgramStepView>()!);
        for (int i = 0; i < count; i++) steps[i].Initialize(i + 1, currentNum, hideCurrentChecked);
    }

    /// <inheritdoc cref="TrainingResultDialogProgramStepView.PlayAnimation"/>
    public void PlayAnimation(bool skipAnimationEndFrame)
    {
        foreach (var step in steps) step.PlayAnimation(skipAnimationEndFrame);
    }
}
