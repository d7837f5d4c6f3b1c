using System.Reflection;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>
/// Many quads that are written anew each frame and drawn in few calls.
/// </summary>
/// <typeparam name="TCorner">
/// What a corner holds. Its fields go to the shader's inputs of the same names: Position, Normal, Color (a packed
/// <see cref="Color.Packed"/>), Uv0, Uv1, Uv2; each a float or a vector.
/// </typeparam>
public sealed class QuadBatch<TCorner> where TCorner : unmanaged
{
    TCorner[] corners = new TCorner[256];
    uint vertices, buffer;
    bool isOld;

    ~QuadBatch()
    {
        GraphicsDevice.Release(GraphicsObject.VertexArray, vertices);
        GraphicsDevice.Release(GraphicsObject.Buffer, buffer);
    }

    /// <summary>Quads written since <see cref="Clear"/>.</summary>
    public int Count { get; private set; }

    /// <summary>What was written, four corners for each quad.</summary>
    public ReadOnlySpan<TCorner> Corners => corners.AsSpan(0, Count * 4);

    public void Clear() => Count = 0;

    /// <summary>The four corners of one more quad, to be filled in an order that goes around it.</summary>
    public Span<TCorner> Add()
    {
        if (corners.Length < (Count + 1) * 4) Array.Resize(ref corners, corners.Length * 2);
        isOld = true;
        return corners.AsSpan(Count++ * 4, 4);
    }

    /// <summary>Draws some of the quads into the current target, in their order.</summary>
    /// <param name="values">Go before the material's own: a texture, a clipping rectangle.</param>
    public void Draw(Material material, int start, int count, PropertyBlock? values = null)
    {
        if (count == 0) return;
        Upload();
        foreach (var pass in material.Shader.Passes)
        {
            if (pass.IsFullScreen) continue;
            Pipeline.Begin(pass, material.Shader, material, values, null, Matrix4x4.Identity);
            Pipeline.UseVertices(vertices);
            Pipeline.DrawIndexed(start * 6, count * 6);
        }
    }

    unsafe void Upload()
    {
        var gl = GraphicsDevice.Gl;
        if (vertices == 0)
        {
            (vertices, buffer) = (gl.GenVertexArray(), gl.GenBuffer());
            Pipeline.UseVertices(vertices);
            gl.BindBuffer(BufferTargetARB.ArrayBuffer, buffer);
            const BindingFlags All = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;
            foreach (var field in typeof(TCorner).GetFields(All)) Connect(field);
        }
        Pipeline.UseVertices(vertices);
        QuadIndices.Bind(Count);
        if (!isOld) return;
        isOld = false;
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, buffer);
        fixed (TCorner* data = corners)
            gl.BufferData(BufferTargetARB.ArrayBuffer, (nuint)(Count * 4 * sizeof(TCorner)), data, BufferUsageARB.StreamDraw);
    }

    static unsafe void Connect(FieldInfo field)
    {
        // A record's fields are named "<Position>k__BackingField".
        string name = field.Name.TrimStart('<').Split('>')[0];
        if (!Enum.TryParse<VertexInput>(name, out var input))
            throw new ArgumentException($"{typeof(TCorner).Name}.{name} fits no input of a shader.");
        nint offset = Marshal.OffsetOf<TCorner>(field.Name);
        bool isPacked = field.FieldType == typeof(uint);
        int parts = isPacked ? 4 : Marshal.SizeOf(field.FieldType) / sizeof(float);
        GraphicsDevice.Gl.EnableVertexAttribArray((uint)input);
        var type = isPacked ? VertexAttribPointerType.UnsignedByte : VertexAttribPointerType.Float;
        GraphicsDevice.Gl.VertexAttribPointer((uint)input, parts, type, isPacked, (uint)Unsafe.SizeOf<TCorner>(), (void*)offset);
    }
}

/// <summary>The places of a mesh's parts among a shader's inputs.</summary>
enum VertexInput { Position, Normal, Color, Uv0, Uv1, Uv2, Way0, Way1, Way2 }

/// <summary>Two triangles for every quad; all batches share them.</summary>
static class QuadIndices
{
    static uint buffer;
    static int count;

    /// <summary>Binds them to the vertex array in use.</summary>
    public static unsafe void Bind(int quads)
    {
        var gl = GraphicsDevice.Gl;
        if (buffer == 0) buffer = gl.GenBuffer();
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, buffer);
        if (quads <= count) return;
        count = (int)BitOperations.RoundUpToPowerOf2((uint)Math.Max(quads, 1024));
        int[] indices = new int[count * 6];
        ReadOnlySpan<int> order = [0, 1, 2, 0, 2, 3];
        for (int i = 0; i < indices.Length; i++) indices[i] = i / 6 * 4 + order[i % 6];
        fixed (int* data = indices)
            gl.BufferData(BufferTargetARB.ElementArrayBuffer, (nuint)(indices.Length * sizeof(int)), data, BufferUsageARB.StaticDraw);
    }
}
