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
    /// <summary>By how much more in pictures of 4:3, where the interface leaves less room.</summary>
    [Authored] public Vector3 AsideIfNarrow;

    /// <param name="narrowness">0 for pictures of 16:9, 1 for 4:3.</param>
    public LiveCameraState From(LiveCameraState usual, float narrowness = 0)
    {
        var target = usual.LookAtPosition + Aside + AsideIfNarrow * narrowness;
        var way = Vector3.Transform(usual.Position - usual.LookAtPosition, Turn.FromAngles(0, Around, 0)) * Distance;
        return usual with { Position = target + way + new Vector3(0, Higher, 0), LookAtPosition = target };
    }
}
