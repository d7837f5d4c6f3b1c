namespace Tests.Stage;

/// <summary>
/// A song that begins 1 s after the scene at 60 beats a minute, takes twice that from its third beat on and has three quarters from its third
/// measure on.
/// </summary>
public sealed class RhythmTests : WorldTest
{
    readonly RhythmManager rhythm;

    public RhythmTests() => rhythm = new Template("""
        <Object name="Song">
          <RhythmManager _liveSceneOffset="40" _chartOffset="20">
            <_bpmChanges> <BpmChange Time="480" Value="120" /> </_bpmChanges>
            <_metreChanges> <MetreChange MeasureNumber="2" MeasureLength="720" /> </_metreChanges>
          </RhythmManager>
        </Object>
        """, "song").Instantiate().Get<RhythmManager>()!;

    [Theory]
    [InlineData(.875, -30, -.03125)]
    [InlineData(1, 0, 0)]
    [InlineData(2, 240, .25)]
    [InlineData(3, 480, .5)]
    [InlineData(3.5, 720, .75)]
    [InlineData(6, 1920, 2)]
    [InlineData(7.5, 2640, 3)]
    public void Seconds_ticks_and_measures_lead_back_to_each_other(float scene, int tick, float measure)
    {
        Assert.Equal(tick, rhythm.RealTimeToRhythmTime(scene - 1));
        Assert.Equal(scene - 1, rhythm.RhythmTimeToRealTime(tick), 1e-5f);
        Assert.Equal(tick, rhythm.MeasureToRhythmTime(measure));
        Assert.Equal(measure * 4, rhythm.SceneTimeToBeat(scene), 1e-5f);
        Assert.Equal(scene, rhythm.BeatToSceneTime(measure * 4), 1e-5f);
    }
}
