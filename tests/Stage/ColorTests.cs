using DALU2;
using DALU2.Live.ColorV2;

namespace Tests.Stage;

/// <summary>Colours of the stage, and their way into materials.</summary>
public sealed class ColorTests : WorldTest
{
    static readonly Color Red = new(1, 0, 0), Blue = new(0, 0, 1);

    static SceneObject Make(string markup) => new Template($"<Object> {markup} </Object>", "colors").Instantiate();

    [Fact]
    public void Brightness_counts_before_a_colour_becomes_light_and_alpha_by_itself()
    {
        var stage = Make("""
            <ColorObject _gammaColor="FFFFFF" _alpha="0.5" _multiplyColor="#filter" _gammaColorArray="0000FF FF0000" />
            <Object id="filter"> <ColorObject _gammaColor="FF0000" /> </Object>
            """);
        var color = stage.Get<ColorObject>()!;
        color.SetLightness(2);
        color.SetLightnessMultiplier(.25f);
        Assert.Equal(new Color(.5f, 0, 0, .5f), color.GetGammaColor());
        Assert.Equal(.214f, color.GetLinearColor().R, .001f);
        Assert.Equal(.214f, color.GetLinearColorMultiplier(), .001f);
        Assert.Equal(new Color(1, 0, 0, .5f), color.GetGammaColorWithoutMultiplier());
        Assert.Equal([0, .5f, 0], new[] { 0, 1, 31 }.Select(i => color.GetGammaColorArrayElement(i).R));
    }

    [Theory]
    [InlineData("BlendRate", 5, .001f, .999f)]
    [InlineData("BlendRate", .25f, .75f, .25f)]
    [InlineData("BlendRate", -1, 1, 0)]
    [InlineData("Alpha", 0, .5f, .5f)]
    public void Colours_mix_by_a_place_in_their_row_or_lie_over_each_other(string type, float rate, float red, float blue)
    {
        var stage = Make($"""
            <BlendColorBehaviour _colors="#red #blue" _blendType="{type}" _blendRate="#rate" />
            <Object id="red"> <ColorObject _gammaColor="FF0000" /> </Object> <Object id="blue"> <ColorObject _gammaColor="0000FF" /> </Object>
            <Object id="rate"> <FloatState /> </Object>
            """);
        stage.Find<FloatState>()!.Set(rate);
        if (type == "Alpha") stage.FindAll<ColorObject>()[1].SetAlpha(.5f);
        var mixed = stage.Get<BlendColorBehaviour>()!.GetGammaColor();
        Assert.Equal((red, blue, 1), (MathF.Round(mixed.R, 4), MathF.Round(mixed.B, 4), mixed.A));
    }

    [Fact]
    public void After_a_show_a_group_and_its_members_have_their_own_colours_again()
    {
        var group = Make("""<LiveColorViewGroup Color="FF0000" _childColorViews="#member" /> <Object id="member"> <LiveColorView Color="0000FF" /> </Object>""")
            .Get<LiveColorViewGroup>()!;
        group.Color = Color.White;
        group.Rest();
        Assert.Equal((Red, Blue), (group.Color, group.ChildColorViews[0].Color));
    }

    [Fact]
    public void A_song_chooses_among_the_colours_of_an_effect()
    {
        var stage = Make("""
            <LiveApplication />
            <MultiEffectColorBehaviour> <_colorBehaviours>
              <ColorBehaviourWithId MultiEffectId="3" Color="#red" /> <ColorBehaviourWithId MultiEffectId="7" Color="#blue" /> <ColorBehaviourWithId MultiEffectId="3" Color="#blue" />
            </_colorBehaviours> </MultiEffectColorBehaviour>
            <Object id="red"> <ColorObject _gammaColor="FF0000" /> </Object> <Object id="blue"> <ColorObject _gammaColor="0000FF" /> </Object>
            """);
        var effect = stage.Get<MultiEffectColorBehaviour>()!;
        Assert.Equal(Color.White, effect.GetGammaColor());
        Assert.Equal([Red, Blue, Color.White], new[] { 3, 7, 5 }.Select(id =>
        {
            LiveApplication.Instance.CurrentPlaySetting = new LivePlaySetting { LiveMultiEffectId = id };
            return effect.GetGammaColor();
        }));
    }

