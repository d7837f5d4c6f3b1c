/*
 * Finds characters by int id, searching rows that must already be sorted.
 */
namespace Vemlo.Tables;

public sealed class CharacterTable(Character[] rows) : Table<Character, int>(rows);
