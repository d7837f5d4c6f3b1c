using System.Globalization;
using System.Runtime.CompilerServices;

// The game has one world and one thread; tests take turns in it.
[assembly: Xunit.v3.Parallelization(Mode = Xunit.Sdk.ParallelMode.None)]

static class Preparation
{
    [ModuleInitializer]
    public static void Prepare()
    {
        // What tests write themselves reads the same in every language; those that want another one choose it.
        CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
        // Characters know their bones, whatever a test ships.
        SkeletonDefinition.Usual = SkeletonDefinition.LoadFromConfiguration(Content.Skeleton.Define())!;
        // Tests, and the games that they start, live where it is noon: no new day begins while a day is played.
        Environment.SetEnvironmentVariable("TZ", $"Etc/GMT{DateTime.UtcNow.Hour - 12:+0;-0}");
    }
}
