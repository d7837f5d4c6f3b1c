namespace DALU2.Live;

/// <summary>Draws many still things at once: when the show opens, their meshes become one. They share its material.</summary>
public sealed class MergeMesh : Component
{
    [Authored] MeshRenderer _meshFilter = null!;
    /// <summary>Merged with all that hangs below them.</summary>
    [Authored] List<SceneObject> _targetObjects = [];

    protected override void OnStarted()
    {
        List<Vector3> positions = [], normals = [];
        List<uint> colors = [];
        List<int> indices = [];
        var toOwn = _meshFilter.Transform.WorldInverse;
        foreach (var part in _targetObjects.SelectMany(target => target.FindAll<MeshRenderer>()))
        {
            var (mesh, way) = (part.Mesh!, part.Transform.World * toOwn);
            // Flat things stay upright to their surface.
            Matrix4x4.Invert(way, out var back);
            var turn = Matrix4x4.Transpose(back);
            indices.AddRange(mesh.Indices.Select(index => index + positions.Count));
            positions.AddRange(mesh.Positions.Select(place => Vector3.Transform(place, way)));
            normals.AddRange(mesh.Normals.Select(normal => Vector3.Normalize(Vector3.TransformNormal(normal, turn))));
            colors.AddRange(mesh.Colors);
            part.Enabled = false;
        }
        var merged = new Mesh { Name = Object.Name, Positions = [.. positions], Normals = [.. normals], Colors = [.. colors], Indices = [.. indices] };
        merged.Changed();
        _meshFilter.Mesh = merged;
    }
}
