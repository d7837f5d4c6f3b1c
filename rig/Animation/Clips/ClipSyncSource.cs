/*
 * Passes time, speed and wrap mode straight through to the clip state an animator puts in State,
 * keeping no copy; while State is null, getters give zero, empty or default values and setters
 * drop what they are given.
 */
namespace Tavit.Legacy;

/// <summary>The clock of whatever clip it is given; without one it stands still.</summary>
public sealed class ClipSyncSource : IAnimationSyncSource
{
    public ClipState? State { get; set; }

    public string Name => State?.Clip.Name ?? "";

    public bool Enabled => State is { IsCurrent: true };

    public float Time
    {
        get => (float)(State?.Time ?? 0);
        set
        {
            if (State != null) State.Time = value;
        }
    }

    public float NormalizedTime
    {
        get => State?.NormalizedTime ?? 0;
        set
        {
            if (State != null) State.NormalizedTime = value;
        }
    }

    public float Length => State?.Clip.Length ?? 0;

    public float Speed
    {
        get => State?.Speed ?? 0;
        set
        {
            if (State != null) State.Speed = value;
        }
    }

    public CurveWrap WrapMode
    {
        // A looping state whose own Wrap is still default reports Loop; any other Wrap is returned
        // unchanged.
        get => State == null ? default : State.Wrap == default && State.Loops ? CurveWrap.Loop : State.Wrap;
        set
        {
            if (State != null) State.Wrap = value;
        }
    }

    public IAnimationSyncSource? SyncSource { get; set; }
}
