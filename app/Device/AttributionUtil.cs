namespace Vemlo;

/// <summary>Where the game was found and whether one may follow the player: a desktop neither asks nor tells.</summary>
public static class AttributionUtil
{
    public enum TrackingStatus { Unknown = -1, NotDetermined = 0, Restricted = 1, Denied = 2, Authorized = 3 }

    public static Task<int> ConfirmTracking() => Task.FromResult((int)TrackingStatus.Unknown);

    /// <summary>What the device says to being followed: a desktop has no such question.</summary>
    public static Task<TrackingStatus> ConfirmTrackingCore() => Task.FromResult(TrackingStatus.Unknown);

    /// <summary>Empty: a desktop has none.</summary>
    public static Task<string> GetAdvertisingId() => Task.FromResult("");
}
