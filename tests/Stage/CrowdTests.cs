namespace Tests.Stage;

/// <summary>People and small lights that move by formulas.</summary>
public sealed class CrowdTests : WorldTest
{
    /// <summary>A measure lasts two seconds here.</summary>
    [Theory]
    [InlineData(4.5f, 0, 1, 165)]
    [InlineData(0, 30, 1, 75)]
    [InlineData(4.5f, 0, 2, 300)]
    public void Glow_sticks_swing_with_the_measures(float time, float offset, float speed, int index)
    {
        new Template($"""
            <Object id="stage"> <LiveApplication _rhythmManager="#stage" /> <LiveTimelineManager /> <RhythmManager _initialBpm="120" _chartOffset="{offset}" /> </Object>
            """, "rhythm").Instantiate();
        Assert.Equal(index, new GlowStickAnimation { Speed = speed, RhythmOffset = 0 }.GetAnimationIndex(time));
    }

    [Theory]
    [InlineData(true, 5, 2.997f)]
    [InlineData(true, 2, .0f)]
    [InlineData(false, 5, 3.746f)]
    public void Dots_travel_along_their_ways(bool jumpsBack, double time, float place)
    {
        string ways = string.Concat(Enumerable.Range(0, 5).Select(i => $"<V value='{i}, 0, 0' />"));
        var net = new Template($"""
            <Object> <LiveParticleSystemBehaviourParticleNetwork _cycleDuration="4"> <_particles>
              <Particle TimeOffset="0.5" ResetLoopEnd="{(jumpsBack ? "true" : "false")}"> <Positions> {ways} </Positions> </Particle>
            </_particles> </LiveParticleSystemBehaviourParticleNetwork> </Object>
            """, "net").Instantiate().Get<LiveParticleSystemBehaviourParticleNetwork>()!;
        net.SetTime(time);
        Assert.Equal(place, net.Particles[0].CurrentPosition.X, .001f);
    }
}
