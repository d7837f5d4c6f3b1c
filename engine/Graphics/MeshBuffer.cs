using System.Runtime.CompilerServices;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>A mesh on the graphics card. It follows the mesh's version; positions can be replaced alone.</summary>
sealed class MeshBuffer
{
    uint vertices, positions, others, indices, ways;
    int version = -1;

    ~MeshBuffer()
    {
        GraphicsDevice.Release(GraphicsObject.VertexArray, vertices);
        GraphicsDevice.Release(GraphicsObject.Buffer, positions);
        GraphicsDevice.Release(GraphicsObject.Buffer, others);
        GraphicsDevice.Release(GraphicsObject.Buffer, indices);
        GraphicsDevice.Release(GraphicsObject.Buffer, ways);
    }

    /// <summary>The buffer that all renderers of a mesh share, up to date.</summary>
    public static MeshBuffer Of(Mesh mesh)
    {
        var buffer = mesh.Buffer ??= new();
        buffer.Refresh(mesh);
        return buffer;
    }

    /// <returns>True when the mesh was sent anew.</returns>
    public bool Refresh(Mesh mesh)
    {
        if (version == mesh.Version) return false;
        var gl = GraphicsDevice.Gl;
        var usage = version < 0 ? BufferUsageARB.StaticDraw : BufferUsageARB.DynamicDraw;
        if (version < 0) (vertices, positions, others, indices) = (gl.GenVertexArray(), gl.GenBuffer(), gl.GenBuffer(), gl.GenBuffer());
        version = mesh.Version;
        SetPositions(mesh.Positions);
        Connect<Vector3>(VertexInput.Position, mesh.Positions, 0);
        SendOthers(mesh, usage);
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, indices);
        gl.BufferData<int>(BufferTargetARB.ElementArrayBuffer, mesh.Indices, usage);
        return true;
    }

    public void SetPositions(ReadOnlySpan<Vector3> points)
    {
        Pipeline.UseVertices(vertices);
        GraphicsDevice.Gl.BindBuffer(BufferTargetARB.ArrayBuffer, positions);
        GraphicsDevice.Gl.BufferData(BufferTargetARB.ArrayBuffer, points, BufferUsageARB.DynamicDraw);
    }

    /// <summary>Gives each vertex a way to the world of its own: the first three columns of a matrix.</summary>
    public unsafe void SetWays(ReadOnlySpan<Vector4> columns)
    {
        var gl = GraphicsDevice.Gl;
        Pipeline.UseVertices(vertices);
        bool isNew = ways == 0;
        if (isNew) ways = gl.GenBuffer();
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, ways);
        gl.BufferData(BufferTargetARB.ArrayBuffer, columns, BufferUsageARB.StreamDraw);
        for (uint i = 0; isNew && i < 3; i++)
        {
            uint input = (uint)VertexInput.Way0 + i, size = (uint)sizeof(Vector4);
            gl.EnableVertexAttribArray(input);
            gl.VertexAttribPointer(input, 4, VertexAttribPointerType.Float, false, 3 * size, (void*)(i * size));
        }
    }

    public void Draw(SubMesh part)
    {
        Pipeline.UseVertices(vertices);
        Pipeline.DrawIndexed(part.Start, part.Count);
    }

    /// <summary>One array after the other.</summary>
    unsafe void SendOthers(Mesh mesh, BufferUsageARB usage)
    {
        GraphicsDevice.Gl.BindBuffer(BufferTargetARB.ArrayBuffer, others);
        int size = Size(mesh.Normals) + Size(mesh.Colors) + Size(mesh.Uv0) + Size(mesh.Uv1) + Size(mesh.Uv2);
        GraphicsDevice.Gl.BufferData(BufferTargetARB.ArrayBuffer, (nuint)size, null, usage);
        int offset = 0;
        offset = Send(VertexInput.Normal, mesh.Normals, offset);
        offset = Send(VertexInput.Color, mesh.Colors, offset);
        offset = Send(VertexInput.Uv0, mesh.Uv0, offset);
        offset = Send(VertexInput.Uv1, mesh.Uv1, offset);
        Send(VertexInput.Uv2, mesh.Uv2, offset);
    }

    static int Size<T>(T[] items) => items.Length * Unsafe.SizeOf<T>();

    static int Send<T>(VertexInput input, T[] items, int offset) where T : unmanaged
    {
        GraphicsDevice.Gl.BufferSubData<T>(BufferTargetARB.ArrayBuffer, offset, items);
        Connect(input, items, offset);
        return offset + Size(items);
    }

    static unsafe void Connect<T>(VertexInput input, T[] items, int offset) where T : unmanaged
    {
        var gl = GraphicsDevice.Gl;
        if (items.Length == 0)
        {
            gl.DisableVertexAttribArray((uint)input);
            return;
        }
        gl.EnableVertexAttribArray((uint)input);
        if (typeof(T) == typeof(uint)) gl.VertexAttribPointer((uint)input, 4, VertexAttribPointerType.UnsignedByte, true, 0, (void*)offset);
        else gl.VertexAttribPointer((uint)input, sizeof(T) / sizeof(float), VertexAttribPointerType.Float, false, 0, (void*)offset);
    }
}
