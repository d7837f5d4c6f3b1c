namespace Tavit;

/// <summary>Fades its object's renderer to a colour and back. While nothing of it is to be seen, it isn't drawn.</summary>
public sealed class FadeEffect : Component
{
    static readonly PropertyId ColorProperty = "_Color";

    Renderer fadeRenderer = null!;
    Color color, targetColor;
    Vector4 change;
    float fadeTimeRemaining;

    /// <summary>Called at the end of a fade; not when a colour was set at once.</summary>
    public Action? OnFadeComplete { get; set; }

    public Color Color => color;

    public float Alpha => color.A;

    public bool IsFadeComplete => fadeTimeRemaining <= 0;

    protected override void OnCreated()
    {
        fadeRenderer = Object.Get<Renderer>() ?? throw new InvalidOperationException($"{this} has no renderer to fade.");
        // A picture has its colour itself.
        ShaderValues? now = fadeRenderer.Values.Has(ColorProperty) ? fadeRenderer.Values : fadeRenderer.Materials.FirstOrDefault();
        SetColor(targetColor = now?.GetColor(ColorProperty) ?? Color.Clear);
    }

    public void SetColor(Color inColor)
    {
        Show(inColor);
        fadeTimeRemaining = 0;
    }

    public void EndFadeImmediately()
    {
        SetColor(targetColor);
        OnFadeComplete?.Invoke();
    }

    public void FadeToColor(Color inColor, float inFadeTime)
    {
        if (inFadeTime <= 0) SetColor(targetColor = inColor);
        else Begin(inColor, inFadeTime);
    }

    public void FadeToAlpha(float inAlpha, float inFadeTime)
    {
        targetColor = color.WithAlpha(inAlpha);
        if (inFadeTime <= 0 || MathF.Abs(inAlpha - color.A) / inFadeTime < 1e-5f) EndFadeImmediately();
        else Begin(targetColor, inFadeTime);
    }

    void Begin(Color target, float seconds) => (targetColor, fadeTimeRemaining, change) = (target, seconds, (target.Vector - color.Vector) / seconds);

    protected override void OnUpdate()
    {
        if (fadeTimeRemaining <= 0) return;
        fadeTimeRemaining -= Time.Delta;
        if (fadeTimeRemaining <= 0) EndFadeImmediately();
        else Show(Color.FromVector(color.Vector + change * Time.Delta));
    }

    void Show(Color now)
    {
        color = now;
        fadeRenderer.Values.Set(ColorProperty, now);
        fadeRenderer.Enabled = now.A > 0;
    }
}
