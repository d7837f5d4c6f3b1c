namespace DALU2;

public static class AnimatorExitNotifier
{
    /// <summary>
    /// Plays a state from its start and goes on when it has ended; a loop ends with its first round. Also when it can't come to its end:
    /// there is no such state, another one was started, or the object was switched off.
    /// </summary>
    public static async Task PlayAsync(Animator animator, string animationName, CancellationToken cancellationToken = default)
    {
        if (animator.Play(animationName) is not { } state) return;
        // What was just switched on must not be seen where it will end.
        animator.Apply();
        bool hasEnded = false;
        state.Ended = () => hasEnded = true;
        await Frames.Until(() => hasEnded || !animator.IsActive || animator.Current != state, cancellationToken);
    }
}
