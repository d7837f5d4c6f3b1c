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
        isOld = false;
        capacity = Math.Max(capacity, Math.Max(size, length * sizeof(Vector4)));
        // New memory each time: the card may still read the old one.
        gl.BufferData(BufferTargetARB.UniformBuffer, (nuint)capacity, null, BufferUsageARB.StreamDraw);
        gl.BufferSubData<Vector4>(BufferTargetARB.UniformBuffer, 0, Values);
    }
}
