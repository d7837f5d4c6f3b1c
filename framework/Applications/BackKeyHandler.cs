using R3;

namespace DaluFramework;

/// <summary>Tells once for each press of the back key.</summary>
public sealed class BackKeyHandler : Component, IDisposable
{
    readonly Subject<Unit> backKeySubject = new();

    public Observable<Unit> BackKeyEvent => backKeySubject;

    public static BackKeyHandler Instantiate()
    {
        var handler = new SceneObject("BackKeyHandler").Add<BackKeyHandler>();
        handler.Object.Keep();
        return handler;
    }

    public void Dispose()
    {
        if (IsAlive) Object.Destroy();
    }

    protected override void OnUpdate()
    {
        if (Input.WasBackPressed) backKeySubject.OnNext(Unit.Default);
    }
}
