namespace DaluFramework;

/// <summary>Fades of single graphics. Only their alpha changes.</summary>
public static class FadeEffectFunction
{
    public static async Task DoFadeAsync(Graphic graphic, float from, float to, float duration)
    {
        var color = graphic.Color;
        graphic.Color = color.WithAlpha(from);
        await Tween.Run(graphic, from, to, duration, Ease.OutQuad, alpha => graphic.Color = color.WithAlpha(alpha));
    }

    public static Task DoFadeInAsync(Graphic graphic, float duration) => DoFadeAsync(graphic, 0, 1, duration);

    public static Task DoFadeOutAsync(Graphic graphic, float duration) => DoFadeAsync(graphic, 1, 0, duration);
}

/// <summary>How views come and go: up and left are entrances, down and right are exits.</summary>
public static class ViewEffectFunction
{
    public static Task DoSlideUpAsync(Transform transform) => SlideFrom(transform, new(0, -800, 0), .25f, Ease.OutCirc);

    public static Task DoSlideDownAsync(Transform transform) => SlideBy(transform, new(0, -800, 0), .15f, Ease.OutCirc);

    public static Task DoSlideLeftAsync(Transform transform) => SlideFrom(transform, new(500, 0, 0), .4f, Ease.OutQuad);

    public static Task DoSlideRightAsync(Transform transform) => SlideBy(transform, new(1000, 0, 0), .3f, Ease.OutQuad);

    static Task SlideFrom(Transform transform, Vector3 offset, float duration, Ease ease) =>
        Slide(transform, transform.LocalPosition + offset, transform.LocalPosition, duration, ease);

    static Task SlideBy(Transform transform, Vector3 offset, float duration, Ease ease) =>
        Slide(transform, transform.LocalPosition, transform.LocalPosition + offset, duration, ease);

    static async Task Slide(Transform transform, Vector3 from, Vector3 to, float duration, Ease ease)
    {
        transform.LocalPosition = from;
        await Tween.Run(transform, duration, ease, share => transform.LocalPosition = from + (to - from) * share);
    }
}
