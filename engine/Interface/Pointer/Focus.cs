namespace Engine;

/// <summary>What the keyboard writes to.</summary>
public static class Focus
{
    internal static void Leave(SceneObject? pressed) { }
}
