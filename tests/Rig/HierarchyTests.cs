using Tavit.SceneObjectExtensions;
using Tavit.StringQueueExtensions;

namespace Tests.Rig;

public class HierarchyTests : WorldTest
{
    [Fact]
    public void Names_are_found_without_their_namespace_and_letter_case()
    {
        var root = new Template("""
            <Object name="Root">
              <Object name="his:Head" />
              <Object name="Hidden" active="false"><Object name="Tail" /></Object>
              <Object name="TAIL" />
            </Object>
            """, "test").Instantiate();
        Assert.Equal("his:Head", root.FindChildByName("other:head")?.Name);
        Assert.Null(root.FindChildByName("Head", global::Tavit.SceneObjectExtensions.SearchOption.None));
        // One search takes the first, hidden or not; lists hold only what is there; in a map the last one counts.
        Assert.Equal("Hidden/Tail", root.FindChildByName("tail").GetPath(root.Transform));
        Assert.Equal(["TAIL"], root.FindChildrenByName(["tail"]).Select(found => found.Name));
        Assert.Equal("TAIL", SceneObjectUtil.BuildNameToObjectMap(root.AllTransforms())["tail"].Name);
    }

    [Fact]
    public void Proportions_are_those_of_bones_under_any_namespace()
    {
        SceneObject one = new("one"), other = new("other");
        new SceneObject("his:Head", one.Transform).Transform.LocalScale = new(1.1f);
        var head = new SceneObject("Head", other.Transform).Transform;
        new CharaScaleEntry { ScaleEntries = CharaScaleEntry.BuildCharacterScaleEntries(one) }.ApplyTo(other);
        Assert.Equal(new(1.1f), head.LocalScale);
    }

    [Fact]
    public void A_thing_that_was_written_as_a_row_comes_back_from_it()
    {
        SceneObject parent = new("parent"), eye = new("eye", parent.Transform), copy = new("copy");
        (eye.Transform.LocalPosition, eye.Transform.LocalAngles) = (new(1, 2, 3), new(10, 20, 30));
        var look = eye.Add<LookAt>();
        (look.target, look.targetOffset) = (eye.Transform, new(0, 1, 0));
        string row = new CSVBuilder().Append((object)eye.Transform).AppendFields(look).ToString();

        var cells = TextRecordParsing.ParseRecordsFromText(row).Single().ToQueue();
        Assert.Equal(parent.Transform, cells.DequeueTransform(copy).Parent);
        Assert.True(Vector3.Distance(eye.Transform.Position, copy.Transform.Position) < 1e-5f);
        copy.Name = "eye";
        var made = Assert.IsType<LookAt>(cells.DequeueComponent(typeof(LookAt), copy));
        Assert.Equal((copy.Transform, look.targetOffset), (made.target, made.targetOffset));
        Assert.Null(cells.DequeueComponent(typeof(LookAt), copy));
        Assert.Equal(copy, SceneObjectUtil.FindByInstanceID(copy.InstanceID));
    }

    [Fact]
    public void An_object_stands_in_a_row_with_all_that_it_carries()
    {
        SceneObject lamp = new("lamp"), copy = new("lamp");
        lamp.Add<MeshRenderer>().Materials = [new(Shader.Find("Sprite"), "glass")];
        lamp.Add<SpringSphereCollider>().linkedRenderer = lamp.Get<MeshRenderer>();
        lamp.Add<SpringCapsuleCollider>().radius = .00002f;
        lamp.Add<SceneLight>().Color = new(1, .5f, 0, .25f);
        lamp.Add<AimConstraint>().aimVector = Vector3.UnitZ;
        string row = new CSVBuilder('\t').Append((object)lamp).ToString();
        Assert.Contains("\tglass\t", row);
        Assert.Contains("\t0.00002\t", row);

        var cells = TextRecordParsing.ParseRecordsFromText(row, commentPrefixes: [""]).Single().ToQueue();
        Assert.Equal(("lamp", 5), (cells.DequeueText(), cells.DequeueInt()));
        foreach (var component in lamp.Components)
        {
            Assert.Equal(component.GetType().FullName, cells.DequeueText());
            cells.DequeueComponent(component.GetType(), copy);
        }
        Assert.Empty(cells);
        Assert.Equal(copy.Get<MeshRenderer>(), copy.Get<SpringSphereCollider>()!.linkedRenderer);
        Assert.Null(copy.Get<SpringCapsuleCollider>()!.linkedRenderer);
        Assert.Equal(new(1, .5f, 0, .25f), copy.Get<SceneLight>()!.Color);
        Assert.Equal(Vector3.UnitZ, copy.Get<AimConstraint>()!.aimVector);
    }

    [Fact]
    public void Assets_come_from_maps_first_and_through_any_path_to_the_resources()
    {
        var map = new GameAssetMap();
        var mesh = new Mesh();
        map.SetRecords([new() { key = "Props/Ball", asset = mesh }]);
        GameAssets.AddAssetMap(map);
        GameAssets.AddAssetMap(map);
        try
        {
            Assert.Same(mesh, GameAssets.Load<Mesh>("props/ball"));
            Assert.Same(mesh, GameAssets.Load<Mesh>("/somewhere/Assets/Resources/Props/Ball.mesh"));
            Assert.Null(GameAssets.Load<Texture>("Props/Ball"));
        }
        finally
        {
            GameAssets.RemoveAssetMap(map);
        }
        Assert.Null(GameAssets.Load<Mesh>("Props/Ball"));
    }
}
