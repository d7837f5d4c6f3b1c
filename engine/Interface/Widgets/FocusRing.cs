/*
 * Keeps a single ring, built by the first Show and again if it has died, and lays it anew around
 * its target at each late update; Focus shows it when Tab moves the focus and hides it at a press
 * or on a text field.
 */
namespace Engine;

/// <summary>Shows where the focus is while the keyboard moves it. Its look is "focus" in the style sheet.</summary>
sealed class FocusRing : Component
{
    const float Distance = 6;
    static FocusRing? ring;
    SceneObject? target;

    public static void Show(SceneObject target)
    {
        if (ring.Alive() == null)
        {
            var layer = new SceneObject("Focus", null, new RectTransform());
            layer.Keep();
            layer.Add<InterfaceLayer>().Depth = float.MaxValue;
            var image = new SceneObject("Ring", layer.Transform, new RectTransform()).Add<Image>();
            (image.Sprite, image.TakesPointer) = (StyleSheet.Current.Look("focus"), false);
            // Sits on the layer, not on the image, so that OnLateUpdate can switch the image off
            // under a dialog and later on again.
            ring = layer.Add<FocusRing>();
        }
        ring!.target = target;
        ring.Object.Active = true;
        ring.OnLateUpdate();
    }

    public static void Hide()
    {
        if (ring.Alive() != null) ring!.Object.Active = false;
    }

    protected internal override void OnLateUpdate()
    {
        // Once the target is gone or inactive, the ring stays hidden until the next Show.
        if (target is not { IsAlive: true, IsActive: true, Transform: RectTransform place })
        {
            Hide();
            return;
        }
        var frame = (RectTransform)Transform.Children[0];
        var center = place.ToWorldPoint(new(place.Rect.Center, 0));
        frame.LocalPosition = new(center.X, center.Y, 0);
        // The distance counts on both sides: a target of 100 by 40 gets a frame of 112 by 52.
        frame.Size = place.Size + new Vector2(2 * Distance);
        // Under a dialog it waits.
        frame.Object.Active = Pointer.Reaches(place) && !Pointer.CoversScreen(place);
    }
}
