namespace Vemlo;

/// <summary>A dialog that is there at once, and gone at once.</summary>
public abstract class StillDialogView : DialogView
{
    public override Task AppearAsync() => Show(true);

    public override Task DisappearAsync() => Show(false);

    Task Show(bool isVisible)
    {
        Object.Active = isVisible;
        return Task.CompletedTask;
    }
}
