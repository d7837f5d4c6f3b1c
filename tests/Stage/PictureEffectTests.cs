/*
 * Draws small scenes and reads pixels to see what the stage's picture effects do: grading, blur,
 * grabbed and mirrored pictures, light on floors, haze, soft shadows, and the clips that steer
 * them. Many tests call Begin, place sheets with Add at a distance and in a colour, change one
 * setting and read the centre with Middle. Expected colours are reckoned in linear light and
 * turned with ToGamma before they are compared with the finished picture. Where the preference for
 * the stage's picture is changed, a disposable deletes it again even if an assertion fails.
 */
namespace Tests.Stage;

/// <summary>What is done to the finished picture.</summary>
public sealed class PictureEffectTests : SmallPicture
{
    [Fact]
    public void Grading_changes_what_it_is_told_and_nothing_else()
    {
        Begin();
        Add(3, new(.25f, .1f, .02f, 0));
        var plain = Middle();
        var grading = effect.Object.Find<LiveColorGradingEffect>()!;
        grading.SetSetting(new() { IsEnabled = true });
        AssertColor(Color.FromVector(plain), Middle(), tolerance: 3);
        grading.SetSetting(new() { IsEnabled = true, postExposure = 1 });
        // One step of exposure doubles linear light: .25, .1 and .02 become .5, .2 and .04.
        AssertColor(new Color(.5f, .2f, .04f).ToGamma(), Middle(), tolerance: 4);
        grading.SetSetting(new() { IsEnabled = true, Saturation = -100 });
        var grey = Middle();
        Assert.Equal(grey.X, grey.Z, .012f);
        // What is too bright to be seen comes back.
        var lamp = Add(2, new(4, 2, .4f, 0));
        grading.SetSetting(new() { IsEnabled = true, postExposure = -2 });
        // Two steps down quarter the lamp's 4, 2 and .4 into 1, .5 and .1, of which the brightest
        // comes out a little lower, at .93. Had the light been cut at 1 beforehand, red and green
        // would both end at .25.
        AssertColor(new Color(.93f, .5f, .1f).ToGamma(), Middle(), tolerance: 4);
        lamp.Object.Active = false;

        // A show may do the same for a while.
        var timeline = new TimelineAsset();
        var track = timeline.Add<ColorGradingEffectTimelineTrack>("");
        track.AddClip(new ColorGradingEffectTimelineClip { Setting = new() { IsEnabled = true, postExposure = 1 } }, 0, 1);
        var director = new SceneObject("show").Add<Director>();
        director.Asset = timeline;
        director.Bind(track, grading);
        director.Evaluate();
        AssertColor(new Color(.5f, .2f, .04f).ToGamma(), Middle(), tolerance: 4);
    }

    [Fact]
    public void What_is_out_of_focus_blurs_and_what_is_in_focus_stays_sharp()
    {
        Begin();
        var stripe = Add(2, new(1, 1, 1, 0));
        // So thin that blur spreads its light over the surroundings, which the black sheet behind
        // it keeps dark.
        stripe.Transform.LocalScale = new(.005f, 1, 1);
        Add(30, new(0, 0, 0, 0)).Transform.LocalScale = new(9);
        var lens = effect.Object.Find<LiveDofEffect>()!;
        DofSetting focus = new() { IsBgEnabled = true, OverrideFocusDistance = true, FocusDistance = 2, OverrideFocalLength = true };
        lens.SetDofSetting(focus);
        float sharp = Middle().X;
        // The focus moves from the stripe at 2 to .4, so the stripe now lies out of focus. A
        // MaxBlurSize of 0 then takes the blur away although the focus stays where it is, and the
        // brightness must come back.
        lens.SetDofSetting(focus with { FocusDistance = .4f });
        Assert.True(Middle().X < sharp * .8f, $"{Middle().X} against {sharp}");
        lens.SetDofSetting(focus with { FocusDistance = .4f, MaxBlurSize = 0 });
        Assert.Equal(sharp, Middle().X, .02f);
    }

