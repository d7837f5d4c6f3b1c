using R3;

namespace DaluFramework;

/// <summary>Tells presenters that something without a look of its own was touched, such as a figure on the stage.</summary>
public sealed class PointerTrigger : Component, IPointerDown
{
    readonly Subject<Unit> pointerDownSubject = new();

    public Observable<Unit> PointerDownEvent => pointerDownSubject;

    public void OnPointerDown(PointerEvent e)
    {
        if (ModalView.TakesPresses(Object)) pointerDownSubject.OnNext(Unit.Default);
    }
}
