/*
 * Finds props by int id, given rows in ascending order of it.
 */
namespace Vemlo.Tables;

public sealed class PropTable(Prop[] rows) : Table<Prop, int>(rows);