    [Fact]
    public void Glass_sees_what_lies_behind_it_and_a_clip_may_stop_that_picture()
    {
        Begin();
        var wall = Add(3, new(.5f, 0, 0, 0));
        var grab = new SceneObject("Grab").Add<LiveGrabPass>();
        AssertSeen(.5f);
        var timeline = new TimelineAsset();
        var track = timeline.Add<LiveGrabPassTimelineTrack>("");
        track.AddClip(new LiveGrabPassTimelineClip { Enabled = false }, 0, 1);
        var director = new SceneObject("show").Add<Director>();
        director.Asset = timeline;
        director.Bind(track, grab);
        director.Evaluate();
        wall.Values.Set("_Light", new Vector4(.25f, 0, 0, 0));
        // The wall is darker by now, but the clip holds the copy from before. It is renewed once
        // the director is gone.
        AssertSeen(.5f);
        director.Object.DestroyNow();
        AssertSeen(.25f);

        void AssertSeen(float red)
        {
            Loop.Step();
            var copy = (RenderTexture)Shader.Globals.GetTexture("_LiveGrabOpaqueTexture")!;
            Assert.Equal(red, copy.ReadPixel(copy.Width / 2, copy.Height / 2).X, .01f);
        }
    }

    [Fact]
    public void Light_on_the_floor_is_drawn_far_below_the_stage_for_floors_and_for_screens()
    {
        Begin();
        var stage = new Template("""
            <Object>
              <LiveShaderSettingManager />
              <Object id="root" LocalPosition="1, 0, 2" />
              <Object id="floor"> <Camera CullingMask="FloorEffect" /> <LiveFloorEffect _camera="#floor" _floorEffectRoot="#root" /> </Object>
              <Object id="film"> <Camera ClearColor="FF0000" /> <FloorEffectSource _camera="#film" _resolutionWidth="8" _resolutionHeight="8" /> </Object>
            </Object>
            """, "stage").Instantiate();
        var floor = stage.Find<LiveFloorEffect>()!;
        // Off comes last, so what follows is checked while the floor's camera is disabled.
        foreach (bool isOn in (bool[])[true, false])
        {
            LiveShaderSettingManager.Instance.SetGlobalFloorEffect(isOn);
            Loop.Step();
            Assert.Equal(isOn, floor.Object.Get<Camera>()!.Enabled);
        }
        // The effect and its root are moved down by 500 while x and z are kept: (1, 0, 2) becomes
        // (1, -500, 2).
        Assert.Equal((-500, new Vector3(1, -500, 2)), (floor.Transform.Position.Y, stage.Transform.Children[0].Position));
        Assert.Same(floor.Object.Get<Camera>()!.Target, Shader.Globals.GetTexture("_FloorEffectTex"));

        var source = stage.Find<FloorEffectSource>()!;
        Assert.Equal((1, ScreenBlendMode.Add), (((RenderTexture)source.Texture!).ReadPixel(4, 4).X, source.BlendMode));
        source.Enabled = false;
        // Black added to a floor changes nothing, so a source that is off can still hand out a
        // texture.
        Assert.Equal((false, Texture.Black), (source.IsEnabled, source.Texture));
    }

