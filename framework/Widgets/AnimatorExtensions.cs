namespace DaluFramework;

public static class AnimatorExtensions
{
    /// <summary>Starts a state now or never: an animator that is switched off doesn't make up for it later.</summary>
    public static async void SetTriggerOneFrame(this Animator animator, string name)
    {
        animator.SetTrigger(name);
        await Frames.Next();
        animator.Alive()?.ResetTrigger(name);
    }
}
