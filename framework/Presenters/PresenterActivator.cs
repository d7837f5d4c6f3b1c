/*
 * Creates a presenter by reflection from the class a locator carries; the overload without a
 * locator wraps its type argument in one and takes the same path.
 */
using System.Reflection;

namespace DaluFramework;

public static class PresenterActivator
{
    /// <exception cref="ArgumentException">The locator names no class, or one that is no <typeparamref name="T"/>.</exception>
    public static T InstantiatePresenter<T>(PresenterLocator locator) where T : Presenter
    {
        if (locator.Type == null) throw new ArgumentException($"Unknown presenter type: {locator.Name} Check PresenterLocator.Type");
        if (!locator.Type.IsAssignableTo(typeof(T)))
            throw new ArgumentException($"Presenter type {locator.Name} is not a subclass of {typeof(T).Name}");
        try
        {
            // Needs a parameterless constructor, which may be private; the locator's parameters
            // are not passed on here.
            return (T)Activator.CreateInstance(locator.Type, nonPublic: true)!;
        }
        catch (TargetInvocationException e) when (e.InnerException != null)
        {
            // Rethrows the constructor's own exception with its stack trace, so callers don't see
            // reflection's wrapper.
            System.Runtime.ExceptionServices.ExceptionDispatchInfo.Throw(e.InnerException);
            throw;
        }
    }

    public static T InstantiatePresenter<T>() where T : Presenter => InstantiatePresenter<T>(PresenterLocator.OfType<T>());
}
