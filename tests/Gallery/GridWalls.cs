/*
 * Builds a scene from generated markup and then recolours it in each frame. Build opens the stage,
 * writes cells and lamps as text, instantiates them in one template with the objects that refer to
 * them by id, and has HangBall add a mesh ball under the result. After that the frame callback
 * only writes colours to the cell views and lamp objects; the walls and the fog light are tied to
 * those through ids.
 */
namespace Gallery;

/// <summary>
/// Two walls of lamps whose cells light up one after the other, a sky round everything, a light in fog, a ball of mirrors, and a star that an
/// instructor holds.
/// </summary>
public sealed class GridWalls : StageExhibit
{
    /// <summary>
    /// Size of the left wall, 17 * 7 = 119 cells. The cells and the list of their ids are both
    /// counted from it, while the right wall's 48 lamps are written as plain numbers.
    /// </summary>
    const int Width = 17, Height = 7;

    public override string About => "Walls of lamps, a sky of its own, a light in fog, and a star in a hand.";

    public override async Task Build()
    {
        var stage = await OpenStage(15, "motions/jumpingjack_2", LiveSceneType.Training);
        stage.CurrentCharacterAnimator!.Speed = 1;
        stage.UpdateCameraState(new() { Position = new(0, 1.7f, 7), LookAtPosition = new(0, 1.5f, -1), FieldOfView = 40 });
        StageLooks.Instance.Show(Resources.Load<StageLook>("Live/Looks/Show")!);
        Scene.FindAnywhere<StageLooks>()!.Transform.Find("Background/Solid/Backdrop")!.Object.Active = false;

        // Cells go row by row: cell 20 gets x = 20 % 17 = 3 and y = 20 / 17 = 1. The left wall's
        // manager lists the same ids below, so both ranges must stay equal.
        string cells = string.Concat(
            Enumerable.Range(0, Width * Height)
                .Select(i => $"<Object id='cell{i}' name='Cell'> <LiveGridColorView x='{i % Width}' y='{i / Width}' /> </Object>"));
        // 48 is the 8 by 6 of the right wall's _gridSize. The number stands again in that wall's
        // id list and in the frame loop, so change them together.
        string colors = string.Concat(Enumerable.Range(0, 48).Select(i => $"<Object id='lamp{i}' name='Lamp'> <ColorObject /> </Object>"));
        // An id with # refers to another object of this template, even one further down, as the
        // fog light does with #bulb. The fog light also names lamp0 and lamp9 as its colours, so a
        // change to the right wall's lamps concerns it too.
        var made = new Template($"""
            <Object>
              {cells} {colors} <Object id="all" name="AllLamps"> <ColorObject /> </Object>
              <Object id="left" layer="LiveOpaque" LocalPosition="3.4, 1.9, -3" LocalScale="4.2, 1.8, 1" LocalRotation="0, -14, 0">
                <MeshRenderer mesh="Stage/Square" />
                <LiveGridColorManager _gridColorViews="{string.Join(' ', Enumerable.Range(0, Width * Height).Select(i => $"#cell{i}"))}" />
                <LiveOutdoorStageWallLightView _meshRenderer="#left" gridColorManager="#left" />
              </Object>
              <Object id="right" layer="LiveOpaque" LocalPosition="-3.4, 1.9, -3" LocalScale="4, 3, 1" LocalRotation="0, 14, 0">
                <MeshRenderer mesh="Stage/Square"> <materials> <Material value="Stage/Materials/GridPanel" /> </materials> </MeshRenderer>
                <GridLightView _meshRenderer="#right" _gridSize="8,6" _emissionColor="#all" _gridColors="{string.Join(' ', Enumerable.Range(0, 48).Select(i => $"#lamp{i}"))}" />
              </Object>
              <Object id="sky" name="Sky" layer="LiveOpaque"> <LiveColorView Color="B8C4FF" /> <SkyboxView _mesh="Stage/Globe" _material="Stage/Materials/Sky" /> <LiveSkyBoxView _sky="#sky" _colorView="#sky" _cubemap="Stage/Sky/Evening" /> </Object>
              <Object id="star" name="Star" layer="LiveTransparent" LocalScale=".9, .9, .9">
                <MeshRenderer mesh="Stage/Square" /> <LiveBackgroundTextureView _texture="Stage/Sun" Color="FFE11F" />
                <GlobalShaderPosition _propertyName="_StarPosition" />
                <LiveTransformControl _positionType="AdjustToCharacter" _characterBodyType="RightHand" _rotationType="LookAtCameraBillboard" />
              </Object>
              <Object id="fog" name="FogLight" layer="LiveTransparent" LocalPosition="0, 0, -4" LocalScale="1.6, 4, 1.6">
                <MeshRenderer mesh="Stage/Pillar"> <materials> <Material value="Stage/Materials/FogLight" /> </materials> </MeshRenderer>
                <InstancedMaterialHandler /> <InstancedMaterialRendererGroup _materialHandlers="#fog" />
                <VolumetricLightCylinderView _rendererGroup="#fog" _lightColor="#lamp0" _fogColor="#lamp9" _lightTransform="#bulb"> <_parameter Density="1.2" AmbientEffect="0.15" Softness="1.5" /> </VolumetricLightCylinderView>
              </Object>
              <Object id="one"> <LiveColorView Color="F0384C" /> </Object> <Object id="other"> <LiveColorView Color="0B55E6" /> </Object>
              <Object name="Sum" layer="LiveOpaque" LocalPosition="3.4, 0.6, -2.9" LocalScale="4.2, 0.25, 1" LocalRotation="0, -14, 0">
                <MeshRenderer mesh="Stage/Square" /> <LiveBackgroundColorView _liveColorViews="#one #other" />
              </Object>
              <Object id="bulb" name="Bulb" LocalPosition="0, 0.6, 0" />
            </Object>
            """, "walls").Instantiate();
        HangBall(made);
        var views = made.FindAll<LiveGridColorView>();
        // The frame loop takes the first 48 by index and so counts on getting them in the order of
        // the markup. AllLamps, written after the lamps, is then the 49th and is left alone.
        var lamps = made.FindAll<DALU2.Live.ColorV2.ColorObject>();
        EachFrame(() =>
        {
            float time = (float)Time.Now;
            // The sine is brought to 0..1 and cubed, so a middle value of .5 falls to .125 and
            // cells stay dark except near the crest. The wave runs towards smaller x and larger y
            // and comes back after 2π / 3, about 2.1 seconds.
            foreach (var view in views)
                view.Color = Color.Lerp(
                    Color.Parse("1B2468"), Color.Parse("FFE11F"),
                    MathF.Pow(.5f + .5f * MathF.Sin(time * 3 + view.x * .5f - view.y * .4f), 3));
            // i % 8 is the column and i / 8, a whole division, the row: lamp 10 gets the phase 2 *
            // .8 + 1 = 2.6.
            for (int i = 0; i < 48; i++)
                lamps[i].SetGammaColor(
                    Color.Lerp(Color.Parse("F0384C"), Color.Parse("7CE4FF"), .5f + .5f * MathF.Sin(time * 2 + i % 8 * .8f + i / 8)));
        });
    }

