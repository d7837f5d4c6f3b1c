using Content.Music;
using Content.Shows;
using DALU2.Live.Character;

namespace Tests.Shows;

public sealed class ShowTests
{
    static readonly Song Song = SongReader.Read(
        TextLine.Parse("song Test\nid 5\ntempo 120\nchords a C\nverse 4 a - 3\nchorus 4 a - 4\nbreak 2 a - 1\nchorus 4 a - 5", "test.txt"));

    static Show Read(string sheet) => ShowRoom.Read(TextLine.Parse(sheet, "sheets.txt"), [Song])[0];

    static string WordOf(ShowCue cue, string example) => cue.Words[ShowPart.Words[example]];

    [Fact]
    public void Sections_get_their_own_words_and_the_usual_ones_for_the_rest()
    {
        var show = Read("show 5 Test\ncolours FF0000 00FF00 0000FF\nall clap\nchorus burst waves\nlast chorus bubbles pump");
        Assert.Equal(["sway", "burst", "search", "burst"], show.Cues.Select(cue => WordOf(cue, "burst")));
        Assert.Equal(["clap", "clap", "clap", "pump"], show.Cues.Select(cue => WordOf(cue, "clap")));
        Assert.Equal(["clear", "clear", "clear", "bubbles"], show.Cues.Select(cue => WordOf(cue, "bubbles")));
        Assert.Equal([.1, 8.1, 16.1, 20.1], show.Cues.Select(cue => cue.Start), (a, b) => Math.Abs(a - b) < 1e-6);
    }

    [Fact]
    public void Every_four_bars_the_screens_cut_to_the_instructor_or_away_from_him()
    {
        var song = SongReader.Read(TextLine.Parse("song Test\nid 5\ntempo 120\nchords a C\nverse 8 a - 3\nchorus 16 a - 4\nverse 8 a - 3", "test.txt"));
        var show = ShowRoom.Read(TextLine.Parse("show 5 Test\ncolours FF0000 00FF00 0000FF", "sheets.txt"), [song])[0];
        var faces = ShowPart.Words["face"].Write(show).Single(track => track.Name == "ScreenFace");
        var cameras = faces.Clips.Select(clip => ((CameraScreenTimelineClip)clip.Asset).Setting.CameraIndex);
        Assert.Equal([-1, 1, -1, 2, -1, 3, -1, 1], cameras);
    }

    [Theory]
    [InlineData(.6f, .7f, 1.5f, 0, true)]
    [InlineData(.6f, .7f, 2.3f, 0, false)] // His raised hands are cut off,
    [InlineData(.9f, .9f, 1.5f, 0, false)] // his face is cut in half,
    [InlineData(1.6f, 1.5f, 1.5f, 0, true)]
    [InlineData(1.6f, .8f, 1.5f, 0, false)] // only his hand reaches in,
    [InlineData(.6f, 0, 1.5f, .5f, false)] // or it covers the other face.
    public void A_portrait_shows_a_neighbour_whole_or_not_at_all(float neighbour, float hand, float handHeight, float handBefore, bool isGood)
    {
        var framing = new Framing(2, [0], (who, part) => who == 0 ? new(0, 1.5f, 0)
            : part == CharacterBodyType.Head ? new(neighbour, 1.5f, 0) : new(hand, handHeight, handBefore));
        Assert.Equal(isGood, framing.FaultsOf(new(0, 1.6f, 2.4f), new(0, 1.6f, 0), 26) < .3f);
    }

    [Fact]
    public void A_dance_has_one_section_at_most_that_has_to_be_switched_on()
    {
        var lines = TextLine.Parse("dance 5 Test\ncast nilo luka dayo\nslowly chorus 1 luka circles\nfilm chorus 2 fireworks", "dances.txt");
        Assert.StartsWith("dances.txt(4): a dance has one section", Assert.Throws<FormatException>(() => Dance.Read(lines, [Song])).Message);
    }

    [Theory]
    [InlineData("show 5 Test\ncolours FF0000 00FF00 0000FF\nchorus burst wobble", "sheets.txt(3): no show knows \"wobble\"")]
    [InlineData("show 5 Test\ncolours FF0000 00FF00 0000FF\nlast bridge burst", "sheets.txt(3): \"Test\" has no \"bridge\"")]
    [InlineData("show 5 Test\ncolours FF0000 green 0000FF", "sheets.txt(2): \"green\" is no colour")]
    [InlineData("show 5 Test\nchorus burst", "sheets.txt(1): the show has no colours")]
    [InlineData("show 6 Other\ncolours FF0000 00FF00 0000FF", "sheets.txt(1): there is no song 6")]
    [InlineData("// nothing yet", "test.txt(1): content/shows/songs.txt has no show for this song")]
    public void Mistakes_are_told_with_their_line(string sheet, string message) =>
        Assert.StartsWith(message, Assert.Throws<FormatException>(() => Read(sheet)).Message);
}
