namespace Vemlo;

/// <summary>A dialog that comes and goes by two states of its own animator instead of the usual slide.</summary>
public abstract class AnimatedDialogView : DialogView
{
    [Authored] protected Animator _dialogAnimator = null!;

    protected virtual string AppearState => "DialogView_appear";

    protected virtual string DisappearState => "DialogView_disappear";

    public override Task AppearAsync()
    {
        Object.Active = true;
        return Task.WhenAll(AnimatorExitNotifier.PlayAsync(_dialogAnimator, AppearState), FadeBackground(0, AppearedAlpha, .3f));
    }

    public override async Task DisappearAsync()
    {
        await Task.WhenAll(AnimatorExitNotifier.PlayAsync(_dialogAnimator, DisappearState), FadeBackground(AppearedAlpha, 0, .2f));
        if (IsAlive) Object.Active = false;
    }

    /// <summary>Some have none: what lies below is to be seen.</summary>
    Task FadeBackground(float from, float to, float duration) =>
        _background != null ? FadeEffectFunction.DoFadeAsync(_background, from, to, duration) : Task.CompletedTask;
}
