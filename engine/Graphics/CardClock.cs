using Silk.NET.OpenGL;

namespace Engine;

/// <summary>How long the graphics card works on a frame. The card tells that some frames later, so that no frame waits for it.</summary>
public static class CardClock
{
    static readonly uint[] Queries = new uint[4];
    static int frame;
    static bool isRunning;

    /// <summary>Of the last frame that the card told about; 0 before the first, and with cards that don't tell.</summary>
    public static float Seconds { get; private set; }

    internal static unsafe void Begin()
    {
        // The processor has no idle time that it could tell about.
        if (GraphicsDevice.IsSoftware) return;
        var gl = GraphicsDevice.Gl;
        int place = frame % Queries.Length;
        if (frame < Queries.Length) Queries[place] = gl.GenQuery();
        else
        {
            gl.GetQueryObject(Queries[place], QueryObjectParameterName.ResultAvailable, out int isReady);
            if (isReady == 0) return;
            gl.GetQueryObject(Queries[place], QueryObjectParameterName.Result, out uint nanoseconds);
            Seconds = nanoseconds / 1e9f;
        }
        gl.BeginQuery(QueryTarget.TimeElapsed, Queries[place]);
        isRunning = true;
        frame++;
    }

    internal static void End()
    {
        if (isRunning) GraphicsDevice.Gl.EndQuery(QueryTarget.TimeElapsed);
        isRunning = false;
    }
}
