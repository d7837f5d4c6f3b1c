/*
 * Finds muscle ranks by long id in rows that the caller has sorted.
 */
namespace Vemlo.Tables;

public sealed class MuscleRankTable(MuscleRank[] rows) : Table<MuscleRank, long>(rows);
