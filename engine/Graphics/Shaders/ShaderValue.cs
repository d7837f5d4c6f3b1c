namespace Engine;

enum ValueKind { None, Number, Vector, Color, Matrix, Texture, Array }

/// <summary>One value for shaders. It is kept when it is taken away, so that setting it again allocates nothing.</summary>
sealed class ShaderValue
{
    static long lastVersion;

    public ValueKind Kind { get; private set; }

    /// <summary>No two values ever share a version: a value that was sent needn't be sent again.</summary>
    public long Version { get; private set; }

    /// <summary>As set.</summary>
    public Vector4 Given { get; private set; }

    /// <summary>As shaders get it: colours are linear.</summary>
    public Vector4 Sent { get; private set; }

    public Matrix4x4 Matrix { get; private set; }

    public Texture? Texture { get; private set; }

    public UniformArray? Array { get; private set; }

    public void Set(ValueKind kind, Vector4 value)
    {
        if (Kind == kind && Given == value) return;
        Change(kind);
        Given = value;
        Sent = kind == ValueKind.Color ? Color.FromVector(value).ToLinear().Vector : value;
    }

    public void Set(in Matrix4x4 value)
    {
        if (Kind == ValueKind.Matrix && Matrix == value) return;
        Change(ValueKind.Matrix);
        Matrix = value;
    }

    public void Set(Texture? value)
    {
        if (Kind == ValueKind.Texture && Texture == value) return;
        Change(value == null ? ValueKind.None : ValueKind.Texture);
        Texture = value;
    }

    /// <summary>The array's memory, to be filled at once.</summary>
    public Span<Vector4> SetArray(int length)
    {
        Change(ValueKind.Array);
        Array ??= new();
        return Array.Write(length);
    }

    public void CopyFrom(ShaderValue other)
    {
        if (other.Kind == ValueKind.Array) other.Array!.Values.CopyTo(SetArray(other.Array.Values.Length));
        else
        {
            Change(other.Kind);
            (Given, Sent, Matrix, Texture) = (other.Given, other.Sent, other.Matrix, other.Texture);
        }
    }

    public void Clear()
    {
        if (Kind == ValueKind.None) return;
        Change(ValueKind.None);
        Texture = null;
    }

    void Change(ValueKind kind) => (Kind, Version) = (kind, ++lastVersion);
}
