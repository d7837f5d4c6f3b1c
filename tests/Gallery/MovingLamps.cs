/*
 * Four lamps, a flare and the timeline that moves them are written as one piece of markup, put
 * together from Lamp and Track and instantiated as a single template. Build then adds what the
 * markup leaves open: it binds every track to the group of lamps and gives each lamp's face its
 * mesh, which Ring computes. Within the markup the parts refer to each other by "#id", so an id
 * and its references have to change together.
 */
using DALU2.Live.LightObject;

namespace Gallery;

/// <summary>
/// Four lamps of their own before the arch, moved by a timeline with every kind of track that lamps have: heads that turn, colours that run along
/// their faces, beams that split, bend and change. A fixed light in the air has a flare of several pieces.
/// </summary>
public sealed class MovingLamps : StageExhibit
{
    public override string About => "Lamps whose faces, beams and flares a timeline turns, splits and colours.";

    /// <summary>It hangs: its pan turns about the way down, its light begins along that.</summary>
    static string Lamp(int number, float x) => string.Create(System.Globalization.CultureInfo.InvariantCulture, $"""
        <Object id="lamp{number}" LocalPosition="{x}, 2.5, -2" LocalRotation="180, 0, 0">
          <LightObjectView _verticalRotationTransform="#tilt{number}" _horizontalRotationTransform="#pan{number}" SourceView="#face{number}" BeamView="#beam{number}" LensFlareView="#flare{number}" />
          <Object id="pan{number}"> <Object id="tilt{number}"> <Object LocalRotation="-90, 0, 0">
            <Object id="face{number}" layer="LiveOpaque"> <MeshRenderer /> <ColorObject /> <LightObjectSourceView _colorObject="#face{number}" /> </Object>
            <Object id="beam{number}"> <ColorObject /> <LightObjectBeamView _colorObject="#beam{number}" /> </Object>
            <Object id="flare{number}" LocalScale="0.2, 0.2, 0.2">
              <ColorObject /> <LightObjectLensFlareView _colorObject="#flare{number}" SpriteName="EffectAtlas/Flare" />
            </Object>
          </Object> </Object> </Object>
        </Object>
        """);

    /// <summary>
    /// The family goes into the names of both the track and its clip: "Color" gives
    /// LightObjectColorTimelineTrack with a LightObjectColorTimelineClip inside. One clip of 600
    /// seconds fills the track, and the looping director starts it again after that. Without an
    /// animation text, as for "Setting", the Animation element is left out altogether.
    /// </summary>
    static string Track(string family, string values, string animation = "") => $"""
        <LightObject{family}TimelineTrack name="Lamps"> <clips> <TimelineClip duration="600"> <asset>
          <LightObject{family}TimelineClip {values}> {(animation == "" ? "" : $"<Animation {animation} />")} </LightObject{family}TimelineClip>
        </asset> </TimelineClip> </clips> </LightObject{family}TimelineTrack>
        """;

