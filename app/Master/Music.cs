namespace Vemlo;

/// <summary>A song to train to.</summary>
/// <param name="MuscleCoin">Its price in the shop.</param>
/// <param name="IsStretch">Belongs to the first or last program of a day and is neither sold nor chosen.</param>
/// <param name="Length">In seconds.</param>
[MasterTable("musics")]
public sealed record Music(
    long Id = 0,
    string? Title = null,
    string? SingerName = null,
    bool Fast = false,
    bool Long = false,
    int MuscleCoin = 0,
    int OrderNum = 0,
    bool IsStretch = false,
    int Length = 0);
