using DALU2;
using DALU2.Live.Drone;

namespace Tests.Stage;

public sealed class AirTests : WorldTest
{
    /// <summary>Where a swarm of 42 is halfway from a ball into a cube of 8.</summary>
    [Fact]
    public void Drones_fly_from_one_shape_to_the_next()
    {
        var ball = new DroneFormation { Type = DroneFormationType.IcoSphereFrame, Count = new(1), Interval = new(2) };
        var cube = new DroneFormation { Type = DroneFormationType.Grid };
        var swarm = new List<DroneFormationMember>();
        ball.Evaluate(swarm, 1);
        Assert.Equal(42, swarm.Count);
        Assert.All(swarm, drone => Assert.Equal(2, drone.Position.Length(), 1e-4f));
        Assert.Equal(42, swarm.Select(drone => Vector3.Round(drone.Position * 100)).Distinct().Count());
        var (corner, last) = (swarm[0].Position, swarm[41].Position);

        swarm.Clear();
        ball.Evaluate(swarm, .5f);
        cube.Evaluate(swarm, .5f);
        Assert.Equal((corner + new Vector3(-.5f)) / 2, swarm[0].Position);
        Assert.Equal((1, last, .5f), (swarm[7].Data.W, swarm[41].Position, swarm[41].Data.W));
    }

    [Theory]
    [InlineData(DroneFormationType.IcoSphereFrame, 3, 282)]
    [InlineData(DroneFormationType.Disk, 3, 27)]
    [InlineData(DroneFormationType.Random, 3, 27)]
    [InlineData(DroneFormationType.Grid, 1, 1)]
    public void Each_shape_has_its_number_of_drones(DroneFormationType type, int count, int expected)
    {
        var swarm = new List<DroneFormationMember>();
        new DroneFormation { Type = type, Count = new(count) }.Evaluate(swarm, 1);
        Assert.Equal(expected, swarm.Count);
        Assert.DoesNotContain(swarm, drone => float.IsNaN(drone.Position.X + drone.Data.X));
    }

    [Fact]
    public void Clips_blend_how_many_particles_are_born_and_their_colours()
    {
        var system = new SceneObject("Air").Add<ParticleSystem>();
        var timeline = new TimelineAsset();
        var track = timeline.Add<ParticleSystemControlTrack>("");
        track.AddClip(new ParticleSystemControlClip { RateOverTime = 10 }, 0, 4);
        track.AddClip(
            new ParticleSystemControlClip
            {
                RateOverTime = 30, ColorOverLifetime = new() { Colors = [new(1, 0, 0), new(0, 0, 1)], ColorTimes = [0, 1] },
            }, 2, 4);
        var director = new SceneObject("Show").Add<Director>();
        director.Asset = timeline;
        director.Bind(track, system);
        (director.Time, director.PlaysOnLoad) = (3, false);
        director.Evaluate();
        Assert.Equal(20, system.RateOverTime, 1e-3f);
        director.Time = 5;
        director.Evaluate();
        Assert.Equal(new(.5f, 0, .5f, 1), system.ColorOverLifetime!.Evaluate(.5f).Vector);
    }

    [Theory]
    [InlineData(2)]
    [InlineData(4)]
    public void Particles_in_the_air_keep_their_colours(float startOfNext)
    {
        var system = new SceneObject("Air").Add<ParticleSystem>();
        var timeline = new TimelineAsset();
        var track = timeline.Add<ParticleSystemControlTrack>("");
        track.AddClip(new ParticleSystemControlClip { RateOverTime = 30, ColorOverLifetime = new() { Colors = [new(1, 0, 0)] } }, 0, 2);
        track.AddClip(new ParticleSystemControlClip { RateOverTime = 10 }, startOfNext, 4);
        var director = new SceneObject("Show").Add<Director>();
        director.Asset = timeline;
        director.Bind(track, system);
        (director.Time, director.PlaysOnLoad) = (1, false);
        director.Evaluate();
        director.Time = 3;
        director.Evaluate();
        Assert.Equal(new(1, 0, 0, 1), system.ColorOverLifetime!.Evaluate(.5f).Vector);
    }

    /// <summary>Twice three; another clip begins between them.</summary>
    [Fact]
    public void What_a_burst_has_brought_into_the_air_flies_on()
    {
        var stage = new Template("""
            <Object>
              <LiveApplication /> <LiveSpriteAtlasManager /> <Camera />
              <Object> <ParticleSystem RateOverTime="0" /> </Object> <Object> <Director playsOnLoad="false" /> </Object>
            </Object>
            """, "air").Instantiate();
        LiveApplication.Instance.Initialize(new(), stage.Get<Camera>()!);
        var (system, director) = (stage.Find<ParticleSystem>()!, stage.Find<Director>()!);
        director.Asset = new();
        var track = director.Asset.Add<ParticleSystemControlTrack>("");
        track.AddClip(new ParticleSystemControlClip { RateOverTime = 0, Bursts = [new() { Time = 1, Count = 3, Cycles = 2, Interval = 2 }] }, 0, 2);
        track.AddClip(new ParticleSystemControlClip { RateOverTime = 0 }, 2, 6);
        director.Bind(track, system);
        system.Clock = director;
        Assert.Equal([0, 3, 3, 3, 0], new[] { .5, 1.5, 2.5, 4, 7 }.Select(Seen));
        // Nor does it come again with another beginning.
        system.Restart(randomSeed: 1, beganAt: 6);
        Assert.Equal(0, Seen(7.5));

        int Seen(double time)
        {
            director.Time = time;
            director.Evaluate();
            Loop.Step(0);
            return system.Object.Find<MeshRenderer>()!.Mesh!.Uv1.Count(light => light != default) / 4;
        }
    }

