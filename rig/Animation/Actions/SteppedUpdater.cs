namespace Tavit;

/// <summary>
/// Cuts frames into equal steps, for what would move otherwise at another rate. Every frame takes one or more; time that they went too far is taken off
/// the next frame.
/// </summary>
public sealed class SteppedUpdater
{
    float leftOverTime;

    public void Update(Action<float> updateAction, float frameTime, float stepInterval)
    {
        do
        {
            updateAction(stepInterval);
            leftOverTime += stepInterval;
        }
        while (leftOverTime < frameTime);
        leftOverTime = Math.Min(leftOverTime - frameTime, stepInterval);
    }
}
