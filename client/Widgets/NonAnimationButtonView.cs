namespace DALU2;

/// <summary>A button that doesn't move when it is pressed.</summary>
public sealed class NonAnimationButtonView : ButtonView
{
    protected override void PlayPointerOnTween() { }

    protected override void PlayPointerOffTween() { }
}
