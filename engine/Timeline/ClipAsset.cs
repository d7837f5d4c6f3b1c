namespace Engine;

/// <summary>What a clip is about.</summary>
public abstract class ClipAsset
{
    /// <summary>A behaviour for one playing timeline; null when the mixer does all the work.</summary>
    protected internal abstract ClipBehaviour? CreateBehaviour();
}
