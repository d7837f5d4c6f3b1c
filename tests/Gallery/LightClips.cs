/*
 * Sets up lamps, a flare, a fog column, floor spots and a crowd, and offers a clip for each kind
 * of thing so that its effect can be seen. Things is the scenery, Swing a motion of the glow
 * sticks that is handed to PlayAlways, and Clips the list that is handed to Offer. Clips finds its
 * targets by the object names in Things and by paths below "picture". Build therefore makes the
 * scenery before it offers the clips, and goes over the resulting tracks last.
 */
using DALU2.Live.LightObject;

namespace Gallery;

/// <summary>What clips do to lamps, flares, fog, small lights in the air, the crowd and its glow sticks.</summary>
public sealed class LightClips : ClipsExhibit
{
    public override string About => "Clips of lamps, air and crowd.";

    /// <summary>
    /// The path that the crowd's clips have in common; it is set into Clips when that text is put
    /// together.
    /// </summary>
    const string People = "picture/Background/Lights/People";

    /// <summary>
    /// Two kinds of names are at work. An id serves for links inside this text: "#lamp" gives beam
    /// and flare their colour, "#mist" and "#bulb" colour the fog. A name is what Clips looks for:
    /// "Lamps", "Fog", "Pools", "BothPools", "Star/Glow" and "Performer". Whoever renames one of
    /// these has to change its clip too. The order in ColorGroups, left before right, is the order
    /// of the pools.
    /// </summary>
    const string Things = """
        <Object name="Lights">
          <Object id="lamp" LocalPosition="1.6, 0.2, -1.5" LocalRotation="-70, 20, 0" LocalScale="0.2, 0.2, 0.2">
            <ColorObject _gammaColor="7CE4FF" />
            <LightObjectView BeamView="#lamp" LensFlareView="#lamp" />
            <LightObjectBeamView _colorObject="#lamp" SpriteName="EffectAtlas/Beam" Distance="3" BottomScale="0.1" TopScale="0.6" />
            <LightObjectLensFlareView _colorObject="#lamp" SpriteName="EffectAtlas/Flare" EffectScale="0.6" />
          </Object>
          <Object id="row" name="Lamps"> <LightObjectGroup _lightObjectViews="#lamp" /> </Object>
          <Object id="paint" name="Paint"> <ColorObjectSource _target="#mist" _color="FF4FA0" _lightness="0.6" /> </Object>
          <Object id="mist"> <ColorObject /> </Object> <Object id="bulb"> <ColorObject _gammaColor="FFE86A" /> </Object>
          <Object id="fog" name="Fog" layer="LiveTransparent" LocalPosition="-1.8, 0, -2" LocalScale="0.8, 3, 0.8">
            <MeshRenderer mesh="Stage/Pillar"> <materials> <Material value="Stage/Materials/FogLight" /> </materials> </MeshRenderer>
            <InstancedMaterialHandler /> <InstancedMaterialRendererGroup _materialHandlers="#fog" />
            <VolumetricLightCylinderView _rendererGroup="#fog" _lightColor="#bulb" _fogColor="#mist" _lightTransform="#lamp">
              <_parameter Density="1.2" AmbientEffect="0.3" Softness="1.5" />
            </VolumetricLightCylinderView>
          </Object>
          <Object layer="FloorEffect">
            <LiveFloorEffectMeshView _shader="Stage/FloorSpot" />
            <Object id="left" LocalPosition="1, 0, 0.5"> <LiveFloorEffectView Color="FF4FA0" /> </Object>
            <Object id="right" LocalPosition="-1, 0, 0.5"> <LiveFloorEffectView Color="7CE4FF" /> </Object>
          </Object>
          <Object id="leftPool"> <LiveColorGroup _colorViews="#left" /> </Object> <Object id="rightPool"> <LiveColorGroup _colorViews="#right" /> </Object>
          <Object name="Pools"> <LiveColorGroups ColorGroups="#leftPool #rightPool" /> </Object>
          <Object name="BothPools"> <LiveColorViewGroup _childColorViews="#left #right" /> </Object>
          <Object id="star" name="Star" LocalPosition="0, 3.2, -2" LocalScale="0.2, 0.2, 0.2">
            <LiveLensFlareView _particleViews="#glow" ForceOn="true" />
            <Object id="glow" name="Glow"> <LiveLensFlareParticleView _sprite="Glow" _scale="0.4" _color="FFF0C0" /> </Object>
          </Object>
          <Object layer="LiveTransparent"> <LiveLensFlareMeshView _shader="Stage/LightFlare" _lensFlareViews="#star" /> </Object>
          <Object name="Performer"> <CharacterRendererGroup /> </Object>
        </Object>
        """;

