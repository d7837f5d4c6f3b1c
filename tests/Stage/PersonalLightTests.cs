/*
 * Tests how the light on a performer is put together. ApplyLighting blends a personal light into
 * the one the performer has, value by value, as its switches and weights say. GetLight joins a
 * scene's own light with the colour objects it refers to into one result.
 */
using DALU2.Live.Character;

namespace Tests.Stage;

public sealed class PersonalLightTests : WorldTest
{
    [Fact]
    public void A_performer_leaves_the_stages_light_as_far_as_his_own_weighs()
    {
        var red = new Color(1, 0, 0);
        var performer = new SceneObject("Performer").Add<CharaLighting>();
        var own = new SceneObject("Own light").Add<PersonalLightingView>();
        own.Light = FigureLight.Usual with { KeyLightColor = red, KeyLightBodySaturationFactor = 0, RimLightOverflow = 1, EyeGlow = 1 };
        (own.KeyLightWeight, own.RimLightWeight, own.EyeColorWeight) = (.5f, .25f, 7);

        // The weights are set but no switch has been turned on, so nothing may change.
        own.ApplyLighting(performer);
        Assert.Equal(FigureLight.Usual, performer.Light);

        own.KeyLightColorEnabled = own.KeyLightSaturationEnabled = own.RimLightOtherPropertiesEnabled = own.EyeGlowEnabled = true;
        own.ApplyLighting(performer);
        Assert.Equal(new Color(1, .5f, .5f), performer.Light.KeyLightColor);
        // Full saturation blended halfway with 0 is .5, which halves the saturation of (1, .5, .5)
        // and gives (1, .75, .75). Below, the weight of 7 for the eyes acts like 1.
        Assert.Equal(new Color(1, .75f, .75f), performer.Light.KeyLightCostumeColor);
        Assert.Equal((.25f, 1f), (performer.Light.RimLightOverflow, performer.Light.EyeGlow));
        Assert.Equal(new(.5f, .5f, .5f, .5f), FigureLight.BlendColor(Color.Clear, new(1, 1, 1, .5f), 1));
    }

    [Fact]
    public void The_colours_of_a_show_count_together_with_the_mood_of_the_scene()
    {
        var stage = new Template("""
            <Object>
              <CharacterLightingView KeyLight="#key" RimLight="#key" KeyLightColorObject="#key" _additiveColor="#key" _eyeGlow="#key">
                <Light KeyLightBodySaturationFactor="0" AdditiveColor="0000FF" EyeGlow="2" HighlightVisibility="0.25" />
              </CharacterLightingView>
              <Object id="key" LocalRotation="90,0,0"> <ColorObject _gammaColor="FF0000" _alpha="0.5" _lightness="0.5" /> </Object>
            </Object>
            """, "stage").Instantiate();
        var light = stage.Get<CharacterLightingView>()!.GetLight();
        // A body factor of 0 turns the red into a grey as bright as its strongest channel, .5; the
        // hair isn't touched by it and stays red.
        Assert.Equal((new(.5f, 0, 0, .5f), new(.5f, .5f, .5f), new(.5f, 0, 0)), (light.KeyLightColor, light.KeyLightCostumeColor, light.KeyLightHairColor));
        Assert.Equal((new(.5f, 0, 1, .5f), Color.White, .25f), (light.AdditiveColor, light.ShadowColor, light.HighlightVisibility));
        // The object's .5 is .214 in linear light, and the light's EyeGlow of 2 doubles that to
        // .428.
        Assert.Equal(.428f, light.EyeGlow, .001f);
        Assert.Equal(-1, light.KeyLightForward.Y, 1e-5f);
        stage.DestroyNow();
    }
}
