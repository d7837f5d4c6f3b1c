namespace Vemlo;

/// <summary>A line that an instructor says on the home screen.</summary>
/// <param name="StartDay">First day of a stamp card on which it may be said.</param>
/// <param name="EndDay">Last day of a stamp card on which it may be said.</param>
/// <param name="IsTrainingStart">Said when the day's training starts, on any day; otherwise said while idle.</param>
[MasterTable("home_talks")]
public sealed record HomeTalk(
    long Id = 0,
    long CharacterId = 0,
    int StartDay = 0,
    int EndDay = 0,
    bool IsTrainingStart = false,
    string? Speaker = null,
    string? Message = null,
    string? Motion = null,
    string? AudioPath = null);
