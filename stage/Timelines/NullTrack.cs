namespace Tavit;

/// <summary>Holds a place in a timeline and does nothing.</summary>
public sealed class NullTrack : Track;

public sealed class NullTrackAsset : ClipAsset
{
    protected override ClipBehaviour? CreateBehaviour() => null;
}
