using Engine;

namespace Vemlo;

public static class Program
{
    /// <param name="arguments">A link that leads into the game may be among them.</param>
    public static int Main(params string[] arguments)
    {
        VemloApplication.LaunchLink = arguments.FirstOrDefault(a => Uri.TryCreate(a, UriKind.Absolute, out var link) && !link.IsFile);
        try
        {
            using var hold = DataHold.Take(VemloApplication.LaunchLink ?? "");
            if (hold == null) return 0;
            // Both take their time, and neither needs the other.
            var content = Task.Run(OpenContent);
            using var window = new Window("Vemlo", 1334, 750);
            hold.Called += link =>
            {
                window.ComeForward();
                if (link != "") VemloApplication.OnDeepLinkActivated(link);
            };
            content.GetAwaiter().GetResult();
            Game.Run(window, () => Begin().Forget());
            return 0;
        }
        catch (Exception e) when (e is PlatformNotSupportedException or DirectoryNotFoundException or TimeoutException)
        {
            Console.Error.WriteLine($"Vemlo can't begin: {e.Message}");
            return 1;
        }
    }

    static void OpenContent()
    {
        ShippedContent.Open();
        Interface.Prepare();
    }

    /// <summary>Opens the first scene.</summary>
    public static async Task Begin()
    {
        PrepareAsync().Forget();
        bool hasSplash = Resources.Load<Template>("Scenes/SplashScene") != null;
        Scene.Active = await Scene.LoadAsync(hasSplash ? "SplashScene" : "TitleScene");
    }

    /// <summary>The splash hides what the title and the first screen after it would have to wait for.</summary>
    static async Task PrepareAsync()
    {
        await VemloApplication.InitOnLoad();
        await StageRehearsal.RunAsync();
    }
}
