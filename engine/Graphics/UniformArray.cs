using Silk.NET.OpenGL;

namespace Engine;

/// <summary>Many vectors for a shader, in a buffer of their own: plain uniforms would run out of room.</summary>
sealed class UniformArray
{
    Vector4[] values = [];
    int length, capacity;
    uint buffer;
    bool isOld;

    ~UniformArray() => GraphicsDevice.Release(GraphicsObject.Buffer, buffer);

    public ReadOnlySpan<Vector4> Values => values.AsSpan(0, length);

    /// <summary>The memory for new values, to be filled before the next drawing.</summary>
    public Span<Vector4> Write(int length)
    {
        if (values.Length < length) values = new Vector4[length];
        // What a shorter array leaves out reads as zero.
        if (length < this.length) values.AsSpan(length, this.length - length).Clear();
        (this.length, isOld) = (length, true);
        return values.AsSpan(0, length);
    }

    /// <param name="size">What the shader declares; the buffer is never smaller.</param>
    public unsafe void Bind(uint place, int size)
    {
        var gl = GraphicsDevice.Gl;
        if (buffer == 0) buffer = gl.GenBuffer();
        gl.BindBufferBase(BufferTargetARB.UniformBuffer, place, buffer);
        if (!isOld && capacity >= size) return;
        if (values.Length * sizeof(Vector4) < size) Array.Resize(ref values, (size + sizeof(Vector4) - 1) / sizeof(Vector4));
        capacity = values.Length * sizeof(Vector4);
        fixed (Vector4* data = values) gl.BufferData(BufferTargetARB.UniformBuffer, (nuint)capacity, data, BufferUsageARB.StreamDraw);
        isOld = false;
    }
}
