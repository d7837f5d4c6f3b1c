/*
 * Draws one scene with two cameras and joins the results with their depth. First sees only the
 * planet, on a target that isn't shown itself; when it has finished, its command list copies
 * picture and depth into the target of Second. Second comes later, clears nothing and draws the
 * moon over that, so the depth test can hide the moon behind the planet.
 */
namespace Gallery;

public sealed class DepthHandOver : EngineExhibit
{
    /// <summary>Copies a picture and, while the keyword is on, its depth.</summary>
    static readonly Shader HandOver = new("HandOver", """
        #property texture _MainTex Black
        #property texture _SourceDepth White
        #keywords COPY_DEPTH
        #fullscreen Copy
        #zwrite On
        void main()
        {
            result = texture(_MainTex, uv);
        #ifdef COPY_DEPTH
            gl_FragDepth = texture(_SourceDepth, uv).r;
        #else
            gl_FragDepth = 1.0;
        #endif
        }
        """);

    public override string About =>
        "One camera draws the planet, another one the moon: it takes over the picture with its depth, so the planet hides the moon.";

    /// <summary>
    /// Null until Build has run, as are Second and Moon.
    /// </summary>
    public Camera First { get; private set; } = null!;

    public Camera Second { get; private set; } = null!;

    public Transform Moon { get; private set; } = null!;

    public override Task Build()
    {
        // Both cameras need the same place and the same field of view, or the copied depth
        // wouldn't fit what Second draws.
        First = AddCamera(new(0, 0, -6));
        Second = AddCamera(new(0, 0, -6));
        AddSolid("Planet", Solids.Ball(1.2f), Coral);
        var path = new SceneObject("Path").Add<Transforms.Spin>();
        path.Speed = 60;
        var moon = AddSolid("Moon", Solids.Ball(.4f), Yellow, new(0, 0, -2), path.Transform);
        (Moon, moon.Object.Layer) = (moon.Transform, Layers.LiveTransparent);
        (First.CullingMask, First.IsOnScreen) = (Layers.Mask(Layers.Default), false);
        (Second.CullingMask, Second.Depth, Second.ClearMode) = (Layers.Mask(Layers.LiveTransparent), 1, ClearMode.Nothing);
        // Edges with several samples don't survive a copy, so the second picture has one.
        Second.Target = new(Screen.Area.Width, Screen.Area.Height, depth: true);
        var commands = new CommandList("Hand over");
        // The keyword is on for this one copy only. Without it the shader would write depth 1, the
        // farthest, and the moon would never be hidden.
        commands.SetKeyword("COPY_DEPTH", on: true);
        commands.FullScreen(CommandTexture.CameraTarget, Second.Target, new(HandOver));
        commands.SetKeyword("COPY_DEPTH", on: false);
        First.Attach(HookPoint.AfterEverything, commands);
        return Task.CompletedTask;
    }
}
