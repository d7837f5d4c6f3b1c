namespace Tavit;

/// <summary>Characters far away have no room for hard tones and fine lines: there they melt into one clean colour.</summary>
[Runs(Late = LateOrder.GlobalShaderValues)]
public sealed class ToonDistanceFade : Component
{
    static readonly PropertyId Start = "_ToonDistanceStart", End = "_ToonDistanceEnd", Scale = "_ToonDistanceScale";

    [Authored] public Camera? CharacterCamera { get; set; }
    /// <summary>Metres.</summary>
    [Authored] public float baseHeadSize = .25f;
    /// <summary>How large a head is in the picture where the fading begins, and how much smaller where it ends.</summary>
    [Authored] public float toonDistanceStart = .125f, toonDistanceRange = .03f;

    protected override void OnStarted() => CharacterCamera ??= OutlineController.FindCamera(Object);

    protected override void OnLateUpdate()
    {
        if (CharacterCamera.Alive() is not { } camera) return;
        toonDistanceRange = MathF.Max(toonDistanceRange, .001f);
        Shader.Globals.Set(Start, toonDistanceStart);
        Shader.Globals.Set(End, toonDistanceStart - toonDistanceRange);
        Shader.Globals.Set(Scale, baseHeadSize / MathF.Sin(float.DegreesToRadians(camera.FieldOfView)));
    }
}
