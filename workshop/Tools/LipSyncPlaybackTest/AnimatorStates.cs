namespace Tavit.LipSyncPlaybackTest;

static class AnimatorStates
{
    /// <summary>Fades over to a state. A layer whose state doesn't exist lets go of what it moves.</summary>
    public static ClipState? CrossFade(this Animator animator, string name, float seconds, int layer)
    {
        if (animator.Find(name) is { } state) return animator.Play(state.Clip, seconds, layer);
        animator.Stop(layer);
        return null;
    }
}
