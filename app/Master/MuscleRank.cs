namespace Vemlo;

/// <summary>A muscle rank. Ranks run from 1 without gaps.</summary>
/// <param name="NextRankTotalExp">The experience at which the next rank begins.</param>
[MasterTable("muscle_ranks")]
public sealed record MuscleRank(long Id = 0, int NextRankTotalExp = 0);
