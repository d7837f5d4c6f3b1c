using Content.Views;

namespace Tests.Views;

public sealed class ViewTests : WorldTest
{
    [Fact]
    public void Every_view_finds_all_that_it_names() => Assert.Empty(ViewCheck.FindFaults());

    /// <summary>Tools have components of their own, which the game doesn't know.</summary>
    sealed class Easel : Component;

    [Theory]
    [InlineData("""<Box fill="0"><Image at="0,0 9x9" sprite="bibb" /></Box>""", "sprite=\"bibb\"")]
    [InlineData("""<Box fill="0"><TalkSelectionDialogItemView _text="#words" /></Box>""", "\"words\"")]
    [InlineData("""<Template src="UI/Nothing" />""", "UI/Nothing")]
    [InlineData("""<Box fill="0"><Image at="0,0 9x9" paint="blueish" /></Box>""", "blueish")]
    [InlineData("""<Box fill="0"><Animator><states><AnimatorState name="go"><movements><Movement target="it" property="active" /></movements></AnimatorState></states></Animator></Box>""", "go: it active")]
    [InlineData("""<Box fill="0"><TalkSelectionDialogItemView /></Box>""", "needs a")]
    [InlineData("""<Object> <Easel /> </Object>""", "Easel")]
    [InlineData("""<SongShow Tempo="90"> <Timeline> <tracks> <RimLightTimelineTrack> <clips> <TimelineClip duraton="4" /> </clips> </RimLightTimelineTrack> </tracks> </Timeline> </SongShow>""", "duraton")]
    [InlineData("""<Object> <ParticleSystem _spriteName="AirAtlas/Laef" /> </Object>""", "AirAtlas/Laef")]
    [InlineData("""<Object id="it"> <TextureMovieLayer> <_setting LoopShift="2" /> </TextureMovieLayer> <MeshRenderer /> <StandardScreenView _shader="Stage/Wall" _textureMovieLayer2="#it" /> </Object>""", "layer 2: IntegralLoop")]
    public void A_view_that_names_something_else_is_found(string markup, string fault)
    {
        global::Tests.Content.ShipViews();
        Assert.Contains(ViewCheck.FindFaults("Try.xml", markup), found => found.StartsWith("Try.xml", StringComparison.Ordinal) && found.Contains(fault));
    }
}
