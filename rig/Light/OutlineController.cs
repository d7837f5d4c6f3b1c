namespace Tavit;

/// <summary>Tells the shaders how characters are outlined.</summary>
public sealed class OutlineController : Component
{
    static readonly PropertyId OutlineThickness = "_OutlineThickness", OutlinePatternSize = "_OutlinePatternSize",
        GlobalOutlineDepthBias = "_GlobalOutlineDepthBias", OutlineScaleMax = "_OutlineScaleMax";

    [Authored] public Camera? CharacterCamera { get; set; }
    /// <summary>Pixels of the stage's picture.</summary>
    [Authored] public float outlineSize = 1;
    /// <summary>Pixels from one stroke of their ink to the next; 0 lays it on evenly.</summary>
    [Authored] public float outlinePatternSize = 5;
    /// <summary>Metres; lines lie behind what they surround.</summary>
    [Authored] public float outlineBias = -.002f;
    /// <summary>The widest line in millimetres, seen through a lens of 2°.</summary>
    [Authored] public float outlineScaleMax = 20;

    public static Camera? FindCamera(SceneObject on) =>
        on.Get<Camera>() ?? Camera.All.FirstOrDefault(camera => camera.IsOnScreen) ?? Camera.All.FirstOrDefault();

    protected override void OnStarted() => CharacterCamera ??= FindCamera(Object);

    protected override void OnUpdate()
    {
        Shader.Globals.Set(OutlineThickness, outlineSize);
        Shader.Globals.Set(OutlinePatternSize, outlinePatternSize);
        Shader.Globals.Set(GlobalOutlineDepthBias, outlineBias);
        if (CharacterCamera.Alive() is { } camera) Shader.Globals.Set(OutlineScaleMax, outlineScaleMax * 2 / camera.FieldOfView);
    }
}
