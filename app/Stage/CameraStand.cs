using Engine;

namespace Vemlo;

/// <summary>Another place of the camera, told from the usual one.</summary>
public sealed class CameraStand
{
    /// <summary>Degrees around what it looks at.</summary>
    [Authored] public float Around;
    /// <summary>The share of the usual distance.</summary>
    [Authored] public float Distance = 1;
    /// <summary>By how many metres the camera stands higher.</summary>
    [Authored] public float Higher;
    /// <summary>By how much it looks past the usual point.</summary>
    [Authored] public Vector3 Aside;

    public LiveCameraState From(LiveCameraState usual)
    {
        var target = usual.LookAtPosition + Aside;
        var way = Vector3.Transform(usual.Position - usual.LookAtPosition, Turn.FromAngles(0, Around, 0)) * Distance;
        return usual with { Position = target + way + new Vector3(0, Higher, 0), LookAtPosition = target };
    }
}
