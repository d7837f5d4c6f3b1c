using System.Reflection;

namespace Vemlo;

/// <summary>Brings the application up on the first root view that it finds. Later scenes bring another one along, which vanishes.</summary>
public sealed class VemloApplicationActivator : Component
{
    static VemloApplicationActivator? instance;
    VemloApplication? application;

    protected override void OnCreated()
    {
        if (instance.Alive() != null)
        {
            Object.Destroy();
            return;
        }
        instance = this;
        var view = Scene.FindAnywhere<RootView>();
        Object.Keep();
        application = new() { Server = new ServerCommunicator(), ResourceLoader = new ResourcesResourceLoader() };
        if (view?.GetType().GetCustomAttribute<RootPresenterAttribute>() is { } attribute)
            application.Start(new(attribute.PresenterType), view);
        else Log.Error("The scene has no root view with a presenter: the game can't begin.");
    }

    protected override void OnDestroyed()
    {
        if (instance == this) application?.Dispose();
    }
}
