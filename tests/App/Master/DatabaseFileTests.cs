/*
 * Checks the binary form of the master data in both directions: files are read into a
 * MemoryDatabase, and DatabaseBuilder writes tables back to bytes. Some tests compare exact bytes,
 * others go round from rows to bytes and back, and one feeds in damaged files. The last test needs
 * no bytes: it derives a changed database from an old one through an immutable builder.
 */
using MessagePack;
using Vemlo;
using Vemlo.Tables;

namespace Tests.App.Master;

public sealed class DatabaseFileTests
{
    /// <summary>
    /// Made by another program: eleven ranks in one packed block, six voices in two packed pieces that part in the middle of a key, and
    /// one prop in plain form whose fields are mixed up and joined by an unknown one.
    /// </summary>
    const string Foreign =
        """
        g6xtdXNjbGVfcmFua3OSAMyLpnZvaWNlc5LMi8z5pXByb3Bzks0BhC/HiGPSAAABE/0Pm4KiSWQBsE5leHRSYW5rVG90YWxFeHDMyIKiSWQCGACOzQGQgqJJ
        ZAMZAH4CWIKiSWQEGQB/AyCCoklkBRkAAG7ogqJJZAYZAH4EsIKiSWQHGQB+BXiCoklkCBkAfgZAgqJJZAkZAH8HCIKiSWQKGQAAa9CCoklkCxkAUHhwzQiY
        k8cKYtIAAADr0gAAATjEbvQRloeiSWQBq0NoYXJhY3RlcklkD6pDYXRlZ29yeUlkBK4MAHpWYWx1ZTEBEAD4FTIBqUF1ZGlvUGF0aKp2XzE1X2NvdW50pk1v
        dGlvbsCHoklkAlsAHwlbABgfAlsADhgDWwAPtgALUENhdGVnxHn0N29yeVZhbHVlMgOpQXVkaW9QYXRoqnZfMTVfY291bnSmTW90aW9uwIeiSWQEq0NoYXJh
        Y3RlcklkCapDYXRlZ29yeUlkBK4MAAFLACoxARAALzIEWwAOGAVbAB8PWwAYHwVbAA4YBlsAD7YAGR8GWwAFUHRpb27AkYSsQXNzZXRBZGRyZXNzqHByb3Av
        bWljoklkAqROYW1lwKZDb2xvdXKBoXKSAQI=
        """;

    [Fact]
    public void A_database_of_another_program_is_read()
    {
        var database = new MemoryDatabase(Convert.FromBase64String(Foreign));
        // Rank i needs i times 200, so the eleventh ends at 2200. A wrongly unpacked block would
        // break this row of numbers.
        Assert.Equal(Enumerable.Range(1, 11).Select(i => new MuscleRank(i, i * 200)), database.MuscleRankTable.All);
        // Odd ids belong to character 15 and even ones to 9, while all share one audio path.
        Assert.Equal(
            Enumerable.Range(1, 6).Select(i => new Voice(i, i % 2 == 1 ? 15 : 9, 4, 1, i, "v_15_count")), database.VoiceTable.All);
        Assert.Equal(new Prop(2, null, "prop/mic"), database.PropTable.FindById(2));
        // Same, not Equal: a text that is repeated among the rows is held in memory once.
        Assert.Same(database.VoiceTable.FindById(1).AudioPath, database.VoiceTable.FindById(6).AudioPath);
        // A table that the file doesn't have is empty, not null.
        Assert.Equal(0, database.TalkTable.Count);
    }

    [Fact]
    public void Texts_break_their_lines_where_their_authors_wrote_it()
    {
        // The verbatim string holds a backslash and an n, two characters. They become one line
        // break on the way through the bytes.
        var written = new MemoryDatabase(new PropTable([new(1, @"one\ntwo")]));
        Assert.Equal("one\ntwo", new MemoryDatabase(written.ToDatabaseBuilder().Build()).PropTable.FindById(1).Name);
    }

