namespace DaluFramework;

/// <summary>The application that is running.</summary>
public static class Application
{
    static IApplication? instance;

    public static IApplication Instance => instance ?? throw new InvalidOperationException("The application has not been started.");

    /// <inheritdoc cref="IApplication.IsAtRest"/>
    public static bool IsAtRest => instance is { IsAtRest: true };

    public static void Initialize(IApplication? application) => instance = application;
}