    /// <summary>A pole goes into the floor: one mirror leaves out what is below, the other one shows eight lines more of it.</summary>
    [Fact]
    public void Several_mirrors_may_lie_on_a_stage()
    {
        Preferences.Set("StagePicture", "full");
        PictureBudget.Decide();
        using var usual = R3.Disposable.Create(static () => Preferences.Delete("StagePicture"));
        const string mirror = "_camera='#viewer' _resolutionHeight='64' FloorPositionOffset='0, -1, 0' EnableObliqueClipping='true'";
        var viewer = new Template($"""
            <Object>
              <LiveShaderSettingManager />
              <Object id="viewer"> <Camera /> </Object>
              <Object id="floor"> <Camera /> <LiveReflectionEffect {mirror} _mirror="#floor" ObliqueClipMarginPixels="0" /> </Object>
              <Object id="pond"> <Camera /> <LiveReflectionEffect {mirror} _mirror="#pond" ObliqueClipMarginPixels="8" _reflectionTextureName="_Pond" /> </Object>
            </Object>
            """, "stage").Instantiate().Find<Camera>()!;
        viewer.Target = new(96, 64, depth: true);
        LiveApplication.Instance.Initialize(new() { EnableFloorReflection = true, FloorReflectionResolutionMultiplier = 1 }, viewer);
        LiveShaderSettingManager.Instance.SetGlobalFloorReflection(isEnabled: true);
        // The sheet reaches 9 to each side of its middle, so this scale makes the pole reach 1.2
        // up and down from -.2, which is from -1.4 to 1. The mirrors lie at -1, so .4 of the pole
        // is below them.
        var pole = Add(10, Vector4.One).Transform;
        (pole.Position, pole.LocalScale) = (new(0, -.2f, 10), new(.1f, 1.2f / 9, 1));
        Loop.Step();
        Loop.Step();
        // Row 36 shows the mirrored part from below the floor: 0 with a margin of no pixels, 1
        // with a margin of eight. Row 43 belongs to the part above, which both mirrors show.
        Assert.Equal([(0, 1), (1, 1)], new[] { "_FloorReflection", "_Pond" }.Select(static name =>
        {
            var picture = (RenderTexture)Shader.Globals.GetTexture(name)!;
            return (picture.ReadPixel(48, 36).X, picture.ReadPixel(48, 43).X);
        }));
    }

    [Fact]
    public void Haze_and_coloured_light_lie_in_the_depth_of_the_stage()
    {
        Begin();
        Add(3, new(.25f, .25f, .25f, 0));
        var space = effect.Object.Find<LiveSpaceEffect>()!;
        // The settings are given colours in gamma, while the expected values below are linear, so
        // this is a red of .5 there.
        var light = new Color(.5f, 0, 0).ToGamma();
        // The sheet is at depth 3. What begins at 1 with a range of 1 has its full strength there,
        // while what begins at 3.5 hasn't started and leaves the sheet's .25.
        FlareSetting before = new() { Depth = 1, Range = 1, Color1 = light }, behind = new() { Depth = 3.5f, Range = 1, Color1 = light };
        var haze = new HeightFogSettingType { Color = light, Boundary2Enabled = true, Boundary2 = new() { Axis = AxisType.Z, Min = 1, Max = 2 } };
        // The effects join the sheet's .25 and the light's .5 in different ways. Fog and overlay
        // replace the sheet, the back flare adds up to .75, and the screen effect gives 1 - .75 ×
        // .5 = .625. Haze from 1 to 2 lets .368 through: .25 × .368 = .092, and red gains .5 ×
        // .632 = .316, together .408.
        foreach (var (show, seen) in new (Action<bool>, Vector3)[]
        {
            (isOn => (space.IsFogEnabled, space.FogSetting) = (isOn, before), new(.5f, 0, 0)),
            (isOn => (space.IsFogEnabled, space.FogSetting) = (isOn, behind), new(.25f)),
            (isOn => (space.IsBackFlareEnabled, space.BackFlareSetting) = (isOn, before), new(.75f, .25f, .25f)),
            (isOn => (space.IsScreenEffectEnabled, space.ScreenEffectFlareSetting) = (isOn, before), new(.625f, .25f, .25f)),
            (isOn => (space.IsOverlayEnabled, space.OverlaySetting) = (isOn, before), new(.5f, 0, 0)),
            // One metre of haze lets 1 / e through.
            (isOn => (space.IsHeightFogEnabled, space.HeightFogSetting) = (isOn, haze), new(.408f, .092f, .092f)),
        })
        {
            show(true);
            space.Initialize();
            AssertColor(new Color(seen.X, seen.Y, seen.Z).ToGamma(), Middle(), tolerance: 2);
            // Switched off before the next turn, so that effects don't add up; the check after the
            // loop shows that nothing is left of them.
            show(false);
            space.Initialize();
        }
        AssertColor(new Color(.25f, .25f, .25f).ToGamma(), Middle());
    }

