namespace Vemlo;

/// <summary>The game's own look of the error dialog.</summary>
public sealed class GlobalErrorDialogView : ErrorDialogView
{
    [Authored] Text _message = null!;
    [Authored] Text _title = null!;

    public override void Initialize(string? message, bool canRetry)
    {
        _message.Value = (message ?? "").Replace("\\n", "\n");
        _title.Value = "確認";
        base.Initialize(message, canRetry);
    }
}
