using R3;

namespace DaluFramework;

/// <summary>The button of every screen: it shrinks while pressed, springs back, and tells presenters what was done to it.</summary>
public class ButtonView : View, IPointerDown, IPointerUp, IPointerClick, IPointerEnter, IPointerExit
{
    /// <summary>Seconds after which a press counts as a long one.</summary>
    public const float PointerLongDownInterval = .3f;

    readonly Subject<Unit> clickSubject = new(), onPointerDownSubject = new(), onClickLongSubject = new(), onPointerUpSubject = new();
    [Authored] bool _isInteractable = true;
    bool isPointerOn;
    /// <summary>The press came before the button took any. Its end is no click, either.</summary>
    bool isTooEarly;

    public virtual Observable<Unit> OnClickObservable => clickSubject;

    public virtual Observable<Unit> OnPointerDownObservable => onPointerDownSubject;

    public virtual Observable<Unit> OnClickLongObservable => onClickLongSubject;

    public virtual Observable<Unit> OnPointerUpObservable => onPointerUpSubject;

    /// <summary>Ends at the next click.</summary>
    public virtual Task OnClickAsync => clickSubject.FirstAsync();

    /// <summary>A button that is off is half transparent and answers nothing.</summary>
    public virtual bool IsInteractable
    {
        get => _isInteractable;
        set
        {
            _isInteractable = value;
            if (!value && isPointerOn)
            {
                isPointerOn = false;
                PlayPointerOffTween();
            }
            ShowInteractable();
        }
    }

    bool TakesPresses => _isInteractable && ModalView.TakesPresses(Object);

    protected override void OnCreated()
    {
        if (!_isInteractable) ShowInteractable();
    }

    void ShowInteractable() => Object.GetOrAdd<Group>().Alpha = _isInteractable ? 1 : .5f;

    public virtual void OnPointerDown(PointerEvent e)
    {
        isTooEarly = !TakesPresses;
        if (isTooEarly) return;
        isPointerOn = true;
        PlayPointerOnTween();
        // The clock starts before the listeners hear: one of them may end the press at once.
        Observable.Timer(TimeSpan.FromSeconds(PointerLongDownInterval)).TakeUntil(onPointerUpSubject)
            .Subscribe(_ => onClickLongSubject.OnNext(Unit.Default));
        onPointerDownSubject.OnNext(Unit.Default);
    }

    public virtual void OnPointerUp(PointerEvent e)
    {
        if (!_isInteractable) return;
        isPointerOn = false;
        PlayPointerOffTween();
        onPointerUpSubject.OnNext(Unit.Default);
    }

    public virtual void OnPointerClick(PointerEvent e)
    {
        if (isTooEarly || !TakesPresses) return;
        PlaySelectTween();
        isPointerOn = false;
        clickSubject.OnNext(Unit.Default);
    }

    public virtual void OnPointerEnter(PointerEvent e)
    {
        if (!_isInteractable || e.Pressed != Object) return;
        isPointerOn = true;
        PlayPointerOnTween();
    }

    public virtual void OnPointerExit(PointerEvent e)
    {
        if (!_isInteractable || e.Pressed != Object) return;
        isPointerOn = false;
        PlayPointerOffTween();
    }

    /// <summary>Once at each press, and again and again while it lasts.</summary>
    /// <param name="holdTime">Seconds before the first repetition, beside the interval.</param>
    public Observable<Unit> OnPointerDownRepeatObservable(float holdTime, float interval) =>
        onPointerDownSubject.SelectMany(_ => Observable.Return(Unit.Default).Concat(
            Observable.Timer(TimeSpan.FromSeconds(holdTime + interval), TimeSpan.FromSeconds(interval))
                .TakeWhile(_ => isPointerOn && IsAlive).TakeUntil(onPointerUpSubject)));

    protected virtual void PlayPointerOnTween() => ButtonEffectFunction.DoPressAsync(Transform, .94f);

    protected virtual void PlayPointerOffTween() => ButtonEffectFunction.DoUpAsync(Transform, 1);

    protected virtual void PlaySelectTween() => ButtonEffectFunction.ScaleTo(Transform, 1, .2f);
}

public static class ButtonEffectFunction
{
    public static void DoPressAsync(Transform transform, float endScale) => ScaleTo(transform, endScale, .07f);

    public static void DoUpAsync(Transform transform, float endScale) => ScaleTo(transform, endScale, .25f);

    internal static Tween ScaleTo(Transform transform, float scale, float seconds)
    {
        var from = transform.LocalScale;
        return Tween.Run(transform, seconds, Ease.OutQuad, share => transform.LocalScale = Vector3.Lerp(from, new(scale), share));
    }
}
