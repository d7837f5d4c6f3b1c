namespace Vemlo;

/// <summary>A choice in a message dialog.</summary>
/// <param name="Id">What the dialog answers when it is chosen.</param>
public readonly record struct GlobalDialogButton(int Id, string Text, GlobalDialogButton.BackgroundColorType backgroundColor = default,
    GlobalDialogButton.TextColorType textColor = default)
{
    /// <summary>The back key chooses this.</summary>
    public const int CloseButtonId = 0;

    public enum BackgroundColorType { Default = 0, Yellow = 1, Blue = 2, Red = 3 }

    public enum TextColorType { Default = 0, Blue = 1, Red = 2, White = 3 }

    /// <summary>The quiet choice.</summary>
    public static GlobalDialogButton No(string text = "いいえ") => new(CloseButtonId, text);

    /// <summary>The one that leads on.</summary>
    public static GlobalDialogButton Yes(string text = "はい", int id = 1) => new(id, text, BackgroundColorType.Yellow, TextColorType.Blue);
}
