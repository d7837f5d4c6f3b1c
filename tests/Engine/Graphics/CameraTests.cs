namespace Tests.Engine.Graphics;

public sealed class CameraTests : PictureTest
{
    [Fact]
    public void The_nearest_value_counts()
    {
        var square = AddSquare(1, Red);
        Shader.Globals.Set("_Color", Blue);
        AssertShows(Red);
        square.Values.Set("_Color", Green);
        AssertShows(Green);
        square.SlotValues(0).Set("_Color", Blue);
        AssertShows(Blue);
        square.SlotValues(0).Clear();
        square.Values.Remove("_Color");
        square.Materials[0]!.Remove("_Color");
        AssertShows(Blue);
        Shader.Globals.Remove("_Color");
        AssertShows(Color.White);
    }

    [Fact]
    public void Fronts_hide_what_is_behind_and_backs_are_not_seen()
    {
        AddSquare(1, Red);
        AddSquare(2, Green);
        var turned = AddSquare(.5f, Blue);
        turned.Transform.LocalAngles = new(0, 180, 0);
        AssertShows(Red);
        // What mirrors a surface doesn't turn it inside out.
        turned.Transform.LocalScale = new(1, 1, -1);
        AssertShows(Blue);
    }

    [Fact]
    public void Transparent_things_mix_from_far_to_near()
    {
        var glass = new Shader("Glass", """
            #property color _Color FFFFFF
            #blend [_SrcBlend] [_DstBlend]
            #property int _SrcBlend 5
            #property int _DstBlend 10
            #zwrite Off
            #pass Surface
            #vertex
            void main() { gl_Position = _ViewProjection * toWorld() * vec4(position, 1.0); }
            #fragment
            void main() { result = _Color; }
            """);
        var near = AddSquare(1, Red with { A = .5f }, glass, 3000);
        AddSquare(2, Green with { A = .5f }, glass, 3000);
        AddSquare(3, Blue);
        AssertShows(new Color(.5f, .25f, .25f).ToGamma());
        near.Materials[0]!.Set("_DstBlend", 1);
        AssertShows(new Color(.5f, .5f, .5f).ToGamma());
    }

    [Fact]
    public void A_replacement_draws_only_what_has_its_tag()
    {
        AddSquare(1, Red, new Shader("Glass", "#tag RenderType Transparent\n#pass\n#vertex\nvoid main() { }\n#fragment\nvoid main() { }"));
        AddSquare(2, Green);
        Camera.ReplacementShader = new("Mask", """
            #pass
            #tag RenderType Opaque
            #vertex
            void main() { gl_Position = _ViewProjection * toWorld() * vec4(position, 1.0); }
            #fragment
            uniform vec4 _Color;
            void main() { result = _Color.brga; }
            """);
        Camera.ReplacementTag = "RenderType";
        AssertShows(Blue);
    }

    [Fact]
    public void Places_in_the_picture_and_in_the_world_belong_together()
    {
        Camera.Transform.SetPlace(new(1, 2, 3), Turn.FromAngles(10, 40, 0));
        Camera.Aspect = 2;
        var point = Camera.Transform.ToWorldPoint(new(0, 1, 2));
        var place = Camera.ToViewport(point);
        Assert.Equal(.5f, place.X, 4);
        Assert.Equal(.5f + .25f / MathF.Tan(MathF.PI / 6), place.Y, 4);
        Assert.Equal(2, place.Z, 4);
        Assert.True(Vector3.Distance(point, Camera.ToWorld(place)) < 1e-4f);
        Camera.IsOrthographic = true;
        Assert.True(Vector3.Distance(point, Camera.ToWorld(Camera.ToViewport(point))) < 1e-4f);
    }

    [Fact]
    public void An_oblique_near_plane_cuts_away_what_lies_before_it()
    {
        AddSquare(2, Red);
        AddSquare(4, Green);
        // Leaning, so that it passes between them in the middle of the picture only.
        Camera.Projection = Camera.ObliqueProjection(new Vector4(Vector3.Normalize(new(.2f, 0, -1)), 0) with { W = -2.9f });
        AssertShows(Green);
        Camera.ResetProjection();
        AssertShows(Red);
    }