    sealed class Places : IColorObjectApplier
    {
        public readonly List<string> Seen = [];

        public void Apply(ColorObject colorObject) => Seen.Add(colorObject.Object.Name);

        public void ApplyWithIndex(ColorObject colorObject, int index, int count) => Seen.Add($"{colorObject.Object.Name} {index}/{count}");
    }

    [Theory]
    [InlineData("GroupIndex", "a 0/2, b 0/2, a 1/2")]
    [InlineData("ColorObjectIndex", "a 0/2, b 1/2, a 0/1")]
    public void Members_are_counted_by_their_row_or_their_place_in_it(string distribution, string expected)
    {
        var stage = Make($"""
            <ColorObjectGroups _colorObjectGroups="#one #two" _distributionType="{distribution}" />
            <Object id="one"> <ColorObjectGroup _colorObjects="#a #b" /> </Object> <Object id="two"> <ColorObjectGroup _colorObjects="#a" /> </Object>
            <Object id="a"> <ColorObject /> </Object> <Object id="b"> <ColorObject /> </Object>
            """);
        var places = new Places();
        stage.Get<ColorObjectGroups>()!.ApplyWithIndex(places);
        Assert.Equal(expected, string.Join(", ", places.Seen));
    }

    [Fact]
    public void Renderers_keep_the_last_value_of_a_frame_until_another_comes()
    {
        var stage = Make("""
            <MeshRenderer /> <RendererGroup />
            <MaterialColorSetter>
              <_properties> <PropertySetting Color="#red" ColorPropertyName="_Tint" ColorMultiplierPropertyName="_Glow" /> </_properties>
              <_gradationProperties> <GradationPropertySetting Color="#red" PropertyName="_Row" /> </_gradationProperties>
            </MaterialColorSetter>
            <Object id="red"> <ColorObject _gammaColor="FF0000" _lightness="0.5" ColorArrayCount="40" ColorArrayIsLoop="true" /> </Object>
            """);
        var values = stage.Get<Renderer>()!.Values;
        var group = stage.Get<RendererGroup>()!;
        group.SetFloat("_Height", 1);
        group.SetFloat("_Height", 2);
        Loop.Step();
        Loop.Step();
        Assert.Equal((2, 32, 1), (values.GetFloat("_Height"), values.GetFloat("_RowArrayCount"), values.GetFloat("_RowIsLoop")));
        Assert.Equal((new Vector4(1, 0, 0, 1), .214f), (values.GetVector("_Tint"), MathF.Round(values.GetFloat("_Glow"), 3)));
        group.Clear();
        Assert.False(values.Has("_Height"));
    }

    [Fact]
    public void A_material_of_ones_own_can_be_changed_and_given_back()
    {
        var thing = new SceneObject("floor");
        Material tiles = new(Shader.Find("Plain", "#pass Surface"), "tiles"), edge = new(tiles, "edge"), snow = new(tiles, "snow");
        var renderer = thing.Add<MeshRenderer>();
        renderer.Materials = [tiles, edge];
        var handler = thing.Add<InstancedMaterialHandler>();
        handler.EnableKeyword("WET");
        Assert.True(renderer.Materials[0]!.Keywords["WET"]);
        Assert.False(tiles.Keywords["WET"]);
        handler.SetMaterial(snow);
        Assert.Equal(["snow (own)", "edge"], renderer.Materials.Select(m => m!.Name));
        handler.Clear();
        Assert.False(renderer.Materials[0]!.Keywords["WET"]);
        handler.DestroyNow();
        Assert.Equal([tiles, edge], renderer.Materials);
    }
}
