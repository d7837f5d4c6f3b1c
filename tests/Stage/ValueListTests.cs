/*
 * Checks which entry of a list of values is current at a given time, and how far the blend has
 * got. The first test feeds settings and times straight into the calculation. The second goes the
 * whole way, from clips on a timeline through a group of colour objects to the colour and
 * brightness of its lamps.
 */
using DALU2.Live.ColorV2;

namespace Tests.Stage;

/// <summary>Lists of values that run in time with a song.</summary>
public sealed class ValueListTests : WorldTest
{
    static LightObjectAnimation Animation(string settings) =>
        new Template($"<Object> <Holder> <Animation {settings} /> </Holder> </Object>", "animation").Instantiate().Get<Holder>()!.Animation;

    /// <summary>
    /// Lets the settings be written as markup: the template fills the authored field of this
    /// component, and Animation reads it back.
    /// </summary>
    sealed class Holder : Component
    {
        [Authored] public LightObjectAnimation Animation = new();
    }

    /// <summary>
    /// The data give the settings, the number of entries, the time, the expected entry and blend,
    /// then the lamp's number and the number of lamps. With QuartOut half a second gives 1 - .5^4 =
    /// .9375. Scrolling puts lamp 2 two entries behind lamp 0, at 1 instead of 3. With speed -1, a
    /// time of .25 counts as -.25, which is .75 of the way through the second before 0.
    /// </summary>
    [Theory]
    // A value is reached with the next whole second; after the last comes the first.
    [InlineData("AdjustType='None'", 4, 2.5f, 0, 0)]
    [InlineData("AdjustType='Seconds'", 4, .25f, 1, .25f)]
    [InlineData("AdjustType='Seconds'", 4, 3.5f, 0, .5f)]
    [InlineData("AdjustType='Seconds' Speed='-1'", 4, .25f, 0, .75f)]
    [InlineData("AdjustType='Seconds' ResetLoopEnd='true'", 4, 2.5f, 0, .5f)]
    [InlineData("AdjustType='Seconds' BlendType='QuartOut'", 4, .5f, 1, .9375f)]
    [InlineData("AdjustType='Seconds' BlendType='None'", 4, 1.9f, 2, 0)]
    [InlineData("AdjustType='Seconds'", 1, 3.5f, 0, 0)]
    // Flashes fade while time repeats, and rise over a clip.
    [InlineData("AdjustType='Seconds' BlendType='Emission'", 4, 0, 0, 1)]
    [InlineData("AdjustType='Seconds' BlendType='Emission'", 4, 1, 0, .5f)]
    [InlineData("AdjustType='Seconds' BlendType='Emission'", 4, 2, 2, 1)]
    [InlineData("AdjustType='Seconds' BlendType='Emission3'", 4, 1.5f, 0, 0)]
    [InlineData("AdjustType='Manual' BlendType='Emission'", 4, .5f, 0, .25f)]
    [InlineData("AdjustType='Seconds' BlendType='Custom'", 4, 1.5f, 0, 0)]
    // Over a clip the list is run through once.
    [InlineData("AdjustType='Clip'", 3, 0, 0, 0)]
    [InlineData("AdjustType='Clip'", 3, 1, 1, .998f)]
    [InlineData("AdjustType='Clip' Speed='-1'", 3, 0, 1, .998f)]
    [InlineData("AdjustType='Manual'", 5, 7, 4, 0)]
    // The second and third lamp are later, or wait their turn on the way there and back.
    [InlineData("AdjustType='Seconds' IsScroll='true'", 4, 2.25f, 3, .25f, 0)]
    [InlineData("AdjustType='Seconds' IsScroll='true'", 4, 2.25f, 1, .25f, 2)]
    [InlineData("AdjustType='Seconds' IsPingPong='true'", 3, .25f, 1, .001f)]
    [InlineData("AdjustType='Seconds' IsPingPong='true'", 3, .6f, 1, .601f)]
    [InlineData("AdjustType='Seconds' IsPingPong='true'", 3, 1.25f, 1, .001f)]
    // A view by itself counts as the second of one.
    [InlineData("AdjustType='Seconds' IsPingPong='true'", 2, .25f, 0, .5f, 1, 1)]
    [InlineData("AdjustType='Seconds' BlendType='None' IsPingPong='true'", 2, .25f, 1, 0, 1, 1)]
    public void A_list_stands_where_the_time_says(string settings, int count, float time, int entry, float rate, int member = 0, int? members = null)
    {
        // The same number serves as the clip's rate and as the time, and AdjustType decides which
        // one counts. If no number of lamps is given, the lamp is the last of its group.
        var input = new LightObjectAnimationInput(count, member, members ?? member + 1, ClipRate: time, time, null);
        var place = LiveLightObjectAnimationUtil.ComputeAnimationTime(Animation(settings), in input);
        Assert.Equal(entry, place.DataIndex);
        // The tolerance must stay below the .002 by which a finished clip falls short of its last
        // value: three entries make two steps, and the end is at 1.998 of them.
        Assert.Equal(rate, place.DataRate, .0015f);
    }

    [Fact]
    public void A_row_of_colours_is_chased_through_by_a_clip()
    {
        var stage = new Template("""
            <Object>
              <ColorObjectGroup _colorObjects="#a #b" />
              <Object id="a"> <ColorObject /> </Object> <Object id="b"> <ColorObject /> </Object>
              <Object id="show"> <Director playsOnLoad="false"> <asset> <tracks>
                <ColorTimelineTrack> <clips> <TimelineClip duration="2"> <asset>
                  <ColorTimelineClip Colors="FF0000 0000FF FFFFFF"> <Animation AdjustType="Clip" BlendType="None" IsScroll="true" /> </ColorTimelineClip>
                </asset> </TimelineClip> </clips> </ColorTimelineTrack>
                <LightnessTimelineTrack _colorSpaceType="Linear"> <clips> <TimelineClip duration="2"> <asset>
                  <LightnessTimelineClip Lightnesses="0.5" />
                </asset> </TimelineClip> </clips> </LightnessTimelineTrack>
              </tracks> </asset> </Director> </Object>
            </Object>
            """, "show").Instantiate();
        var director = stage.Find<Director>()!;
        // Both tracks work on the group in the root object, and must be bound to it before the
        // director is evaluated.
        foreach (var track in director.Asset!.OutputTracks) director.Bind(track, stage);
        var lamps = stage.FindAll<ColorObject>();
        director.Time = 1.9;
        director.Evaluate();
        // At 1.9 of 2 seconds the rate is .95, and .95 * 2 steps = 1.9 stands at entry 1, blue, as
        // nothing is blended. Scrolling keeps the second lamp one entry behind, at red.
        Assert.Equal([new Color(0, 0, 1), new Color(1, 0, 0)], lamps.Select(l => l.GetGammaColorWithoutMultiplier()));
        // The lightness of .5 is given as linear, and the multiplier is its gamma value, about
        // .735.
        Assert.Equal(.735f, lamps[0].GetGammaColorMultiplier(), .001f);
    }
}