    /// <summary>
    /// The shadow's size follows the picture's height: 720 × .8 = 576 is its width, and two thirds
    /// of that, 384, its height.
    /// </summary>
    [Theory]
    [InlineData(720, 576, 384)]
    [InlineData(540, 432, 288)]
    public void Shadows_in_the_spot_light_soften(int height, int shadowWidth, int shadowHeight)
    {
        effect.Initialize(new() { Resolution = height, OpaqueMsaa = 1, TransparentMsaa = 1 });
        var source = new Template(
            "<Object> <Camera enabled='false' IsOrthographic='true' CullingMask='Character' /> <SpotLightShadowSource /> </Object>",
            "light").Instantiate().Get<SpotLightShadowSource>()!;
        // It covers the left half.
        Add(3, Vector4.One, Layers.Character).Transform.Position = new(-9, 0, 3);
        source.SetCameraEnabled(true);
        Assert.Equal((0, 1, 0, 0), Shadow());
        source.SetBlur(isEnabled: true, 2, 0, .5f, 0, 0, 4);
        // With this blur the pixel just right of the edge gets some shadow, at most half, while 30
        // pixels away the values are still exact. The stronger blur further down reaches that far
        // and takes from the left one too.
        var (_, left, edge, right) = Shadow();
        Assert.Equal((1, 0), (left, right));
        Assert.InRange(edge, .2f, .5f);
        source.SetBlur(isEnabled: true, 5, 0, .5f, 0, 0, 5);
        Assert.InRange(Shadow().Left, .5f, .95f);
        source.SetBlur(isEnabled: false, 0, 0, 0, 0, 0, 0);
        Assert.Equal((0, 1, 0, 0), Shadow());

        (int Wrong, float Left, float Edge, float Right) Shadow()
        {
            Loop.Step();
            var texture = (RenderTexture)source.Texture!;
            int middle = texture.Width / 2, row = texture.Height / 2;
            // Wrong adds up how far width and height are off, 0 when both fit, so that one tuple
            // can check size and pixels together. The edge is read one pixel right of the middle,
            // on the side without shadow.
            return (Math.Abs(texture.Width - shadowWidth) + Math.Abs(texture.Height - shadowHeight), texture.ReadPixel(middle - 30, row).X,
                texture.ReadPixel(middle + 1, row).X, texture.ReadPixel(middle + 30, row).X);
        }
    }

    /// <summary>It stands upright before the viewer; the mesh of all lights hangs far behind him.</summary>
    [Fact]
    public void A_light_is_seen_wherever_the_mesh_of_all_lights_hangs()
    {
        Begin();
        // The light stands at -50 + 53 = 3, before the viewer. If its corners were placed in the
        // scene and then moved along with the mesh's object once more, they would end at -47,
        // behind him.
        var lights = new Template("""
            <Object layer="LiveTransparent" LocalPosition="0, 0, -50">
              <LiveFloorEffectMeshView _shader="Stage/FloorSpot" />
              <Object LocalPosition="0, 0, 53" LocalRotation="90, 0, 0"> <LiveFloorEffectView Scale="3" /> </Object>
            </Object>
            """, "lights").Instantiate();
        lights.Get<MeshRenderer>()!.Materials[0]!.Set("_MainTex", Texture.White);
        Assert.True(Middle().X > .5f);
    }

