namespace Engine;

/// <summary>The last part of a frame: all pictures, then the window.</summary>
static class Rendering
{
    public static void DrawFrame()
    {
        if (!GraphicsDevice.IsOpen) return;
        GraphicsDevice.Sweep();
        RenderTexturePool.Trim();
        Screen.Draw();
    }
}
