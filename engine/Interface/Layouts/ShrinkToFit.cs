namespace Engine;

/// <summary>Shows its object smaller where its parent isn't as wide as it: something that stands beside things that keep their size.</summary>
public sealed class ShrinkToFit : Component
{
    protected internal override void OnEnabled() => Fit();

    protected internal override void OnLateUpdate() => Fit();

    void Fit()
    {
        if (Transform is not RectTransform { Parent: RectTransform above } own) return;
        float scale = Math.Clamp(above.Size.X / own.Size.X, 0, 1);
        if (own.LocalScale.X != scale) own.LocalScale = new(scale, scale, 1);
    }
}
