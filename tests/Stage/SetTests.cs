/*
 * Steps the loop once over a small set and checks that its parts end up merged in one renderer's
 * mesh and its lamps in another's. Both parts get the same triangle before the step, so
 * differences in the result come from where they stand.
 */
namespace Tests.Stage;

public sealed class SetTests : WorldTest
{
    [Fact]
    public void Things_and_lamps_of_a_set_become_one_mesh_each_where_they_stand()
    {
        var set = new Template("""
            <Object LocalPosition="5, 0, 0">
              <MergeMesh _meshFilter="#all" _targetObjects="#things" />
              <CreatePointLightMesh _meshFilter="#bulbs"> <_targetObjectGroups>
                <TargetObjectGroup _targetObjects="#things" _scale="0.2" _indexOffset="7" />
              </_targetObjectGroups> </CreatePointLightMesh>
              <Object id="all"> <MeshRenderer /> </Object> <Object id="bulbs"> <MeshRenderer /> </Object>
              <Object id="things"> <Object LocalPosition="0, 1, 0" LocalScale="2, 2, 2"> <MeshRenderer /> </Object> <Object LocalPosition="0, 3, 0" LocalRotation="0, 180, 0"> <MeshRenderer /> </Object> </Object>
            </Object>
            """, "set").Instantiate();
        // Renderers come in the order of the markup: 0 takes the merged parts, 1 the lamps, 2 and
        // 3 are the parts.
        var renderers = set.FindAll<MeshRenderer>().ToArray();
        var triangle = new Mesh
        {
            Positions = [default, new(0, 1, 0), new(1, 0, 0)],
            Normals = [-Vector3.UnitZ, -Vector3.UnitZ, -Vector3.UnitZ], Colors = [1, 1, 1], Indices = [0, 1, 2],
        };
        (renderers[2].Mesh, renderers[3].Mesh) = (triangle, triangle);
        Loop.Step();
        var (things, lamps) = (renderers[0].Mesh!, renderers[1].Mesh!);
        // Places are relative to the set, so its own 5 along x is missing. The corner (1, 0, 0)
        // becomes (2, 1, 0) in the first part and, turned around, (-1, 3, 0) in the second.
        Assert.Equal(
            [new(0, 1, 0), new(0, 3, 0), new(2, 1, 0), new(0, 3, 0), new(0, 4, 0), new(-1, 3, 0)],
            things.Positions.Select(place => Vector3.Round(place)));
        Assert.Equal([0, 1, 2, 3, 4, 5], things.Indices);
        Assert.Equal(Vector3.UnitZ, Vector3.Round(things.Normals[5]));
        Assert.All(renderers[2..], part => Assert.False(part.Enabled));
        // A lamp has four vertices: 3 is the first lamp's last, 4 the second's first. Uv1 holds
        // the scale, then the offset 7 plus the lamp's number.
        Assert.Equal((new(0, 1, 0), new Vector4(.2f, 7, 0, 0)), (lamps.Positions[3], lamps.Uv1[3]));
        Assert.Equal((new(0, 3, 0), new Vector4(.2f, 8, 0, 0)), (lamps.Positions[4], lamps.Uv1[4]));
    }
}
