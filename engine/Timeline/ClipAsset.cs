namespace Engine;

/// <summary>What a clip is about.</summary>
public abstract class ClipAsset
{
    /// <summary>A behaviour for one playing timeline; null when the mixer does all the work.</summary>
    protected internal abstract ClipBehaviour? CreateBehaviour();

    /// <summary>Otherwise it is left out for now, and clips that it overlaps don't give way to it.</summary>
    /// <param name="target">What the track is bound to, if it is still alive.</param>
    protected internal virtual bool IsMeantFor(object? target) => true;
}
