/*
 * Turns one mesh vertex into a rest position plus one offset for each blend shape, so its place
 * can be followed without deforming the mesh. CreateByClosestPosition picks the vertex and gathers
 * its offsets once. Afterwards CacheBlendShapeWeights fills an array with a renderer's weights,
 * and ComputeLocalPosition or ComputeLocalXY adds the weighted offsets. Offsets and weights must
 * both be in the order of the mesh's blend shapes.
 */
namespace Tavit;

/// <summary>Follows one vertex of a mesh through its blend shapes.</summary>
public readonly struct BlendShapeVertexUpdater(Vector3 initialPosition, Vector3[] positionOffsets)
{
    /// <summary>What lies further away than so many metres isn't near.</summary>
    const float Furthest = 1000;

    readonly Vector3[] positionOffsets = positionOffsets;

    public Vector3 InitialLocalPosition { get; } = initialPosition;

    /// <param name="flattenZ">Only x and y decide what is near.</param>
    public static BlendShapeVertexUpdater CreateByClosestPosition(Mesh mesh, Vector3 closestLocalPosition, bool flattenZ)
    {
        int vertex = FindClosestVertexIndex(mesh.Positions, closestLocalPosition, flattenZ);
        if (vertex < 0)
        {
            Log.Warning($"The mesh \"{mesh.Name}\" has no vertex near {closestLocalPosition}; nothing there will move with it.");
            // Zero offsets for each shape keep the result usable: the point simply stays where it
            // was asked for.
            return new(closestLocalPosition, new Vector3[mesh.BlendShapes.Length]);
        }
        // A shape lists only some vertices, with Offsets parallel to Vertices; a vertex it doesn't
        // list gets a zero offset.
        return new(mesh.Positions[vertex], [.. mesh.BlendShapes.Select(shape =>
            Array.IndexOf(shape.Vertices, vertex) is >= 0 and var place ? shape.Offsets[place] : default)]);
    }

    /// <returns>-1 when there is none near enough.</returns>
    public static int FindClosestVertexIndex(ReadOnlySpan<Vector3> vertices, Vector3 closestLocalPosition, bool flattenZ)
    {
        // Starts at the squared limit because squared lengths are compared; among equally near
        // vertices the first wins.
        var (best, nearest) = (-1, Furthest * Furthest);
        for (int i = 0; i < vertices.Length; i++)
        {
            var way = vertices[i] - closestLocalPosition;
            if (flattenZ) way.Z = 0;
            if (way.LengthSquared() < nearest) (best, nearest) = (i, way.LengthSquared());
        }
        return best;
    }

    /// <summary>Reads a renderer's present weights as shares.</summary>
    public static void CacheBlendShapeWeights(SkinnedRenderer renderer, bool clampWeights, float[] weights)
    {
        for (int i = 0; i < weights.Length; i++)
            weights[i] = clampWeights ? Math.Clamp(renderer.GetShape(i), 0, 1) : renderer.GetShape(i);
    }

    /// <summary>
    /// Needs at least as many weights as there are offsets, or the indexing throws.
    /// </summary>
    public Vector3 ComputeLocalPosition(ReadOnlySpan<float> blendShapeWeights)
    {
        var position = InitialLocalPosition;
        for (int i = 0; i < positionOffsets.Length; i++) position += positionOffsets[i] * blendShapeWeights[i];
        return position;
    }

    public Vector2 ComputeLocalXY(ReadOnlySpan<float> blendShapeWeights) => ComputeLocalPosition(blendShapeWeights) is var p ? new(p.X, p.Y) : default;
}
