namespace Engine;

/// <summary>
/// Moves its content, a rectangle below it that is larger than itself: by dragging, with the wheel or the arrows, and for a while by its own speed.
/// Past the ends it gives way a little and comes back.
/// </summary>
/// <remarks>The content's place is the truth; setting it moves the list.</remarks>
public sealed class ScrollArea : Component, IDrag, IWheel
{
    const float WheelStep = 110, Slowing = .135f, SpringSeconds = .1f, StopSpeed = 5;
    static readonly List<ScrollArea> Active = [];
    [Authored] RectTransform? content;
    [Authored] bool scrollsAcross, scrollsDown = true;
    Vector2 grabbed, wheel, lastPlace = new(float.NaN);
    bool isHeld;

    /// <summary>Raised when the content has moved, for whatever reason.</summary>
    public event Action? Scrolled;

    public RectTransform? Content
    {
        get => content;
        set => content = value;
    }

    /// <summary>Units a second.</summary>
    public Vector2 Velocity { get; set; }

    /// <summary>How much of the content lies hidden to the left of the view and above it.</summary>
    public Vector2 Position
    {
        get => content == null ? default : new(
            View.Rect.X - content.LocalPosition.X - content.Rect.X, content.LocalPosition.Y + content.Rect.Upper - View.Rect.Upper);
        set => Move((value - Position) * new Vector2(-1, 1));
    }

    /// <summary>The largest <see cref="Position"/> at which the view is still full.</summary>
    public Vector2 MaxPosition => content == null ? default : Vector2.Max(Vector2.Zero, content.Size - View.Size);

    RectTransform View => (RectTransform)Transform;

    protected internal override void OnEnabled() => Active.Add(this);

    protected internal override void OnDisabled()
    {
        Active.Remove(this);
        (isHeld, Velocity, wheel) = (false, default, default);
    }

    /// <summary>An arrow moves a list like one notch of the wheel, a page key by most of what is seen; the pointer may be anywhere.</summary>
    /// <returns>False when there is none that this key could move.</returns>
    internal static bool Press(string key)
    {
        for (int i = Active.Count - 1; i >= 0; i--)
        {
            var area = Active[i];
            float page = area.View.Size.Y * .8f;
            var way = area.Allowed(key switch
            {
                "Up" => new(0, -WheelStep),
                "Down" => new(0, WheelStep),
                "PageUp" => new(0, -page),
                "PageDown" => new(0, page),
                "Left" => new(WheelStep, 0),
                "Right" => new(-WheelStep, 0),
                _ => default,
            });
            if (way == default || area.MaxPosition * way == default || !Pointer.Reaches(area.View)) continue;
            area.Turn(way);
            return true;
        }
        return false;
    }

    void IDrag.OnDragPossible(PointerEvent e) => (Velocity, wheel) = (default, default);

    void IDrag.OnDragBegin(PointerEvent e) => (isHeld, grabbed) = (true, e.Position);

    void IDrag.OnDrag(PointerEvent e)
    {
        if (content == null) return;
        var way = Allowed(e.Position - grabbed);
        grabbed = e.Position;
        // Past the end it follows less and less.
        var beyond = Beyond();
        if (beyond.X * way.X > 0) way.X /= 1 + MathF.Abs(beyond.X) / 60;
        if (beyond.Y * way.Y > 0) way.Y /= 1 + MathF.Abs(beyond.Y) / 60;
        Move(way);
    }

    void IDrag.OnDragEnd(PointerEvent e) => isHeld = false;

    void IWheel.OnWheel(PointerEvent e)
    {
        // A list that only goes sideways follows the ordinary wheel, too.
        var turned = scrollsDown ? new Vector2(-e.Delta.X, -e.Delta.Y) : new Vector2(e.Delta.Y - e.Delta.X, 0);
        Turn(Allowed(turned) * WheelStep);
    }

    void Turn(Vector2 way)
    {
        wheel += way;
        Velocity = default;
    }

    protected internal override void OnLateUpdate()
    {
        if (content == null) return;
        if (!isHeld) Glide(Time.Delta);
        var place = new Vector2(content.LocalPosition.X, content.LocalPosition.Y);
        var before = lastPlace;
        lastPlace = place;
        if (float.IsNaN(before.X)) return;
        if (isHeld && Time.Delta > 0) Velocity = Vector2.Lerp(Velocity, (place - before) / Time.Delta, Math.Min(1, Time.Delta * 15));
        if (place != before) Scrolled?.Invoke();
    }

    void Glide(float seconds)
    {
        if (wheel != default)
        {
            var step = wheel.Length() < .5f ? wheel : wheel * Math.Min(1, seconds * 14);
            wheel -= step;
            Move(step);
            Move(-Beyond());
            return;
        }
        var beyond = Beyond();
        if (beyond != default)
        {
            Velocity = default;
            Move(-(beyond.Length() < .5f ? beyond : beyond * Math.Min(1, seconds / SpringSeconds)));
        }
        else if (Velocity != default)
        {
            Move(Velocity * seconds);
            Velocity *= MathF.Pow(Slowing, seconds);
            if (Velocity.Length() < StopSpeed) Velocity = default;
        }
    }

    /// <summary>How far the content has left its bounds, in the direction in which it went.</summary>
    Vector2 Beyond()
    {
        var beyond = Position - Vector2.Clamp(Position, Vector2.Zero, MaxPosition);
        return Allowed(new(-beyond.X, beyond.Y));
    }

    Vector2 Allowed(Vector2 way) => new(scrollsAcross ? way.X : 0, scrollsDown ? way.Y : 0);

    void Move(Vector2 way)
    {
        if (way != default && content != null) content.AnchoredPosition += way;
    }
}
