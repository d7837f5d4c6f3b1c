namespace Tavit;

/// <summary>
/// Takes away the seams between meshes: where vertices of several of them lie at one place, all get the same normal. Further meshes may take the
/// result over. Blend shapes move no normals here, so they need no care. Figures that the game ships have it done by the content's builder already.
/// </summary>
public sealed class AverageEdgeNormals : Component
{
    /// <summary>Patterns for the names of objects.</summary>
    [Authored] public string[] objectsToAverage = [], copyTargets = [];
    [Authored] public float positionThreshold = .0001f;

    protected override void OnStarted() => AverageEdgeVertexNormals(FindMeshes(objectsToAverage), FindMeshes(copyTargets), positionThreshold);

    /// <summary>Its own: others may have the same mesh, and keep their normals.</summary>
    List<Mesh> FindMeshes(string[] patterns)
    {
        var meshes = new List<Mesh>();
        foreach (var renderer in patterns.SelectMany(pattern => Object.FindChildComponentsByRegularExpression<Renderer>(pattern)).Distinct())
        {
            if (renderer.Mesh is not { } shared) continue;
            var own = Mesh.Read(shared.ToBytes());
            renderer.Mesh = own;
            meshes.Add(own);
        }
        return meshes;
    }

    public static void AverageEdgeVertexNormals(IReadOnlyList<Mesh> meshesToAverage, IReadOnlyList<Mesh> copyTargetMeshes, float positionThreshold)
    {
        var places = new VertexGrid(meshesToAverage, positionThreshold);
        var averaged = meshesToAverage.Select(mesh => mesh.Normals.ToArray()).ToArray();
        for (int i = 0; i < meshesToAverage.Count; i++)
            for (int vertex = 0; vertex < meshesToAverage[i].Positions.Length; vertex++)
            {
                var sum = Vector3.Zero;
                bool isShared = false;
                foreach (var (mesh, other) in places.At(meshesToAverage[i].Positions[vertex]))
                {
                    sum += meshesToAverage[mesh].Normals[other];
                    isShared |= mesh != i;
                }
                if (isShared) averaged[i][vertex] = sum.Normal();
            }
        for (int i = 0; i < averaged.Length; i++) Give(meshesToAverage[i], averaged[i]);

        var targets = new VertexGrid(copyTargetMeshes, positionThreshold);
        foreach (var source in meshesToAverage)
            for (int vertex = 0; vertex < source.Positions.Length; vertex++)
                foreach (var (mesh, other) in targets.At(source.Positions[vertex])) copyTargetMeshes[mesh].Normals[other] = source.Normals[vertex];
        foreach (var target in copyTargetMeshes) target.Changed();
    }

    static void Give(Mesh mesh, Vector3[] normals)
    {
        mesh.Normals = normals;
        mesh.Changed();
    }

    /// <summary>Vertices of several meshes by their places, each in its mesh's own space.</summary>
    sealed class VertexGrid
    {
        readonly Dictionary<(int, int, int), List<(int Mesh, int Vertex)>> cells = [];
        readonly IReadOnlyList<Mesh> meshes;
        readonly float distance;

        public VertexGrid(IReadOnlyList<Mesh> meshes, float distance)
        {
            (this.meshes, this.distance) = (meshes, distance);
            for (int i = 0; i < meshes.Count; i++)
                for (int vertex = 0; vertex < meshes[i].Positions.Length; vertex++)
                {
                    var cell = CellOf(meshes[i].Positions[vertex]);
                    if (!cells.TryGetValue(cell, out var list)) cells[cell] = list = [];
                    list.Add((i, vertex));
                }
        }

        (int X, int Y, int Z) CellOf(Vector3 place) =>
            ((int)MathF.Floor(place.X / distance), (int)MathF.Floor(place.Y / distance), (int)MathF.Floor(place.Z / distance));

        public IEnumerable<(int Mesh, int Vertex)> At(Vector3 place)
        {
            var (x, y, z) = CellOf(place);
            for (int i = 0; i < 27; i++)
            {
                if (!cells.TryGetValue((x + i % 3 - 1, y + i / 3 % 3 - 1, z + i / 9 - 1), out var list)) continue;
                foreach (var vertex in list)
                    if (Vector3.Distance(meshes[vertex.Mesh].Positions[vertex.Vertex], place) <= distance) yield return vertex;
            }
        }
    }
}
