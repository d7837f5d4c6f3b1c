namespace Tests.Rig.Light;

/// <summary>What components tell all shaders in each frame.</summary>
public sealed class ColorParameterTests : WorldTest
{
    [Theory]
    [InlineData(1, 2, 2)]
    // Brightness counts in light: twice as bright is not twice the number on screen.
    [InlineData(.5f, 2, .42808f)]
    public void A_colour_reaches_the_shaders_as_light_and_others_pass_it_on_as_seen(float value, float intensity, float light)
    {
        var lamp = new Template("<Object> <ColorMultiplyParameter /> <ColorSourceParameter shaderParameter='_SameColor' /> </Object>", "lamp").Instantiate();
        new ColorSource(lamp).SetColor(new(value, value, value));
        new ColorSource(lamp).SetIntensity(intensity);
        Loop.Step();
        Assert.Equal(light, Shader.Globals.GetVector("_LightColor").X, 1e-4f);
        Assert.Equal(value * intensity, Shader.Globals.GetColor("_SameColor").R);
    }

    [Theory]
    [InlineData(.25f, .5f, -1, .1875f)]
    [InlineData(.75f, 1.5f, 0, .5625f)]
    [InlineData(0, 0, -1274, 0)]
    [InlineData(1, 1275, 0, .75f)]
    public void Vivid_colours_burn_the_dark_and_dodge_the_bright(float value, float scale, float offset, float afterClamp)
    {
        var vivid = new SceneObject("light").Add<VividColorMultiplyParameter>();
        vivid.SetColor(new(value, value, value));
        Assert.Equal(scale, Shader.Globals.GetVector("_LightColorScale").X, .2f);
        Assert.Equal(offset, Shader.Globals.GetVector("_LightColorOffset").X, .2f);
        Assert.Equal(new(afterClamp, afterClamp, afterClamp, .25f), Shader.Globals.GetVector("_LightColorPostClampScale"));
    }

    [Fact]
    public void The_characters_clock_stands_still_while_they_do()
    {
        var clock = new SceneObject("clock").Add<CharaShaderTimeUpdater>();
        clock.shaderTimeScale = 2;
        Loop.Step(.25f);
        clock.IsPaused = true;
        Loop.Step(.25f);
        Assert.Equal(.5f, Shader.Globals.GetFloat("_CharaShaderTime"));
    }
}
