using System.Collections.Concurrent;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>
/// The graphics card behind the game's window. Textures, meshes and shaders can be made without it and reach it when they are first
/// drawn, so that tools and tests which draw nothing need no screen.
/// </summary>
public static class GraphicsDevice
{
    static readonly ConcurrentQueue<(GraphicsObject Kind, uint Name)> Forsaken = [];
    static readonly string[] SoftwareRenderers = ["llvmpipe", "softpipe", "SwiftShader", "Basic Render"];
    /// <summary>A driver that complains about every call alike must not fill the disk.</summary>
    const int MostComplaints = 50;

    static readonly ConcurrentDictionary<string, bool> Complaints = [];
    static GL? gl;
    static bool isSoftware;
    static Abilities abilities = new(4096, 1, ReadsRawColors: true, 330);

    /// <param name="ShaderVersion">Of the language that shaders are written in.</param>
    readonly record struct Abilities(int TextureSize, int Samples, bool ReadsRawColors, int ShaderVersion);

    /// <summary>There is a window to draw in.</summary>
    public static bool IsOpen => Game.Window != null;

    /// <summary>There is no graphics card: the processor draws, and every pixel counts.</summary>
    public static bool IsSoftware
    {
        get
        {
            if (IsOpen && gl == null) Connect();
            return isSoftware;
        }
    }

    /// <summary>The longest side that a texture may have.</summary>
    public static int MaxTextureSize => Known.TextureSize;

    /// <summary>How many samples a pixel may have.</summary>
    public static int MaxSamples => Known.Samples;

    static Abilities Known
    {
        get
        {
            if (IsOpen && gl == null) Connect();
            return abilities;
        }
    }

    /// <summary>All work since the start; take differences.</summary>
    public static DrawCounts Counts => Pipeline.Counts;

    /// <summary>Whether textures can be read as they look on screen, without becoming linear.</summary>
    internal static bool ReadsRawColors => Known.ReadsRawColors;

    /// <summary>What shaders' texts begin with. The lowest will do for all of them; newer drivers are at their best in their own.</summary>
    internal static int ShaderVersion => Known.ShaderVersion;

    internal static GL Gl => gl ?? Connect();

    static GL Connect()
    {
        if (!IsOpen) throw new InvalidOperationException("Drawing needs a window.");
        gl = GL.GetApi(Window.AddressOf);
        int version = gl.GetInteger(GetPName.MajorVersion) * 100 + gl.GetInteger(GetPName.MinorVersion) * 10;
        // More than eight samples would cost much and show nothing.
        abilities = new(gl.GetInteger(GetPName.MaxTextureSize), Math.Min(gl.GetInteger((GetPName)GLEnum.MaxSamples), 8),
            gl.IsExtensionPresent("GL_EXT_texture_sRGB_decode"), version >= 410 ? 410 : 330);
        string renderer = gl.GetStringS(StringName.Renderer);
        isSoftware = Array.Exists(SoftwareRenderers, renderer.Contains);
        if (OperatingSystem.IsLinux() && isSoftware) KeepFreedMemory();
        if (gl.IsExtensionPresent("GL_KHR_debug")) ReportFaults(gl);
        gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        gl.PixelStore(PixelStoreParameter.PackAlignment, 1);
        gl.Enable(EnableCap.DepthTest);
        gl.FrontFace(FrontFaceDirection.CW);
        return gl;
    }

    /// <summary>
    /// Without a graphics card, the driver takes and frees memory for every frame. When it goes back to the system each time, getting it
    /// anew costs a quarter of the frame.
    /// </summary>
    static void KeepFreedMemory()
    {
        const int TrimThreshold = -1;
        try
        {
            SetAllocatorOption(TrimThreshold, int.MaxValue);
        }
        catch (Exception e) when (e is DllNotFoundException or EntryPointNotFoundException)
        {
            // Another C library has another allocator.
        }

        [DllImport("libc.so.6", EntryPoint = "mallopt")]
        static extern int SetAllocatorOption(int option, int value);
    }

    /// <summary>The driver tells which calls it refuses; otherwise a fault only shows as a wrong picture.</summary>
    static unsafe void ReportFaults(GL gl)
    {
        gl.Enable(EnableCap.DebugOutput);
        // During the call itself, so that the log can say which one it is. That is slower.
        if (Game.IsDevelopment) gl.Enable(EnableCap.DebugOutputSynchronous);
        gl.DebugMessageCallback(Report, null);
    }

    static readonly DebugProc Report = static (source, type, _, _, _, message, _) =>
    {
        // Shaders' faults are reported with their own file and line.
        if (source != GLEnum.DebugSourceApi || type != GLEnum.DebugTypeError || Complaints.Count >= MostComplaints) return;
        string text = Marshal.PtrToStringUTF8(message)!;
        if (Complaints.TryAdd(text, true)) Log.Error($"The graphics driver says: {text} {(Game.IsDevelopment ? Environment.StackTrace : "")}".TrimEnd());
    };

    /// <summary>Gives something up, from any thread. It is freed before the next frame or the next new texture.</summary>
    internal static void Release(GraphicsObject kind, uint name)
    {
        if (name != 0) Forsaken.Enqueue((kind, name));
    }

    /// <summary>Frees what was given up.</summary>
    internal static void Sweep()
    {
        while (Forsaken.TryDequeue(out var thing)) Delete(thing.Kind, thing.Name);
    }

    static void Delete(GraphicsObject kind, uint name)
    {
        switch (kind)
        {
            case GraphicsObject.Texture: Pipeline.ForgetTexture(name); Gl.DeleteTexture(name); break;
            case GraphicsObject.Buffer: Gl.DeleteBuffer(name); break;
            case GraphicsObject.VertexArray: Pipeline.ForgetVertices(name); Gl.DeleteVertexArray(name); break;
            case GraphicsObject.Framebuffer: Gl.DeleteFramebuffer(name); break;
            case GraphicsObject.Renderbuffer: Gl.DeleteRenderbuffer(name); break;
        }
    }
}

enum GraphicsObject { Texture, Buffer, VertexArray, Framebuffer, Renderbuffer }
