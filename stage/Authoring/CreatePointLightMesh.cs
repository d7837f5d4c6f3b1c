namespace DALU2.Live;

/// <summary>Many small lamps in one mesh. Its shader gets their places, and in "uv1" how large each is and its number.</summary>
public sealed class CreatePointLightMesh : Component
{
    public sealed class TargetObjectGroup
    {
        /// <summary>A lamp hangs where each of their children is.</summary>
        [Authored] public List<SceneObject> _targetObjects = [];
        /// <summary>Metres.</summary>
        [Authored] public float _scale = .1f;
        /// <summary>The number of the first lamp.</summary>
        [Authored] public int _indexOffset;
    }

    static readonly Vector4 Corners = new(-1, -1, 2, 2);

    [Authored] MeshRenderer _meshFilter = null!;
    [Authored] List<TargetObjectGroup> _targetObjectGroups = [];

    protected override void OnStarted()
    {
        var lamps = new QuadMesh(Object.Name);
        lamps.Begin();
        foreach (var group in _targetObjectGroups)
            foreach (var (i, lamp) in group._targetObjects.SelectMany(target => target.Transform.Children).Index())
            {
                var place = _meshFilter.Transform.ToLocalPoint(lamp.Position);
                lamps.Add(place, place, place, place, Corners, new(group._scale, group._indexOffset + i, 0, 0));
            }
        lamps.End();
        _meshFilter.Mesh = lamps.Mesh;
    }
}