    [Fact]
    public void A_show_steers_the_picture_and_leaves_it_as_it_was_last()
    {
        Begin();
        Add(3, new(.4f, .1f, .1f, 0));
        var floor = new SceneObject("Values").Add<LiveShaderSettingManager>();
        var lens = effect.Object.Find<LiveDofEffect>()!;
        // The five tracks have two clips of one second, built so that each value read by Seen
        // differs between the first second and the next. One tuple therefore tells which clips are
        // in force.
        var director = new Template("""
            <Object> <Director playsOnLoad="false"> <asset> <tracks>
              <PostProcessTimelineTrack> <clips>
                <TimelineClip duration="1"> <asset> <PostProcessTimelineClip> <Setting Threshold="0" Intensity="10" /> </PostProcessTimelineClip> </asset> </TimelineClip>
                <TimelineClip start="1" duration="1"> <asset> <PostProcessTimelineClip /> </asset> </TimelineClip>
              </clips> </PostProcessTimelineTrack>
              <ColorGradingEffectTimelineTrack> <clips>
                <TimelineClip duration="1"> <asset> <ColorGradingEffectTimelineClip /> </asset> </TimelineClip>
                <TimelineClip start="1" duration="1"> <asset> <ColorGradingEffectTimelineClip> <Setting IsEnabled="true" Saturation="-100" /> </ColorGradingEffectTimelineClip> </asset> </TimelineClip>
              </clips> </ColorGradingEffectTimelineTrack>
              <DofEffectTimelineTrack> <clips>
                <TimelineClip duration="1"> <asset> <DofEffectTimelineClip> <Setting IsFgEnabled="true" /> </DofEffectTimelineClip> </asset> </TimelineClip>
                <TimelineClip start="1" duration="1"> <asset> <DofEffectTimelineClip /> </asset> </TimelineClip>
              </clips> </DofEffectTimelineTrack>
              <LiveGlobalEffectSettingTimelineTrack> <clips>
                <TimelineClip duration="1"> <asset> <LiveGlobalEffectSettingTimelineClip OverwriteReflectionCondition="true" /> </asset> </TimelineClip>
                <TimelineClip start="1" duration="1"> <asset> <LiveGlobalEffectSettingTimelineClip EnableFloorEffect="false" /> </asset> </TimelineClip>
              </clips> </LiveGlobalEffectSettingTimelineTrack>
              <LiveGlobalShaderSettingTimelineTrack> <clips>
                <TimelineClip duration="1"> <asset> <LiveGlobalShaderSettingTimelineClip ReflectionRateMultiplier="3" /> </asset> </TimelineClip>
                <TimelineClip start="1" duration="1"> <asset> <LiveGlobalShaderSettingTimelineClip /> </asset> </TimelineClip>
              </clips> </LiveGlobalShaderSettingTimelineTrack>
            </tracks> </asset> </Director> </Object>
            """, "show").Instantiate().Get<Director>()!;
        // The last two tracks write values that belong to the whole stage, not to one effect in
        // the scene, so they are bound to nothing.
        foreach (var track in director.Asset!.OutputTracks)
            director.Bind(track, track switch
            {
                PostProcessTimelineTrack => effect.Object.Find<LiveBloomEffect>(),
                ColorGradingEffectTimelineTrack => effect.Object.Find<LiveColorGradingEffect>(),
                DofEffectTimelineTrack => lens,
                _ => null,
            });
        // Small pictures never show the stage in the floor.
        Preferences.Set("StagePicture", "full");
        PictureBudget.Decide();
        using var usual = R3.Disposable.Create(static () => Preferences.Delete("StagePicture"));
        (bool, bool, bool, bool, bool, float) first = (true, true, true, true, true, 3), second = (false, false, false, false, false, 1);

        director.Play();
        Assert.Equal(first, Seen());
        while (director.Time < 1.5) Loop.Step();
        Assert.Equal(second, Seen());
        director.Pause();
        lens.SetDofSetting(new() { IsBgEnabled = true });
        Loop.Step();
        // The paused director doesn't write its values again in a step, so a setting made by hand
        // stays until the next Evaluate.
        Assert.True(lens.IsEnabled);
        foreach (var (time, expected) in new[] { (1.2, second), (.5, first), (2.5, second) })
        {
            director.Time = time;
            // 2.5 is past both clips, and the values of the last one must stay. 1.2 comes first
            // and has to undo the setting made by hand.
            director.Evaluate();
            Assert.Equal(expected, Seen());
        }

        (bool Glows, bool IsColoured, bool IsBlurred, bool HasFloorEffect, bool IsMirrored, float Rate) Seen()
        {
            Middle();
            var color = Middle();
            // The wall's red of .4 is about .67 in the finished picture, below .75, so more than
            // that takes the glow. At a saturation of -100 red and green are equal and the colour
            // counts as gone.
            return (color.X > .75f, color.X - color.Y > .1f, lens.IsEnabled, floor.IsFloorEffectEnabled, floor.IsFloorReflectionEnabled,
                Shader.Globals.GetFloat("_ReflectionRateMultiplier"));
        }
    }
}
