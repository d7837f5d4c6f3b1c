/*
 * Plays seven pairs of clips in a loop, each pair on a track of its own. Clips holds them in a
 * short form without times; Write adds the times and the wrapping that a TimelineAsset has, and
 * Build decodes that text and binds each track to the object it changes. A new effect needs a
 * track with two clips in Clips and, if it acts on neither the character's lighting nor the
 * LiveSpaceEffect, a further case in the binding.
 */
using System.Text;
using System.Xml.Linq;
using DALU2.Live.Character;

namespace Gallery;

/// <summary>
/// What clips can do to the light on an instructor and to the air around him, two seconds each: "--who 24". Haze and flares need a graphics card,
/// or the preference for full pictures.
/// </summary>
public sealed class Moods : StageExhibit
{
    public override string About => "Clips that change the light on an instructor and the air around him.";

    const float Length = 2;

    /// <summary>One after the other; the second of each pair takes it back.</summary>
    const string Clips = """
        <EyeColorTimelineTrack> <EyeColorTimelineClip EyeGlow='1' LeftEyeChangeColor='40E0FFFF' RightEyeChangeColor='FF60C0FF' /> <EyeColorTimelineClip /> </EyeColorTimelineTrack>
        <KeyLightTimelineTrack> <KeyLightTimelineClip KeyLightBodySaturationFactor='0' ShadowColor='6070FF' AdditiveColor='402000' AdditiveColorRangeFrom='1.6' AdditiveColorRangeTo='0' /> <KeyLightTimelineClip HeightGradationFactor='0.5' /> </KeyLightTimelineTrack>
        <RimLightTimelineTrack> <RimLightTimelineClip RimLightOverflow='0.8' BackRimLight='1' /> <RimLightTimelineClip /> </RimLightTimelineTrack>
        <LiveSpaceEffectFogTimelineTrack> <LiveSpaceEffectFogTimelineClip IsFogEnabled='true'> <FogSetting Depth='5' Range='12' Scale='2' Color1='80A0FF' /> </LiveSpaceEffectFogTimelineClip> <LiveSpaceEffectFogTimelineClip /> </LiveSpaceEffectFogTimelineTrack>
        <LiveSpaceEffectScreenEffectTimelineTrack> <LiveSpaceEffectScreenEffectTimelineClip IsScreenEffectEnabled='true'> <ScreenEffectFlareSetting Depth='5' Range='8' PositionX='0.2' PositionY='0.8' Color1='FF8040' /> </LiveSpaceEffectScreenEffectTimelineClip> <LiveSpaceEffectScreenEffectTimelineClip /> </LiveSpaceEffectScreenEffectTimelineTrack>
        <LiveSpaceEffectOverlayTimelineTrack> <LiveSpaceEffectOverlayTimelineClip IsOverlayEnabled='true'> <OverlaySetting Depth='5' Range='8' UseSecondColor='true' Color1='FF4080' Color2='40C0FF' BlendRate='0.7' /> </LiveSpaceEffectOverlayTimelineClip> <LiveSpaceEffectOverlayTimelineClip /> </LiveSpaceEffectOverlayTimelineTrack>
        <LiveSpaceEffectHeightFogTimelineTrack> <LiveSpaceEffectHeightFogTimelineClip IsHeightFogEnabled='true'> <HeightFogSetting Spread='0.6' Intensity='0.2' Color='A0E0C0' /> </LiveSpaceEffectHeightFogTimelineClip> <LiveSpaceEffectHeightFogTimelineClip /> </LiveSpaceEffectHeightFogTimelineTrack>
        """;

    public override async Task Build()
    {
        int who = Number("--who", 24);
        await OpenStage(who, $"motions/wave_{who}_1", LiveSceneType.Training);
        var director = new SceneObject("Moods").Add<Director>();
        // The text takes the same way as a timeline from a file: it is decoded from UTF-8 bytes,
        // so mistakes in Clips show up only here, at run time.
        var timeline = (TimelineAsset)Resources.Decode(typeof(TimelineAsset), Encoding.UTF8.GetBytes(Write()), "moods", Resources.Source)!;
        (director.Wrap, director.Asset) = (DirectorWrap.Loop, timeline);
        // The type of the track decides its target. Both targets are looked up in the running
        // scene, so the stage has to be open before, and the tracks are bound before the director
        // plays.
        foreach (var track in timeline.OutputTracks)
            director.Bind(track, track is Track<CharacterLightingView> ? CharacterLightingView.Instance : Scene.FindAnywhere<LiveSpaceEffect>());
        director.Play();
    }

    static string Write()
    {
        var tracks = XElement.Parse($"<tracks> {Clips} </tracks>");
        // Start of the present pair, in seconds; it runs on from track to track so that no two
        // effects overlap.
        float start = 0;
        foreach (var track in tracks.Elements())
        {
            // Elements() is read lazily. Without the array, RemoveNodes would empty the track
            // before its clips were taken.
            var clips = track.Elements().ToArray();
            track.RemoveNodes();
            // The first clip lasts 2 seconds, the second half a second: the first track fills 0 to
            // 2 and 2 to 2.5, the next begins at 2.5, and all seven end at 17.5. A third clip in a
            // track would start at 4 and run into the next pair.
            track.Add(new XElement("clips", clips.Select((clip, i) => new XElement("TimelineClip",
                new XAttribute("start", start + i * Length), new XAttribute("duration", i == 0 ? Length : .5f), new XElement("asset", clip)))));
            start += Length + .5f;
        }
        return $"<TimelineAsset> {tracks} </TimelineAsset>";
    }
}
