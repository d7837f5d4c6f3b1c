/*
 * Checks how rows are found in the tables of the master data: by id, by the closest id, by ranges,
 * and by keys made of several fields. Most tests use the two small static tables, whose rows are
 * chosen so that the order of ids and the order of keys differ. The last one lets a database
 * validate itself and compares the complaints.
 */
using Vemlo;
using Vemlo.Tables;

namespace Tests.App.Master;

public sealed class LookupTests
{
    static readonly AwardTable Awards = new([new(10), new(20), new(30)]);

    /// <summary>
    /// After the id come the four parts of the key. Rows 4, 5 and 6 agree in the first two, and 4
    /// and 5 in the first three.
    /// </summary>
    static readonly VoiceTable Voices = new(
    [
        new(1, 24, 1, 0, 1), new(2, 15, 9, 0, 1), new(3, 15, 1, 0, 1), new(4, 15, 4, 5, 2), new(5, 15, 4, 5, 1), new(6, 15, 4, 1, 1),
    ]);

    /// <summary>
    /// An exact hit counts for either side, as 20 shows. Beyond the ends, at 5 downwards or 35
    /// upwards, there is no row and the result is null.
    /// </summary>
    [Theory]
    [InlineData(25, true, 20L)]
    [InlineData(25, false, 30L)]
    [InlineData(20, false, 20L)]
    [InlineData(5, true, null)]
    [InlineData(35, false, null)]
    public void The_closest_row_lies_on_the_asked_side(long id, bool lower, long? expected) =>
        Assert.Equal(expected, Awards.FindClosestById(id, lower)?.Id);

    /// <summary>
    /// The bounds needn't exist: 11 to 29 finds 20. Bounds in the wrong order give an empty range,
    /// not an exception.
    /// </summary>
    [Theory]
    [InlineData(10, 30, true, new long[] { 10, 20, 30 })]
    [InlineData(10, 30, false, new long[] { 30, 20, 10 })]
    [InlineData(11, 29, false, new long[] { 20 })]
    [InlineData(30, 10, true, new long[0])]
    [InlineData(31, 40, true, new long[0])]
    public void Ranges_hold_both_ends(long min, long max, bool ascendant, long[] expected)
    {
        var range = Awards.FindRangeById(min, max, ascendant);
        Assert.Equal(expected, range.Select(a => a.Id));
        Assert.Equal(expected.Reverse(), range.Reverse().Select(a => a.Id));
        // An empty range can be walked through, but asking for its first row throws.
        if (expected.Length == 0) Assert.Throws<ArgumentOutOfRangeException>(() => range.First());
        else Assert.Equal(expected[^1], range.Last().Id);
    }

    [Fact]
    public void Voices_are_found_by_each_part_of_their_key()
    {
        // The whole key sorts part by part: row 6 comes before 5 by its third part, 5 before 4 by
        // its fourth.
        Assert.Equal([3, 6, 5, 4, 2, 1], Voices.ByCharacterIdAndCategoryIdAndCategoryValue1AndCategoryValue2.All.Select(v => v.Id));
        // Rows that are equal in the asked parts come by id, not by the rest of the key.
        Assert.Equal([2, 3, 4, 5, 6], Voices.FindByCharacterId(15).Select(v => v.Id));
        Assert.Equal([4, 5, 6], Voices.FindByCharacterIdAndCategoryId((15, 4)).Select(v => v.Id));
        Assert.Equal([4, 5], Voices.FindByCharacterIdAndCategoryIdAndCategoryValue1((15, 4, 5)).Select(v => v.Id));
        // There is no category 8. The next lower one is 4, and all its rows are returned, not just
        // one.
        Assert.Equal([4, 5, 6], Voices.ByCharacterIdAndCategoryId.FindAllClosest((15, 8), selectLower: true).Select(v => v.Id));
        Assert.Equal(4, Voices.FindByCharacterIdAndCategoryIdAndCategoryValue1AndCategoryValue2((15, 4, 5, 2)).Id);
        Assert.False(Voices.FindByCharacterIdAndCategoryId((15, 5)).Any());
    }

    [Fact]
    public void Motions_are_told_apart_by_case()
    {
        var table = new TalkAnimationTable([new(1, Motion: "wave"), new(2, Motion: "Wave"), new(3)]);
        Assert.Equal(2, table.FindByMotion("Wave").Id);
        // No motion comes first, then the capital W before the small one, as ordinal comparison
        // has it.
        Assert.Equal([3, 2, 1], table.ByMotion.All.Select(a => a.Id));
        Assert.False(table.TryFindByMotion("WAVE", out _));
    }

    [Fact]
    public void Missing_rows_are_named()
    {
        Assert.Equal("DataType: Vemlo.Voice, Key: 7", Assert.Throws<KeyNotFoundException>(() => Voices.FindById(7)).Message);
        var unknown = Record.Exception(() => Voices.FindByCharacterIdAndCategoryIdAndCategoryValue1AndCategoryValue2((15, 4, 5, 3)));
        // A key of several parts is named whole, so the message shows which combination is
        // missing.
        Assert.Equal("DataType: Vemlo.Voice, Key: (15, 4, 5, 3)", unknown!.Message);
    }

    [Fact]
    public void Repeated_keys_are_reported()
    {
        var database = new MemoryDatabase(
            new AwardTable([new(4), new(4), new(4)]),
            new VoiceTable([new(1, 15, 4, 5, 1), new(2, 15, 4, 5, 1)]),
            new TalkAnimationTable([new(1, Motion: "wave"), new(2, Motion: "wave")]));
        // Three equal ids give two failures, one for each row after the first. Voices complain
        // only about the whole key, since its shorter parts may repeat. The failures don't follow
        // the order in which the tables were handed over: motions come before voices.
        Assert.Equal(
            [
                "Unique failed: Id, value = 4", "Unique failed: Id, value = 4", "Unique failed: Motion, value = wave",
                "Unique failed: (CharacterId, CategoryId, CategoryValue1, CategoryValue2), value = (15, 4, 5, 1)",
            ],
            database.Validate().Failures.Select(f => f.Message));
    }
}