    [Fact]
    public void Cameras_draw_by_depth_and_a_disabled_one_leaves_its_picture()
    {
        var order = new List<string>();
        void Note(Camera camera) => order.Add(camera.Object.Name);
        void Fail(Camera camera) => throw new InvalidOperationException("A fault of the test.");
        Camera.Depth = 1;
        var early = new SceneObject("Early").Add<Camera>();
        early.Target = new(4, 4);
        early.ClearColor = Green;
        new SceneObject("Without target").Add<Camera>();
        Camera.Culling += Fail;
        Camera.Culling += Note;
        Loop.Step();
        early.Enabled = false;
        early.ClearColor = Red;
        Loop.Step();
        Camera.Culling -= Fail;
        Camera.Culling -= Note;
        Assert.Equal(["Early", "Camera", "Camera"], order);
        AssertColor(Green, early.Target.ReadPixel(0, 0));
    }

    [Fact]
    public void What_is_out_of_sight_or_in_another_layer_costs_nothing()
    {
        AddSquare(1, Red);
        AddSquare(-1, Red);
        AddSquare(1, Red).Transform.Position = new(20, 0, 1);
        AddSquare(1, Red).Object.Layer = Layers.Character;
        Camera.CullingMask = Layers.Mask(Layers.Default);
        Drawing.DrawMesh(Square(), Matrix4x4.CreateTranslation(0, 0, 2), new(Plain));
        Drawing.DrawMesh(Square(), Matrix4x4.CreateTranslation(0, 0, 2), new(Plain), Layers.Character);
        Camera.Render();
        Assert.Equal(new DrawCounts(1, 2, 4), Camera.Counts);
        Loop.Step();
        Camera.Render();
        Assert.Equal(1, Camera.Counts.Draws);
    }

    [Fact]
    public void Pictures_can_be_authored()
    {
        var pack = new AssetPack();
        pack.Add("Tests/Square", AssetType.Mesh, Square().ToBytes());
        pack.Add("Tests/Missing", AssetType.Markup, "<Material shader=\"Tests/NoShader\" />"u8.ToArray());
        Resources.Add(pack);
        var scene = new Template("""
            <Object>
              <Camera cullingMask="Character Background" clearColor="000000FF" isPhysical="true" sensorSize="36,18" fieldOfView="90" />
              <Object layer="Character" localPosition="0,0,1">
                <MeshRenderer mesh="Tests/Square"> <Materials> <Item value="Tests/Missing" /> </Materials> </MeshRenderer>
              </Object>
            </Object>
            """, "Tests/Scene").Instantiate();
        var camera = scene.Get<Camera>()!;
        camera.Target = Target;
        camera.Render();
        AssertColor(new(1, 0, 1), Target.ReadPixel(8, 8));
        // The whole sensor is in the picture, which is square and so sees twice as far upwards.
        AssertColor(Black, Target.ReadPixel(8, 0));
        Assert.Equal(1, camera.ToViewport(new(2, 0, 1)).X, 4);
        Assert.Equal(.75f, camera.ToViewport(new(0, 1, 1)).Y, 4);
    }

    [Fact]
    public void A_frame_allocates_nothing()
    {
        var block = new PropertyBlock();
        var material = new Material(Plain);
        var commands = new CommandList();
        var mesh = SkinnedRendererTests.Strip();
        var figure = new SceneObject("Left").Add<SkinnedRenderer>();
        (figure.Mesh, figure.Materials) = (mesh, [material]);
        for (int i = 0; i < 20; i++) AddSquare(1 + i, Red, queue: i % 2 == 0 ? 2000 : 3000).SlotValues(0).Set("_Color", Green);
        Camera.Attach(HookPoint.AfterOpaque, commands);
        for (int i = 0; i < 5; i++) Draw(i);
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 10; i++) Draw(i);
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());

        void Draw(int i)
        {
            figure.Transform.Position = new(0, 0, 1 + i);
            figure.SetShape(0, i * .1f);
            block.Set("_Color", new Color(i * .1f, 0, 0));
            Drawing.DrawMesh(mesh, Matrix4x4.Identity, material, values: block);
            commands.Clear();
            commands.RentTexture("_Copy", 0, 0);
            commands.Copy(CommandTexture.CameraTarget, "_Copy");
            commands.DrawRenderer(figure, 0, material);
            Loop.Step();
        }
    }
}
