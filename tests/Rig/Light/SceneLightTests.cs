using Tavit.Physics2D;

namespace Tests.Rig.Light;

/// <summary>Lamps of the scene on figures, and the sequins that glint in them.</summary>
public sealed class SceneLightTests : WorldTest
{
    [Fact]
    public void The_first_lamps_of_the_scene_count()
    {
        var stage = new Template("""
            <Object>
              <SceneLightToShaderController />
              <Object active="false"> <SceneLight Type="Point" Color="0000FF" /> </Object>
              <Object LocalPosition="0, 0, 1"> <SceneLight Type="Point" Color="00FF00" Range="5" /> </Object>
              <Object> <SceneLight Type="Point" Color="FF0000" Intensity="9" /> </Object>
              <Object LocalPosition="0, 0, 2"> <SceneLight Type="Spot" SpotAngle="60" /> </Object>
            </Object>
            """, "lamps").Instantiate();
        Loop.Step();
        var values = Shader.Globals;
        Assert.Equal(new(0, 0, 1, .04f), values.GetVector("_PointLightPos1"));
        Assert.True(values.GetVector("_PointLightColor2") is { X: > 1, Y: 0 });
        Assert.Equal(Vector4.Zero, values.GetVector("_PointLightColor3"));
        Assert.Equal(.866f, values.GetVector("_SpotLightDir1").W, .001f);
        Assert.Equal(new(1, 0, 0, 1), values.GetVector("_SpotLightColor2"));
        stage.DestroyNow();
        // Nobody is brighter for it in the next scene, or black because no lamp shone from afar.
        Assert.False(values.Has("_CharaShaderMaxBrightness") || values.Has("_DirectionalLightColor1"));
    }

    [Theory]
    [InlineData(.8f, .8f, .5f, .5f, 0, -1)]
    [InlineData(-.8f, -.8f, -.5f, -.5f, 0, 1)]
    public void A_circle_that_sticks_out_of_its_box_comes_back(float x, float y, float toX, float toY, float normalX, float normalY)
    {
        Vector2 place = new(x, y), normal = default;
        Assert.True(new BoxBounds(default, new(2)).PerformEmbeddedCheck(place, .5f, ref place, ref normal));
        Assert.Equal((new Vector2(toX, toY), new Vector2(normalX, normalY)), (place, normal));
    }

    [Fact]
    public void A_circle_stops_at_the_wall_that_it_meets()
    {
        Vector2 to = new(0, .9f), normal = default;
        float left = 1;
        Assert.True(new BoxBounds(default, new(2)).PerformMovementCollisionCheck(default, .25f, ref to, ref left, ref normal));
        Assert.Equal((.75f, .1667f, -Vector2.UnitY), (to.Y, MathF.Round(left, 4), normal));
        var triangle = new TriangleBounds(default, new(4, 0), new(0, 3));
        // .2 from the long side, along its normal.
        var near = new Vector2(2, 1.5f) - new Vector2(.6f, .8f) * .2f;
        Assert.True(Vector2.Distance(new Vector2(2, 1.5f) - new Vector2(.6f, .8f) * .5f, triangle.ConstrainCircleToBounds(near, .5f)) < .001f);
        Assert.Equal(new Vector2(1, 1), triangle.ConstrainCircleToBounds(new(1, 1), .5f));
    }

    [Theory]
    [InlineData(PhysicsScene.BoundsType.Box)]
    [InlineData(PhysicsScene.BoundsType.Triangle)]
    public void Sequins_fall_and_lie_beside_each_other(PhysicsScene.BoundsType type)
    {
        var scene = new SceneObject("pocket").Add<PhysicsScene>();
        (scene.boundsType, scene.simulateAutomatically) = (type, false);
        scene.triangleBounds = new(new(-.5f, -.5f), new(.5f, -.5f), new(0, .6f));
        for (int i = 0; i < 4; i++) scene.Movers.Add(new(new(-.15f + i % 2 * .3f, .1f - i / 2 * .3f), .08f, .3f, .2f));
        for (int i = 0; i < 1200; i++)
        {
            // Who dances somewhere else from one picture to the next throws nothing.
            if (i % 300 == 299) scene.Transform.Position = new(i % 600 == 299 ? 2.5f : 0, -1, 2);
            scene.Simulate(1 / 60f);
        }
        var resting = scene.Movers.Select(mover => mover.position).ToArray();
        for (int i = 0; i < 60; i++) scene.Simulate(1 / 60f);
        foreach (var (i, mover) in scene.Movers.Index())
        {
            Assert.InRange(mover.position.Y, -.5f, -.1f);
            Assert.True(Vector2.Distance(resting[i], mover.position) < .02f, $"{i} still moves: {resting[i]} {mover.position}");
            foreach (var other in scene.Movers.Skip(i + 1)) Assert.True(Vector2.Distance(mover.position, other.position) > .12f, "They lie in each other.");
        }
    }
}
