using Engine;

namespace Tavit.LipSyncPlaybackTest;

static class AnimatorStates
{
    public static bool HasState(this Animator animator, string name) => animator.States.Any(state => state.Name == name);

    /// <summary>Fades over to a state. A layer whose state doesn't exist lets go of what it moves.</summary>
    public static ClipState? CrossFade(this Animator animator, string name, float seconds, int layer)
    {
        if (animator.States.FirstOrDefault(state => state.Name == name) is { } found) return animator.Play(found.Clip, seconds, layer);
        animator.Stop(layer);
        return null;
    }
}
