using DALU2;
using DaluFramework;
using Engine;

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
        return AnimatorExitNotifier.PlayAsync(_dialogAnimator, AppearState);
    }

    public override async Task DisappearAsync()
    {
        await AnimatorExitNotifier.PlayAsync(_dialogAnimator, DisappearState);
        if (IsAlive) Object.Active = false;
    }
}