    public override async Task Build()
    {
        await OpenStage(33, "motions/march_2", LiveSceneType.Training);
        // Each lamp's number is part of all its ids, which keeps the four copies apart. The group
        // lists its lamps by id, so a fifth one needs an entry there as well as its own Lamp call.
        // The order in that list matters too, since the clips spread values and lags over the
        // lamps of a group.
        var scene = new Template($"""
            <Object>
              {Lamp(0, -2.3f)} {Lamp(1, -1.2f)} {Lamp(2, 1.2f)} {Lamp(3, 2.3f)}
              <Object id="row"> <LightObjectGroup _lightObjectViews="#lamp0 #lamp1 #lamp2 #lamp3" /> </Object>
              <Object id="tint"> <LiveColorView Color="FFFFFF" Brightness="1.2" /> <LightObjectColorMerge _targetGroup="#row" _colorView="#tint" /> </Object>
              <Object layer="LiveTransparent">
                <Object id="star" LocalPosition="2.6, 4.2, -9" LocalScale="0.3, 0.3, 0.3">
                  <LiveLensFlareView _particleViews="#glow #ring #ghost" />
                  <Object id="glow"> <LiveLensFlareParticleView _sprite="Glow" _scale="0.5" _color="FFF0C0" /> </Object>
                  <Object id="ring"> <LiveLensFlareParticleView _sprite="Ring" _scale="0.22" _distance="0.7" _color="80C0FF" /> </Object>
                  <Object id="ghost"> <LiveLensFlareParticleView _sprite="Ghost" _scale="0.1" _distance="0.9" _color="FF80C0" /> </Object>
                </Object>
                <Object name="Flares"> <LiveLensFlareMeshView _shader="Stage/LightFlare" _lensFlareViews="#star" /> </Object>
              </Object>
              <Object id="show"> <Director wrap="Loop"> <asset> <tracks>
                {Track("Setting", "IsBeamEnabled='true' IsLensFlareEnabled='true' BeamSpriteName='EffectAtlas/Beam' LensFlareSpriteName='EffectAtlas/Flare' BeamDistance='3' BeamLightnessMultiplier='1.8' BeamTopScale='0.5' BeamBottomScale='0.08' BeamUVScale='1' BeamSoftBoundary='true'")}
                {Track("Rotation", "RotationSystem='Gyro' GyroRotations='-20,-25 20,25 -20,25 20,-25'", "AdjustType='Seconds' BlendType='SineInOut' IsScroll='true' ScrollLag='0.25' Speed='0.7'")}
                {Track("Color", "Colors='FF4060 FFE040 40D0FF'", "AdjustType='Seconds' Speed='0.5' IsLineGradation='true'")}
                {Track("Lightness", "Lightnesses='0.5 1.4'", "AdjustType='Seconds' BlendType='SineInOut' IsPingPong='true' Speed='0.4'")}
                {Track("SubBeamCount", "SubBeamCounts='3'", "AdjustType='None'")}
                {Track("SubBeamAngle", "SubBeamAngles='4 16'", "AdjustType='Seconds' BlendType='SineInOut' Speed='0.6'")}
                {Track("SubBeamRotationAngle", "SubBeamRotationAngles='0 180'", "AdjustType='Seconds' Speed='0.2'")}
                {Track("SubBeamColor", "SubBeamColors='FF4060 FFFFFF 40D0FF'", "AdjustType='Seconds' IsScroll='true'")}
              </tracks> </asset> </Director> </Object>
            </Object>
            """, "moving lamps", Resources.Source).Instantiate();
        var director = scene.Find<Director>()!;
        var row = scene.Find<LightObjectGroup>()!.Object;
        // All tracks share one target, the object that carries the LightObjectGroup, not the
        // single lamps. A new track in the markup is therefore bound without any change here.
        foreach (var track in director.Asset!.OutputTracks) director.Bind(track, row);
        var face = Ring();
        // The markup gives the faces an empty MeshRenderer. One mesh serves all four, so a change
        // to it would show on every lamp.
        foreach (var view in scene.FindAll<LightObjectSourceView>()) view.Object.Get<MeshRenderer>()!.Mesh = face;
    }

    /// <summary>A disc that faces where the lamp points; u runs round it.</summary>
    static Mesh Ring()
    {
        // Each of the 24 segments has four corners of its own, 96 in all. They aren't shared,
        // because u must reach 1 at the end of the last segment while the first begins at 0; a
        // shared corner would make u run backwards there.
        const int Corners = 24;
        var mesh = new Mesh { Positions = new Vector3[Corners * 4], Uv0 = new Vector4[Corners * 4] };
        for (int i = 0; i < Corners; i++)
            for (int corner = 0; corner < 4; corner++)
            {
                // Corners 0 and 1 lie on the inner edge, 2 and 3 on the outer; odd ones belong to
                // the next step round. In segment 5 the even corners are at 5/24 and the odd ones
                // at 6/24, a quarter of the circle. The inner radius leaves a small hole in the
                // middle.
                float round = (i + corner % 2) / (float)Corners, radius = corner < 2 ? .03f : .2f;
                var (sin, cos) = MathF.SinCos(round * MathF.Tau);
                // Sine goes to x and cosine to y, so the round starts at the top and a quarter of
                // it lies at +x.
                mesh.Positions[i * 4 + corner] = new(sin * radius, cos * radius, 0);
                // The whole-number division is meant: v is 0 for the inner corners and 1 for the
                // outer ones.
                mesh.Uv0[i * 4 + corner] = new(round, corner / 2, 0, 0);
            }
        // Two triangles for each segment, 0-1-2 and 2-1-3. Both go the same way round, so they
        // face the same side.
        mesh.Indices = [.. Enumerable.Range(0, Corners).SelectMany(static i => (int[])[i * 4, i * 4 + 1, i * 4 + 2, i * 4 + 2, i * 4 + 1, i * 4 + 3])];
        mesh.Changed();
        return mesh;
    }
}
