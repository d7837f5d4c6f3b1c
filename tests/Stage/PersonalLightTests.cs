using DALU2.Live.Character;
using Tavit;
using Tests.Engine;
using Xunit;

namespace Tests.Stage;

public sealed class PersonalLightTests : WorldTest
{
    [Fact]
    public void A_performer_leaves_the_stages_light_as_far_as_his_own_weighs()
    {
        var red = new Color(1, 0, 0);
        var light = new SceneObject("Performer").Add<CharaLighting>();
        var own = new SceneObject("Own light").Add<PersonalLightingView>();
        (own.KeyLightColor, own.KeyLightWeight, own.KeyLightBodySaturationFactor) = (red, .5f, 0);
        (own.RimLightOverflow, own.RimLightWeight, own.EyeGlow, own.EyeColorWeight) = (1, .25f, 1, 7);

        own.ApplyCharacterLighting(light, 1, 1);
        Assert.Equal((Color.White, 0f, 0f), (light.keyLightSkinColor, light.rimLightOverflow, light.eyeGlow));

        own.KeyLightColorEnabled = own.KeyLightSaturationEnabled = own.RimLightOtherPropertiesEnabled = own.EyeGlowEnabled = true;
        own.ApplyCharacterLighting(light, 1, 1);
        Assert.Equal(new Color(1, .5f, .5f), light.keyLightSkinColor);
        Assert.Equal(new Color(1, .75f, .75f), light.keyLightCostumeColor);
        Assert.Equal((.25f, 1f), (light.rimLightOverflow, light.eyeGlow));
        Assert.Equal(new(.5f, .5f, .5f, .5f), PersonalLightingView.BlendColor(Color.Clear, new(1, 1, 1, .5f), 1));
    }

    [Fact]
    public void The_colours_of_a_show_count_together_with_the_mood_of_the_scene()
    {
        var stage = new Template("""
            <Object>
              <CharacterLightingView _keyLight="#key" _rimLight="#key" _keyLightColor="#key" _additiveColor="#key" _eyeGlow="#key"
                KeyLightBodySaturationFactor="0" AdditiveColor="0000FF" EyeGlow="2" HighlightVisibility="0.25" />
              <Object id="key" LocalRotation="90,0,0"> <ColorObject _gammaColor="FF0000" _alpha="0.5" _lightness="0.5" /> </Object>
            </Object>
            """, "stage").Instantiate();
        var light = stage.Add<CharaLighting>();
        stage.Get<CharacterLightingView>()!.ApplyCharacterLighting(light, .1f);
        Assert.Equal((new(.5f, 0, 0, .5f), new(.5f, .5f, .5f), new(.5f, 0, 0)), (light.keyLightSkinColor, light.keyLightCostumeColor, light.keyLightHairColor));
        Assert.Equal((new(.5f, 0, 1, .5f), Color.White, Color.White with { A = .25f }), (light.additiveColor, light.shadowColor, light.highlightColor));
        Assert.Equal(.428f, light.eyeGlow, .001f);
        Assert.Equal(-1, light.keyLightForward.Y, 1e-5f);
        stage.DestroyNow();
    }
}
