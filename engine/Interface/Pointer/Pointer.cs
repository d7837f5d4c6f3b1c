namespace Engine;

/// <summary>Tells components what the pointer does to them: the interface first, what lies behind it in the world only where it is empty.</summary>
public static class Pointer
{
    /// <summary>In units. Less is a trembling hand.</summary>
    public const float DragThreshold = 8;

    static readonly PointerEvent Event = new();
    static SceneObject? hovered, clicked, dragged;
    /// <summary>What the press in progress touches; its <see cref="PointerEvent.Pressed"/> may lie above.</summary>
    static SceneObject? touched;
    /// <summary>Whom the last press has met.</summary>
    static SceneObject? met;
    static bool isDragging;

    /// <summary>
    /// What the pointer is on. Where it has pressed, that is still what it touched there, unless something covers it: buttons shrink under a press,
    /// some move, and hands tremble.
    /// </summary>
    static SceneObject? Under => touched != null && Vector2.Distance(Event.Position, Event.Start) <= DragThreshold
        ? Find(Canvas.ToPixels(Event.Start), touched) : Find(Event.Pixel);

    /// <summary>The topmost object of the interface, or of the world where there is none.</summary>
    public static SceneObject? Find(Vector2 pixel) => Find(pixel, null);

    /// <param name="touched">Found wherever it has gone, as long as it can be seen.</param>
    static SceneObject? Find(Vector2 pixel, SceneObject? touched)
    {
        var point = Canvas.FromPixels(pixel);
        var targets = Interface.Targets;
        for (int i = targets.Count - 1; i >= 0; i--)
        {
            var (graphic, visible) = targets[i];
            if (!graphic.IsActive) continue;
            if (graphic.Object == touched || visible.Contains(pixel - Canvas.Corner) && graphic.Rectangle.Contains(point)) return graphic.Object;
        }
        return PointerRaycaster.Find(point);
    }

    /// <summary>True when a press on the middle of a rectangle would be its own.</summary>
    internal static bool Reaches(RectTransform place)
    {
        var center = place.ToWorldPoint(new(place.Rect.Center, 0));
        for (var found = Find(Canvas.ToPixels(new(center.X, center.Y))); found != null; found = found.Transform.Parent?.Object)
            if (found == place.Object) return true;
        return false;
    }

    /// <summary>Does to an object what a click would.</summary>
    internal static void Click(SceneObject target)
    {
        Event.Pressed = target;
        Tell<IPointerDown>(target, static (c, e) => c.OnPointerDown(e));
        Tell<IPointerUp>(target, static (c, e) => c.OnPointerUp(e));
        Tell<IPointerClick>(target, static (c, e) => c.OnPointerClick(e));
        Event.Pressed = null;
    }

    /// <summary>Does what one event of the pointer asks for; others mean nothing here.</summary>
    internal static void Answer(in InputEvent input)
    {
        switch (input.Kind)
        {
            case InputKind.PointerMoved:
                Move(input.Position);
                break;
            case InputKind.PointerDown when input.Button == 1:
                Move(input.Position);
                Press(input.IsRepeat);
                break;
            case InputKind.PointerUp when input.Button == 1:
                Move(input.Position);
                Release();
                break;
            // What is pressed doesn't run away.
            case InputKind.Wheel when Event.Pressed == null:
                Event.Delta = input.Position;
                Tell<IWheel>(OwnerOf<IWheel>(Under), static (c, e) => c.OnWheel(e));
                break;
        }
    }

    /// <summary>The cursor is a hand above what can be clicked. Buttons come and go under a pointer that rests, so every frame asks.</summary>
    internal static void ShowCursor()
    {
        if (Game.Window is { } window) window.ShowsHand = IsButton(OwnerOf<IPointerClick>(Under));
    }

    static bool IsButton(SceneObject? place)
    {
        if (place == null || place.Transform is RectTransform rectangle && CoversScreen(rectangle)) return false;
        for (int i = 0; i < place.Components.Count; i++)
            if (place.Components[i] is IPointerClick { IsInteractable: true }) return true;
        return false;
    }