    /// <summary>
    /// The angle goes from -40 to 40 and back to -40, so the end meets the beginning and the swing
    /// can repeat without a jump.
    /// </summary>
    const string Swing = """
        <LiveGlowStick on="sticks"> <Animation FrameDiffRate="0.2">
          <RotationZ> <Key time="0" value="-40" /> <Key time="0.5" value="40" /> <Key time="1" value="-40" /> </RotationZ>
        </Animation> </LiveGlowStick>
        """;

    /// <summary>
    /// The values differ on purpose of showing from those at rest in Things: the fog's density goes
    /// from 1.2 to 4 and its softness from 1.5 to 0.5, the star's glow from scale 0.4 to 0.6 with
    /// another sprite. A clip with the resting values would show nothing. The two brightnesses
    /// match the two groups of "Pools". The stick clip has 50 at both keys, so it holds the sticks
    /// at one angle where Swing would move them. Lyrics and the global shader setting name no
    /// target.
    /// </summary>
    const string Clips = $"""
        <Lyrics Text="ラ・ラ・ラ" />
        <LightObjectSetting on="Lamps" IsBeamEnabled="true" IsLensFlareEnabled="true" LightObjectSettingName="Wash" />
        <LightObjectLensFlare on="picture/Background/Lights/Beams/Flares" OverrideFrontViewRate="1" />
        <LiveLensFlareParticle on="Star/Glow" Sprite="Ring" Scale="0.6" Color="FF80C0" />
        <VolumetricLight on="Fog"> <_parameter Density="4" AmbientEffect="1" Softness="0.5" /> </VolumetricLight>
        <LiveColorGroupSetting on="Pools" Intensity="0.2" />
        <LiveColorGroupBrightness on="Pools" Brightnesses="0 1"> <Animation AdjustType="None" IsScroll="true" /> </LiveColorGroupBrightness>
        <LiveColorViewColor on="BothPools" Colors="FFE86A" />
        <LiveAudienceCrowdSetting on="{People}" Brightness="0.2" HeightDarkness="1" GlowStickBrightness="3" />
        <LiveAudienceCrowdView on="{People}/Crowd" VisibleGroupIds="2" />
        <GlowStickSetting on="{People}/Sticks" StickScale="0.12, 0.5" />
        <LiveParticleSystem on="net" />
        <LiveGlowStick on="sticks"> <Animation> <RotationZ> <Key time="0" value="50" /> <Key time="1" value="50" /> </RotationZ> </Animation> </LiveGlowStick>
        <LiveGlowStickSetting on="sticks" Brightness="0.1" />
        <MaterialProperty on="Performer" PropertyName="_Polish" Type="Float" FloatValue="1" />
        <LiveGlobalShaderSetting SpecularLightPosition="0.5, 3, -5" ReflectionRateMultiplier="2" />
        """;

    public override async Task Build()
    {
        var stage = await OpenStage(15, "motions/jumpingjack_2", LiveSceneType.Training);
        // A wide view from 7 in front, aimed at a point behind the middle, as the lamp, the fog
        // and the star all lie at a negative Z.
        stage.UpdateCameraState(new() { Position = new(0, 1.8f, 7), LookAtPosition = new(0, 1.5f, -1), FieldOfView = 40 });
        Resources.Load<Template>("Live/Glimmer")!.Instantiate();
        PlayAlways(Swing);
        // The names in Clips have to lead to something, so these objects are made before the clips
        // are offered.
        new Template(Things, "lights", Resources.Source).Instantiate();
        // This switch is global and doesn't belong to the two floor spots in Things.
        LiveShaderSettingManager.Instance.SetGlobalFloorEffect(isEnabled: true);
        Offer(Clips);
        // Goes over the tracks after Offer, so that the offered clips are among them. Clips of
        // other kinds are passed over; the light setting is reset on the clip's asset, once its
        // values have been read from the text.
        foreach (var clip in Tracks.SelectMany(static track => track.Clips))
            if (clip.Asset is LightObjectSettingTimelineClip look) look.ResetLightObjectSetting();
    }
}
