namespace Tavit.LipSync;

/// <summary>Which shapes of a mouth stand for the vowels.</summary>
public class LipSyncTargetMap : DataAsset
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
public sealed class LipSyncTargetCache(Mesh? mesh, LipSyncTargetMap? map)
{
    public readonly int Closed = BlendShapeBlender.FindShape(mesh, map?.defaultBlendShape), A = BlendShapeBlender.FindShape(mesh, map?.aBlendShape),
        I = BlendShapeBlender.FindShape(mesh, map?.iBlendShape), U = BlendShapeBlender.FindShape(mesh, map?.uBlendShape),
        E = BlendShapeBlender.FindShape(mesh, map?.eBlendShape), O = BlendShapeBlender.FindShape(mesh, map?.oBlendShape);

    public readonly float ClosedRate = (map?.blendRate ?? 0) * .01f;

    /// <summary>Without any vowel a voice could only take away what the animation shows.</summary>
    public bool CanSpeak => Math.Max(A, Math.Max(Math.Max(I, U), Math.Max(E, O))) >= 0;

    /// <summary>How far the mouth is closed while this is heard.</summary>
    public float ClosedBy(Vowels heard) => Math.Clamp((1 - heard.Sum) * ClosedRate, 0, 1);

    /// <param name="closed">None leaves the closed mouth out.</param>
    public void Show(BlendShapeBlender mouth, float blend, Vowels heard, float? closed = null) => mouth.Show(blend,
        (A, heard.A), (I, heard.I), (U, heard.U), (E, heard.E), (O, heard.O), (closed == null ? -1 : Closed, closed ?? 0));
}
