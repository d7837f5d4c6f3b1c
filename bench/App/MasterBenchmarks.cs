/*
 * Times building the database from FullGame's bytes, and finding voices in it by id and by a pair
 * of keys.
 */
using Vemlo;

namespace Bench.App;

[MemoryDiagnoser]
public class MasterBenchmarks
{
    readonly byte[] file = FullGame.Facts();
    readonly MemoryDatabase database;
    int id;

    public MasterBenchmarks() => database = new(file);

    [Benchmark]
    public MemoryDatabase Load() => new(file);

    /// <summary>
    /// The id runs from 1 to 1974 and round again, which are exactly the ids of FullGame's voices.
    /// </summary>
    [Benchmark]
    public Voice FindById() => database.VoiceTable.FindById(id = id % 1974 + 1);

    [Benchmark]
    public int FindGroup() => database.VoiceTable.FindByCharacterIdAndCategoryId((15, 5)).Count;
}