    [Fact]
    public void A_damaged_database_is_refused_whatever_the_damage()
    {
        byte[] whole = Convert.FromBase64String(Foreign);
        // The fixed seed gives the same damage in each run, so the case number in the message is
        // enough to find a failure again.
        var random = new Random(1);
        for (int i = 0; i < 3000; i++)
        {
            byte[] damaged = [.. whole];
            // The first cases cut the file to every shorter length, beginning with 0 bytes. The
            // later ones keep the length and overwrite one to three bytes at random places.
            if (i < whole.Length) damaged = damaged[..i];
            else for (int n = random.Next(1, 4); n > 0; n--) damaged[random.Next(damaged.Length)] = (byte)random.Next(256);
            // Counts this thread only, so tests that run beside it don't disturb the number.
            long before = GC.GetAllocatedBytesForCurrentThread();
            // Damage inside a text or number can't be seen; everything else has to end in one of these two.
            var failure = Record.Exception(() => new MemoryDatabase(damaged));
            Assert.True(failure is null or MessagePackSerializationException or ArgumentOutOfRangeException, $"Case {i}: {failure}");
            // A damaged length can claim a huge table. The limit of ten million bytes shows that
            // such a claim isn't believed before memory is taken for it.
            Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 10_000_000);
        }
    }

    /// <summary>
    /// The bytes fix names, order and number sizes of the fields. They have to change together with
    /// the rows, and files written before would then differ too.
    /// </summary>
    public static TheoryData<object, string> RowsAndTheirBytes => new()
    {
        { new MuscleRank(3, 150), "82 A2 49 64 03 B0 4E 65 78 74 52 61 6E 6B 54 6F 74 61 6C 45 78 70 CC 96" },
        { new Prop(2, null, "a"), "83 A2 49 64 02 A4 4E 61 6D 65 C0 AC 41 73 73 65 74 41 64 64 72 65 73 73 A1 61" },
        {
            new Talk(-1, 1000, 15, ""),
            "84 A2 49 64 FF AA 54 61 6C 6B 54 79 70 65 49 64 CD 03 E8 AB 43 68 61 72 61 63 74 65 72 49 64 0F "
            + "AD 46 69 6E 69 73 68 4C 6F 63 61 74 6F 72 A0"
        },
    };

    [Theory, MemberData(nameof(RowsAndTheirBytes))]
    public void Rows_are_maps_of_their_fields(object row, string bytes)
    {
        // A short table is stored plain: an array of one row.
        byte[] file = row switch
        {
            MuscleRank rank => new DatabaseBuilder().Append([rank]).Build(),
            Prop prop => new DatabaseBuilder().Append([prop]).Build(),
            _ => new DatabaseBuilder().Append([(Talk)row]).Build(),
        };
        // Only the end is compared, as the table's name and place come before it. The 91 in front
        // opens the array of one row.
        Assert.EndsWith("91" + bytes.Replace(" ", ""), Convert.ToHexString(file));
    }

    /// <summary>
    /// Null on the right marks bytes that must be refused. Elsewhere only the fields that differ
    /// from the defaults are given, so a field that isn't in the bytes has to keep its default.
    /// </summary>
    public static TheoryData<string, TrainingAnimation?> Readable => new()
    {
        { "80", new() },
        { "81 A2 69 64 07", new() },
        { "82 A2 49 64 07 A2 49 64 08", new(Id: 8) },
        { "81 D9 02 49 64 D3 00 00 00 00 00 00 00 0F", new(Id: 15) },
        { "81 B2 53 74 61 72 74 4F 66 66 73 65 74 53 65 63 6F 6E 64 73 03", new(StartOffsetSeconds: 3) },
        { "81 B1 54 72 61 69 6E 69 6E 67 43 6F 75 6E 74 54 79 70 65 07", new(TrainingCountType: (TrainingCountType)7) },
        { "82 C0 01 A2 49 64 05", new(Id: 5) },
        { "81 A2 49 64 C0", null },
        { "81 A2 49 64 A1 35", null },
        { "81 AE 54 72 61 69 6E 69 6E 67 54 79 70 65 49 64 CE 80 00 00 00", null },
        { "81 05 05", null },
        { "C0", null },
        { "05", null },
    };

    /// <summary>A row of null can't be read.</summary>
    [Theory, MemberData(nameof(Readable))]
    public void Rows_are_read_with_the_freedom_of_the_format_and_no_more(string bytes, TrainingAnimation? expected)
    {
        byte[] row = Convert.FromHexString(bytes.Replace(" ", ""));
        // Builds the file by hand: a map of one entry, the name with its 19 letters, and the pair
        // of offset and length. The length is one more than the row because of the array byte
        // 0x91. It has to fit into one byte, so a row here can have 126 bytes at most.
        byte[] file = [0x81, 0xB3, .. "training_animations"u8, 0x92, 0, (byte)(row.Length + 1), 0x91, .. row];
        if (expected == null) Assert.Throws<MessagePackSerializationException>(() => new MemoryDatabase(file));
        else Assert.Equal(expected, new MemoryDatabase(file).TrainingAnimationTable.All.Single());
    }

    [Fact]
    public void What_is_written_is_read_again_in_the_order_of_the_ids()
    {
        // Each field gets a value of its own, so that none can stand in for another.
        var exercise = new TrainingAnimation(
            long.MaxValue, 2, "c", "a", .25f, -1, 7, "スクワット", "", true, false, true, 1.5f,
            true, false, true, false, true, true, false, 3, TrainingRecordType.Time, 2, TrainingCountType.Out, true);
        // Given out of order and with the smallest int, so that sorting and negative keys are both
        // tried.
        Character[] characters = [new(9, "キット"), new(int.MinValue), new(-3)];
        // Zero and null are different values here and must stay so after reading.
        Award[] awards = [new(1, TargetId: 0), new(2, Value: null)];
        // Null and an empty list are both accepted for voices, even one after the other, and add
        // no rows.
        var builder = new DatabaseBuilder().Append([exercise]).Append(characters).Append(awards).Append<Voice>(null).Append<Voice>([]);
        byte[] file = builder.Build();
        Assert.Equal(file, builder.Build());
        // A second list of awards is refused. The build after it gives the same bytes, so the
        // failed call has left nothing behind.
        Assert.Throws<InvalidOperationException>(() => builder.Append([new Award(3)]));
        Assert.Equal(file, builder.Build());

        var database = new MemoryDatabase(file);
        Assert.Equal(exercise, database.TrainingAnimationTable.FindById(long.MaxValue));
        Assert.Equal([int.MinValue, -3, 9], database.CharacterTable.All.Select(c => c.Id));
        Assert.Equal(awards, database.AwardTable.All);
        // The second trip starts from a loaded database, and no table may gain or lose rows on it.
        var copy = new MemoryDatabase(database.ToDatabaseBuilder().Build());
        Assert.Equal(database.Tables.Select(t => t.Count), copy.Tables.Select(t => t.Count));
    }

    /// <summary>
    /// The limit lies between the cases: 63 bytes stay a plain array, 64 are packed.
    /// </summary>
    [Theory]
    [InlineData(63, 0x91)]
    [InlineData(64, 0xC7)]
    public void Long_tables_are_packed(int length, byte firstByte)
    {
        // Beside the address, the table takes 46 bytes.
        byte[] file = new DatabaseBuilder().Append([new Prop(1, new('a', 20), new('a', length - 46))]).Build();
        // One byte for the map, one before the name, five letters, and three for the pair with its
        // offset and length: the table begins at byte 10.
        int header = 1 + 1 + "props".Length + 3;
        Assert.Equal(firstByte, file[header]);
        // Only the plain form keeps its size; the packed one is judged by what is read from it.
        if (firstByte == 0x91) Assert.Equal(length, file.Length - header);
        Assert.Equal(length - 46, new MemoryDatabase(file).PropTable.FindById(1).AssetAddress!.Length);
    }

    [Fact]
    public void Changed_databases_leave_the_old_one_alone()
    {
        var old = new MemoryDatabase(
            new TalkAnimationTable([new(1, Motion: "wave"), new(2, Motion: "mic"), new(3, Motion: "bow")]), new PropTable([new(1)]));
        var builder = old.ToImmutableBuilder();
        // Id 9 is new and is added, while 2 exists and is replaced.
        builder.Diff(new TalkAnimation(9, Motion: "nod"), new TalkAnimation(2, Motion: "clap"));
        // Naming 3 twice and the unknown 77 does no harm.
        builder.Remove<TalkAnimation>(3, 3, 77);
        // Two rows with one id in a single call are refused, and the row "wave" stays as it was.
        Assert.Throws<ArgumentException>(() => builder.Diff(new TalkAnimation(1), new TalkAnimation(1)));
        var changed = builder.Build();
        Assert.Equal(["wave", "clap", "nod"], changed.TalkAnimationTable.All.Select(a => a.Motion));
        Assert.Equal(9, changed.TalkAnimationTable.FindByMotion("nod").Id);
        // The index by motion belongs to the old table too, and still has "mic" and "bow".
        Assert.Equal(["bow", "mic", "wave"], old.TalkAnimationTable.ByMotion.All.Select(a => a.Motion));
        // A table that nobody changed is shared, not copied.
        Assert.Same(old.PropTable, changed.PropTable);
    }
}