    /// <summary>It answers everywhere, so the player needn't be shown where it is.</summary>
    internal static bool CoversScreen(RectTransform place) => place.Rect.Height > Canvas.Height * .9f;

    static void Move(Vector2 pixel)
    {
        var position = Canvas.FromPixels(pixel);
        Event.Delta = position - Event.Position;
        (Event.Position, Event.Pixel) = (position, pixel);
        if (dragged != null && !isDragging && Vector2.Distance(position, Event.Start) > DragThreshold) BeginDrag();
        if (isDragging) Tell<IDrag>(dragged, static (c, e) => c.OnDrag(e));
        Hover(Under);
    }

    static void Hover(SceneObject? under)
    {
        var now = OwnerOf<IPointerEnter>(under) ?? OwnerOf<IPointerExit>(under);
        // A press keeps all others quiet.
        if (Event.Pressed != null && now != Event.Pressed) now = null;
        if (now == hovered) return;
        var before = hovered;
        hovered = now;
        Tell<IPointerExit>(before, static (c, e) => c.OnPointerExit(e));
        Tell<IPointerEnter>(now, static (c, e) => c.OnPointerEnter(e));
    }

    /// <param name="isSecond">Of a double click.</param>
    static void Press(bool isSecond)
    {
        var under = Find(Event.Pixel);
        var pressed = OwnerOf<IPointerDown>(under) ?? OwnerOf<IPointerClick>(under);
        // It was meant for what the first press has met, not for what that has brought to the same place: a question, say, and its "Yes".
        if (isSecond && met != null && pressed != met && Vector2.Distance(Event.Position, Event.Start) <= DragThreshold) return;
        (met, touched) = (pressed, under);
        Event.Start = Event.Position;
        clicked = OwnerOf<IPointerClick>(under);
        Event.Pressed = pressed;
        dragged = OwnerOf<IDrag>(under);
        Focus.Follow(under);
        Tell<IPointerDown>(Event.Pressed, static (c, e) => c.OnPointerDown(e));
        Tell<IDrag>(dragged, static (c, e) => c.OnDragPossible(e));
    }

    static void Release()
    {
        var (pressed, wasClicked) = (Event.Pressed, clicked);
        var under = Under;
        Tell<IPointerUp>(pressed, static (c, e) => c.OnPointerUp(e));
        if (wasClicked != null && OwnerOf<IPointerClick>(under) == wasClicked) Tell<IPointerClick>(wasClicked, static (c, e) => c.OnPointerClick(e));
        if (isDragging) Tell<IDrag>(dragged, static (c, e) => c.OnDragEnd(e));
        (Event.Pressed, touched, clicked, dragged, isDragging) = (null, null, null, null, false);
        Hover(under);
    }

    static void BeginDrag()
    {
        isDragging = true;
        clicked = null;
        if (Event.Pressed != dragged)
        {
            Tell<IPointerUp>(Event.Pressed, static (c, e) => c.OnPointerUp(e));
            Event.Pressed = null;
        }
        Tell<IDrag>(dragged, static (c, e) => c.OnDragBegin(e));
    }

    /// <summary>The nearest object, from this one upwards, with a component that wants to hear.</summary>
    static SceneObject? OwnerOf<T>(SceneObject? from) where T : class
    {
        for (var place = from; place != null; place = place.Transform.Parent?.Object)
            for (int i = 0; i < place.Components.Count; i++)
                if (place.Components[i] is T && place.Components[i].IsActive) return place;
        return null;
    }

    static void Tell<T>(SceneObject? listener, Action<T, PointerEvent> tell) where T : class
    {
        if (listener.Alive() == null) return;
        for (int i = 0; i < listener!.Components.Count; i++)
        {
            if (listener.Components[i] is not T component) continue;
            try
            {
                tell(component, Event);
            }
            catch (Exception e)
            {
                Log.Error($"{component} failed at {typeof(T).Name}.", e);
            }
        }
    }
}
