/*
 * Finds awards by long id; the rows must arrive sorted by it.
 */
namespace Vemlo.Tables;

public sealed class AwardTable(Award[] rows) : Table<Award, long>(rows);
