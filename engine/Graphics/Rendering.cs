namespace Engine;

/// <summary>The last part of a frame: the cameras' pictures, then the window.</summary>
static class Rendering
{
    static readonly PropertyId Seconds = "_Time";

    /// <summary>Those of the last frame, in their order.</summary>
    public static readonly List<Camera> Cameras = [];

    /// <summary>Grows with every picture. Within one, nothing moves.</summary>
    public static int Picture { get; private set; }

    public static void BeginPicture() => Picture++;

    public static void DrawFrame()
    {
        if (GraphicsDevice.IsOpen)
        {
            GraphicsDevice.Sweep();
            RenderTexturePool.Trim();
            Shader.ReadChanged();
            Shader.Globals.Set(Seconds, (float)(Time.Now % 3600));
            // A minimised window shows nothing.
            if (!Screen.Area.IsEmpty)
            {
                CardClock.Begin();
                DrawCameras();
                Screen.Draw();
                CardClock.End();
            }
        }
        DrawList.EndFrame();
    }

    static void DrawCameras()
    {
        // Cameras may be switched on and off by what happens while others draw.
        Cameras.Clear();
        foreach (var camera in Camera.Present)
        {
            int place = Cameras.Count;
            while (place > 0 && Cameras[place - 1].Depth > camera.Depth) place--;
            Cameras.Insert(place, camera);
        }
        foreach (var camera in Cameras)
            if (camera.IsActive) camera.Render();
    }
}
