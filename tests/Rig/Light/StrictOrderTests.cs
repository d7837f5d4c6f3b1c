using Tests.Engine.Graphics;

namespace Tests.Rig.Light;

public sealed class StrictOrderTests : PictureTest
{
    /// <summary>Here something of the farther one is nearer than anything of the other.</summary>
    [Fact]
    public void Whoever_stands_nearer_is_drawn_over_the_others_whatever_they_stretch_out()
    {
        var scene = new Template("""
            <Object>
              <Camera /> <RenderCharacterTargets> <initialRenderedCharacters>
                <CharacterWithRootTransform character="#near" /> <CharacterWithRootTransform character="#far" />
              </initialRenderedCharacters> </RenderCharacterTargets>
              <Object id="near" LocalPosition="0, 0, 1"> <Object LocalPosition="0, 0, 0.7"> <MeshRenderer /> </Object> </Object>
              <Object id="far" LocalPosition="0, 0, 2"> <Object LocalPosition="0, 0, -1.2"> <MeshRenderer /> </Object> </Object>
            </Object>
            """, "scene").Instantiate();
        foreach (var (renderer, color) in scene.FindAll<MeshRenderer>().Zip([Green, Red]))
        {
            renderer.Mesh = Square();
            renderer.Materials = [new(Plain)];
            renderer.Values.Set("_Color", color);
        }
        var camera = scene.Get<Camera>()!;
        camera.Target = Target;
        camera.Render();
        AssertColor(Green, scene.Get<RenderCharacterTargets>()!.Picture!.ReadPixel(8, 8));
    }
}
