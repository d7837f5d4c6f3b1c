using R3;

namespace DALU2;

/// <summary>A sheet that can be pushed away downwards: its content follows the pointer and, let go without speed, comes back.</summary>
public sealed class HalfModal : Component, IDrag
{
    /// <summary>How far the content can be lifted from its place.</summary>
    const float MovableAreaTop = 30;
    /// <summary>Units a second; only what is faster counts as a push.</summary>
    const float SwipeThreshold = 100;
    const float DurationToReturn = .1f;

    readonly Subject<Unit> swipeSubject = new();
    [Authored] RectTransform _content = null!;
    float rest, grabbed, start, previous, velocity;
    bool isDragged;
    Tween? wayBack;

    /// <summary>The sheet was pushed away. It stays where it was let go: its owner closes it.</summary>
    public Observable<Unit> OnSwipeObservable => swipeSubject;

    float Place
    {
        get => _content.AnchoredPosition.Y;
        set => _content.AnchoredPosition = _content.AnchoredPosition with { Y = value };
    }

    /// <summary>Moves the content up or down; it can't be lifted far.</summary>
    public void SetContentAnchoredPosition(Vector2 position) => Place = Math.Min(position.Y, rest + MovableAreaTop);

    protected override void OnCreated() => rest = Place;

    /// <summary>Shown again, the sheet is in its place.</summary>
    protected override void OnDisabled()
    {
        isDragged = false;
        wayBack?.Kill();
        Place = rest;
    }

    void IDrag.OnDragBegin(PointerEvent e)
    {
        if (!IsActive) return;
        wayBack?.Kill();
        (isDragged, grabbed, velocity) = (true, e.Position.Y, 0);
        start = previous = Place;
    }

    void IDrag.OnDrag(PointerEvent e)
    {
        if (isDragged) SetContentAnchoredPosition(new(0, start + e.Position.Y - grabbed));
    }

    void IDrag.OnDragEnd(PointerEvent e)
    {
        if (!isDragged) return;
        isDragged = false;
        if (velocity < -SwipeThreshold) swipeSubject.OnNext(Unit.Default);
        else wayBack = Tween.Run(this, Place, rest, DurationToReturn, Ease.Linear, place => Place = place);
    }

    protected override void OnLateUpdate()
    {
        if (!isDragged || Time.Delta == 0) return;
        velocity += ((Place - previous) / Time.Delta - velocity) * Math.Min(1, Time.Delta * 10);
        previous = Place;
    }
}
