namespace Engine;

/// <summary>
/// A key that does what a click on this object would, as long as the pointer could reach it: Return goes to a dialog's decision, not to what lies
/// below the dialog.
/// </summary>
public sealed class KeyPress : Component
{
    static readonly List<KeyPress> Active = [];

    /// <summary>By its name: "Return", "Space", "A".</summary>
    [Authored] public string Key { get; set; } = "Return";

    protected internal override void OnEnabled() => Active.Add(this);

    protected internal override void OnDisabled() => Active.Remove(this);

    internal static void Press(string key)
    {
        for (int i = Active.Count - 1; i >= 0; i--)
        {
            var waiting = Active[i];
            if (waiting.Key != key || !Pointer.Reaches((RectTransform)waiting.Transform)) continue;
            Pointer.Click(waiting.Object);
            return;
        }
    }
}
