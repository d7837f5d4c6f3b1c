using Engine;

namespace Tavit.LipSync;

/// <summary>Which shapes of a mouth stand for the vowels.</summary>
public sealed class LipSyncTargetMap : DataAsset
{
    /// <summary>The closed mouth.</summary>
    [Authored] public string? defaultBlendShape;
    [Authored] public string? aBlendShape;
    [Authored] public string? iBlendShape;
    [Authored] public string? uBlendShape;
    [Authored] public string? eBlendShape;
    [Authored] public string? oBlendShape;

    /// <summary>How much of the closed mouth is shown in silence, in percent.</summary>
    [Authored] public float blendRate = 100;
}

/// <summary>Where a mesh has those shapes; -1 where it lacks one.</summary>
sealed class LipSyncTargetCache(Mesh? mesh, LipSyncTargetMap? map)
{
    public readonly int Closed = IndexOf(mesh, map?.defaultBlendShape), A = IndexOf(mesh, map?.aBlendShape), I = IndexOf(mesh, map?.iBlendShape),
        U = IndexOf(mesh, map?.uBlendShape), E = IndexOf(mesh, map?.eBlendShape), O = IndexOf(mesh, map?.oBlendShape);

    public readonly float ClosedRate = (map?.blendRate ?? 0) * .01f;

    /// <summary>Without any vowel a voice could only take away what the animation shows.</summary>
    public bool CanSpeak => Math.Max(A, Math.Max(Math.Max(I, U), Math.Max(E, O))) >= 0;

    /// <summary>Names in a mesh may carry a prefix that ends in a dot.</summary>
    static int IndexOf(Mesh? mesh, string? name) => mesh == null || string.IsNullOrEmpty(name) ? -1 : Array.FindIndex(mesh.BlendShapes,
        shape => shape.Name.Equals(name, StringComparison.OrdinalIgnoreCase) || shape.Name.EndsWith("." + name, StringComparison.OrdinalIgnoreCase));
}