    /// <summary>Each of its mirrors has its own grey.</summary>
    static void HangBall(SceneObject parent)
    {
        var (points, faces) = (new List<Vector3>(), new List<(int, int, int)>());
        LiveMathUtil.CreateIcoSphere(points, [], faces, 2);
        // Neighbouring faces share points. Three copied corners per face let it have one normal
        // and one colour, which shared corners would blend across the edges.
        var corners = faces.SelectMany(face => (Vector3[])[points[face.Item1], points[face.Item2], points[face.Item3]]).ToArray();
        var ball = new SceneObject("Ball", parent.Transform) { Layer = Layers.LiveOpaque }.Add<MeshRenderer>();
        // i / 3 * 3 is the first corner of a face: corner 7 gives 6, so corners 6, 7 and 8 are
        // summed, and on a ball around its own origin that sum points outwards. The shade is face
        // * 7 % 10 / 10: faces 0 to 3 lie 0, .7, .4 and .1 of the way from blue to white, and the
        // row repeats after ten faces.
        ball.Mesh = new()
        {
            Positions = corners, Indices = [.. Enumerable.Range(0, corners.Length)],
            Normals = [.. corners.Select((_, i) => Vector3.Normalize(corners[i / 3 * 3] + corners[i / 3 * 3 + 1] + corners[i / 3 * 3 + 2]))],
            Colors = [.. corners.Select((_, i) => Color.Lerp(Color.Parse("5C6CC8"), Color.White, i / 3 * 7 % 10 / 10f).WithAlpha(.5f).Packed)],
        };
        ball.Mesh.Changed();
        ball.Materials = [Resources.Load<Material>("Stage/Materials/Stands")!];
        (ball.Transform.LocalPosition, ball.Transform.LocalScale) = (new(0, 3.6f, -3), new(.5f));
    }
}
