using MessagePack;
using Vemlo.Tables;

namespace Vemlo;

/// <summary>All authored facts of the game: fourteen tables that never change.</summary>
/// <remarks>
/// The file begins with a map from a table's name to the place and length of its block, counted from the end of the map. A block is
/// the array of its rows, packed when it is long enough to gain from it.
/// </remarks>
/// <param name="tables">Tables that aren't given are empty.</param>
public sealed class MemoryDatabase(params IReadOnlyList<Table> tables)
{
    /// <param name="internString">Equal texts share one object.</param>
    /// <param name="formatterResolver">Replaces the game's own way to read rows.</param>
    /// <exception cref="MessagePackSerializationException">The file is damaged.</exception>
    /// <exception cref="ArgumentOutOfRangeException">The file ends before one of its tables.</exception>
    public MemoryDatabase(ReadOnlyMemory<byte> databaseBinary, bool internString = true, IFormatterResolver? formatterResolver = null)
        : this(TablesOf(new(databaseBinary, MasterFormat.Options(formatterResolver, internString))))
    {
    }

    public AwardTable AwardTable { get; } = Find<AwardTable>(tables) ?? new([]);
    public CharacterTable CharacterTable { get; } = Find<CharacterTable>(tables) ?? new([]);
    public HomeTalkTable HomeTalkTable { get; } = Find<HomeTalkTable>(tables) ?? new([]);
    public MuscleRankTable MuscleRankTable { get; } = Find<MuscleRankTable>(tables) ?? new([]);
    public MusicTable MusicTable { get; } = Find<MusicTable>(tables) ?? new([]);
    public PropTable PropTable { get; } = Find<PropTable>(tables) ?? new([]);
    public TalkTable TalkTable { get; } = Find<TalkTable>(tables) ?? new([]);
    public TalkAnimationTable TalkAnimationTable { get; } = Find<TalkAnimationTable>(tables) ?? new([]);
    public TalkParagraphTable TalkParagraphTable { get; } = Find<TalkParagraphTable>(tables) ?? new([]);
    public TalkPropAnimationTable TalkPropAnimationTable { get; } = Find<TalkPropAnimationTable>(tables) ?? new([]);
    public TrainerTable TrainerTable { get; } = Find<TrainerTable>(tables) ?? new([]);
    public TrainingAnimationTable TrainingAnimationTable { get; } = Find<TrainingAnimationTable>(tables) ?? new([]);
    public TrainingPropAnimationTable TrainingPropAnimationTable { get; } = Find<TrainingPropAnimationTable>(tables) ?? new([]);
    public VoiceTable VoiceTable { get; } = Find<VoiceTable>(tables) ?? new([]);

    /// <summary>All tables in the order of the file.</summary>
    public IReadOnlyList<Table> Tables =>
    [
        AwardTable, CharacterTable, HomeTalkTable, MuscleRankTable, MusicTable, PropTable, TalkTable, TalkAnimationTable,
        TalkParagraphTable, TalkPropAnimationTable, TrainerTable, TrainingAnimationTable, TrainingPropAnimationTable, VoiceTable,
    ];

    /// <returns>The table with this name in the database file, or null.</returns>
    public static Table? GetTable(MemoryDatabase db, string tableName) => db.Tables.FirstOrDefault(t => t.Name == tableName);

    /// <summary>Looks for repeated values of keys that should be unique.</summary>
    public ValidateResult Validate()
    {
        var result = new ValidateResult();
        foreach (var table in Tables) table.ValidateUnique(result);
        return result;
    }

    /// <summary>A builder that holds all rows of this database.</summary>
    public DatabaseBuilder ToDatabaseBuilder(IFormatterResolver? resolver = null)
    {
        var builder = new DatabaseBuilder(resolver);
        foreach (var table in Tables) table.AppendTo(builder);
        return builder;
    }

    public ImmutableBuilder ToImmutableBuilder() => new(this);

    static TTable? Find<TTable>(IReadOnlyList<Table> tables) where TTable : Table => tables.OfType<TTable>().FirstOrDefault();

    static Table[] TablesOf(DatabaseReader file) =>
    [
        new AwardTable(file.Rows<Award>()),
        new CharacterTable(file.Rows<Character>()),
        new HomeTalkTable(file.Rows<HomeTalk>()),
        new MuscleRankTable(file.Rows<MuscleRank>()),
        new MusicTable(file.Rows<Music>()),
        new PropTable(file.Rows<Prop>()),
        new TalkTable(file.Rows<Talk>()),
        new TalkAnimationTable(file.Rows<TalkAnimation>()),
        new TalkParagraphTable(file.Rows<TalkParagraph>()),
        new TalkPropAnimationTable(file.Rows<TalkPropAnimation>()),
        new TrainerTable(file.Rows<Trainer>()),
        new TrainingAnimationTable(file.Rows<TrainingAnimation>()),
        new TrainingPropAnimationTable(file.Rows<TrainingPropAnimation>()),
        new VoiceTable(file.Rows<Voice>()),
    ];
}
