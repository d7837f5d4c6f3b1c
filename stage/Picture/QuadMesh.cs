using Engine;

namespace DALU2.Live;

/// <summary>
/// Quads that are written anew in every frame: shadows, beams, flares, spots. It only makes new arrays for more quads than ever before. The
/// texture's place lies in "uv0", light or colour in "uv1": as numbers, since light may exceed 1.
/// </summary>
public sealed class QuadMesh(string name)
{
    int count;

    public Mesh Mesh { get; } = new() { Name = name };

    public void Begin() => count = 0;

    /// <param name="sprite">Left, bottom, width and height in its texture.</param>
    public void Add(Vector3 topLeft, Vector3 topRight, Vector3 bottomLeft, Vector3 bottomRight, Vector4 sprite, Vector4 light)
    {
        float left = sprite.X, right = sprite.X + sprite.Z, bottom = sprite.Y, top = sprite.Y + sprite.W;
        Add(topLeft, topRight, bottomLeft, bottomRight, new(left, top, 1), new(right, top, 1), new(left, bottom, 1), new(right, bottom, 1), light);
    }

    /// <summary>With a third coordinate by which the shader divides the others, see <see cref="LiveMeshUtil"/>.</summary>
    public void Add(Vector3 topLeft, Vector3 topRight, Vector3 bottomLeft, Vector3 bottomRight,
        Vector3 topLeftUV, Vector3 topRightUV, Vector3 bottomLeftUV, Vector3 bottomRightUV, Vector4 light)
    {
        int i = count++ * 4;
        if (i == Mesh.Positions.Length) Grow();
        (Mesh.Positions[i], Mesh.Positions[i + 1], Mesh.Positions[i + 2], Mesh.Positions[i + 3]) = (topLeft, topRight, bottomLeft, bottomRight);
        (Mesh.Uv0[i], Mesh.Uv0[i + 1], Mesh.Uv0[i + 2], Mesh.Uv0[i + 3]) = (new(topLeftUV, 0), new(topRightUV, 0), new(bottomLeftUV, 0), new(bottomRightUV, 0));
        Mesh.Uv1.AsSpan(i, 4).Fill(light);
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
        // What is left over has no size.
        Mesh.Positions.AsSpan(count * 4).Clear();
        Mesh.Changed();
        return count > 0;
    }
}
