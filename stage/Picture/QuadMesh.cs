namespace DALU2.Live;

/// <summary>The upper or lower edge of a quad. A third texture coordinate divides the others, see <see cref="LiveMeshUtil"/>.</summary>
/// <param name="Light">As numbers, since light may exceed 1.</param>
public readonly record struct QuadEdge(Vector3 Left, Vector3 Right, Vector3 LeftUV, Vector3 RightUV, Vector4 Light);

/// <summary>
/// Quads that are written anew in every frame: shadows, beams, flares, spots. It only makes new arrays for more quads than ever before.
/// "uv0" has the place in the texture, "uv1" the light.
/// </summary>
/// <param name="isInWorld">See <see cref="Mesh.IsInWorld"/>.</param>
public sealed class QuadMesh(string name, bool isInWorld = false)
{
    int count;

    public Mesh Mesh { get; } = new() { Name = name, IsInWorld = isInWorld };

    public void Begin() => count = 0;

    /// <param name="sprite">Left, bottom, width and height in its texture.</param>
    /// <param name="depth">A third coordinate for all corners.</param>
    public void Add(Vector3 topLeft, Vector3 topRight, Vector3 bottomLeft, Vector3 bottomRight, Vector4 sprite, Vector4 light, float depth = 1)
    {
        float left = sprite.X, right = sprite.X + sprite.Z, bottom = sprite.Y, top = sprite.Y + sprite.W;
        Add(new(topLeft, topRight, new(left, top, depth), new(right, top, depth), light),
            new(bottomLeft, bottomRight, new(left, bottom, depth), new(right, bottom, depth), light));
    }

    public void Add(in QuadEdge top, in QuadEdge bottom)
    {
        int i = count++ * 4;
        if (i == Mesh.Positions.Length) Grow();
        Set(i, in top);
        Set(i + 2, in bottom);
    }

    void Set(int i, in QuadEdge edge)
    {
        (Mesh.Positions[i], Mesh.Positions[i + 1]) = (edge.Left, edge.Right);
        (Mesh.Uv0[i], Mesh.Uv0[i + 1]) = (new(edge.LeftUV, 0), new(edge.RightUV, 0));
        Mesh.Uv1[i] = Mesh.Uv1[i + 1] = edge.Light;
    }

    void Grow()
    {
        int quads = Math.Max(Mesh.Positions.Length / 2, 16);
        Array.Resize(ref Mesh.Positions, quads * 4);
        Array.Resize(ref Mesh.Uv0, quads * 4);
        Array.Resize(ref Mesh.Uv1, quads * 4);
        Mesh.Indices = [.. Enumerable.Range(0, quads).SelectMany(static i => (int[])[i * 4, i * 4 + 1, i * 4 + 2, i * 4 + 2, i * 4 + 1, i * 4 + 3])];
    }

    /// <returns>False when there is nothing to draw.</returns>
    public bool End()
    {
        // What is left over has no size, and no light where a shader gives it one.
        Mesh.Positions.AsSpan(count * 4).Fill(count > 0 ? Mesh.Positions[0] : default);
        Mesh.Uv1.AsSpan(count * 4).Clear();
        Mesh.Changed();
        return count > 0;
    }
}
