namespace Engine;

/// <summary>Makes its rectangle as wide as a text needs, and hides the graphics on its own object while there is none.</summary>
public sealed class TextFrame : Component
{
    [Authored] Text? text;
    /// <summary>What the rectangle has more than the text.</summary>
    [Authored] float padding = 70;
    [Authored] float minWidth, maxWidth = float.PositiveInfinity;

    protected internal override void OnEnabled() => Fit();

    protected internal override void OnLateUpdate() => Fit();

    void Fit()
    {
        if (text == null) return;
        bool isEmpty = text.Value == "";
        for (int i = 0; i < Object.Components.Count; i++)
            if (Object.Components[i] is Graphic graphic && graphic.Enabled == isEmpty) graphic.Enabled = !isEmpty;
        if (isEmpty) return;
        var rect = (RectTransform)Transform;
        rect.Resize(rect.Size with { X = Math.Clamp(MathF.Round(text.PreferredWidth + padding), minWidth, Math.Max(minWidth, maxWidth)) });
    }
}