    /// <summary>Where no air slows them down; the slowest have three fifths of it.</summary>
    [Fact]
    public void Particles_fly_with_the_speed_that_they_start_with()
    {
        var stage = new Template("""
            <Object>
              <LiveApplication /> <LiveSpriteAtlasManager /> <Camera />
              <Object> <ParticleSystem RateOverTime="0" StartSpeed="3" _drag="0" StartSize="0.01" /> </Object>
            </Object>
            """, "air").Instantiate();
        LiveApplication.Instance.Initialize(new(), stage.Get<Camera>()!);
        var system = stage.Find<ParticleSystem>()!;
        system.Burst(new(system.Time - 2, Count: 20, Place: default(Vector3)));
        Loop.Step(0);
        var seen = system.Object.Find<MeshRenderer>()!.Mesh!;
        float[] ways = [.. seen.Positions.Where((_, i) => seen.Uv1[i] != default).Select(corner => corner.Length())];
        Assert.Equal(80, ways.Length);
        Assert.All(ways, way => Assert.InRange(way, 3.5f, 6.1f));
    }

    /// <summary>No scene's time is needed: sections have timelines of their own.</summary>
    [Fact]
    public void Particles_are_as_old_as_the_clip_that_lets_them_fly()
    {
        var system = new SceneObject("Air").Add<ParticleSystem>();
        var director = new SceneObject("Section").Add<Director>();
        director.Asset = new();
        var track = director.Asset.Add<ParticleSystemActivationTrack>("");
        track.AddClip(new ParticleSystemActivationClip { SimulationTimeOffset = 3 }, 40, 10);
        director.Bind(track, system);
        director.Time = 42;
        director.Evaluate();
        Assert.Equal(5, system.Time);
    }

    /// <summary>Also by a camera that stands exactly in its middle.</summary>
    [Theory]
    [InlineData(9, 0, true, false)]
    [InlineData(0, 9, false, true)]
    [InlineData(5, 5, true, true)]
    [InlineData(0, 0, false, true)]
    public void Fog_is_a_disc_from_above_and_a_ball_from_aside(float height, float distance, bool isDisc, bool isBall)
    {
        Content.ShipViews();
        var stage = new Template("""
            <Object id="stage">
              <LiveApplication /> <LiveStageObjectManager /> <LiveCharacterManager /> <Camera /> <Director playsOnLoad="false"> <asset length="60" /> </Director>
              <LiveTimelineManager> <_directorSet _masterDirector="#stage" /> </LiveTimelineManager>
              <Object id="fog">
                <LiveColorView />
                <LiveAreaFogMeshView _topViewRenderer="#disc" _topViewShader="Stage/FogTop" _isTopViewEnabled="true"
                  _sideViewRenderer="#ball" _sideViewShader="Stage/FogSide" _colorView="#fog" />
              </Object>
              <Object id="disc"> <MeshRenderer /> </Object> <Object id="ball"> <MeshRenderer /> </Object>
            </Object>
            """, "fog").Instantiate();
        LiveTimelineManager.Instance.Initialize([], null, new(), autoUpdateTimelineBranch: false, DirectorWrap.Loop);
        LiveApplication.Instance.Initialize(new(), stage.Get<Camera>()!);
        LiveApplication.Initialized = true;
        stage.Find<LiveAreaFogMeshView>()!.Transform.Position = new(0, -height, -distance);
        Loop.Step();
        Assert.Equal([isDisc, isBall], stage.FindAll<MeshRenderer>().Select(renderer => renderer.Enabled));
    }

    [Theory]
    [InlineData(0, 12, 30, 20)]
    [InlineData(2, 162, 480, 320)]
    public void A_ball_of_triangles_is_closed(int level, int points, int edges, int faces)
    {
        var (vertices, lines, triangles) = (new List<Vector3>(), new List<(int, int)>(), new List<(int, int, int)>());
        LiveMathUtil.CreateIcoSphere(vertices, lines, triangles, level);
        Assert.Equal((points, edges, faces), (vertices.Count, lines.Count, triangles.Count));
        Assert.All(lines, line => Assert.Equal(2, triangles.Count(face => Has(face, line.Item1) && Has(face, line.Item2))));

        static bool Has((int A, int B, int C) face, int point) => point == face.A || point == face.B || point == face.C;
    }
}
