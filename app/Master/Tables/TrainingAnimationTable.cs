/*
 * Finds training animations by long id in rows already sorted by it.
 */
namespace Vemlo.Tables;

public sealed class TrainingAnimationTable(TrainingAnimation[] rows) : Table<TrainingAnimation, long>(rows);
