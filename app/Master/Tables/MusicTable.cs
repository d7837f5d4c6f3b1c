/*
 * Finds songs by long id; unsorted rows would break the binary search.
 */
namespace Vemlo.Tables;

public sealed class MusicTable(Music[] rows) : Table<Music, long>(rows);
