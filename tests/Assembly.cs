using System.Runtime.CompilerServices;

// The game has one world and one thread; tests take turns in it.
[assembly: Xunit.v3.Parallelization(Mode = Xunit.Sdk.ParallelMode.None)]

static class Preparation
{
    /// <summary>Characters know their bones, whatever a test ships.</summary>
    [ModuleInitializer]
    public static void Prepare() => SkeletonDefinition.Usual = SkeletonDefinition.LoadFromConfiguration(Content.Skeleton.Define())!;
}
