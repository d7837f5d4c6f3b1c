/*
 * Lists all entries of the actor's voice column, each with its gesture as the label and its words
 * below. Playing, stopping and marking come from PlaybackPage, and the Talker button gets its
 * sound from the actor.
 */
using static Gallery.ViewerDesk;

namespace Gallery;

/// <summary>What he says at home, with the gesture that goes with it.</summary>
sealed class VoicePage(SceneObject page) : PlaybackPage(page)
{
    public static readonly string Markup = $"""
        {StopButton("voice", 86)}
        {List("voiceList", 140, 482, Row("voice", Width, 84, $"""
            {Label("voice", "at='16,6 260x24'", 16)}
            <Text id="said" at="16,30 262x48" fontSize="15" weight="700" lineHeight="1.4" fit="Lines" paint="ink2" align="0,0" />
            """, "_tooltip='#said' _isMarked='false'"))}
        <Button id="talk" at="12,634 {Width}x62" kind="ice" type="19"> <Talker _label="#talk/Label" /> </Button>
        """;

    public override bool IsAboutFace => true;

    public override void Show(ViewerPerson person, ViewerActor actor)
    {
        Object.Find<Talker>(inactive: true)!.soundSource = actor.Voice;
        // The index of a voice in the column also picks the line, so person.Lines must keep the
        // column's order.
        Show(actor.Player.Columns.Voice, static _ => true, actor.PrepareLine, i => (person.Lines[i].Motion!, person.Lines[i].Message!));
    }
}
