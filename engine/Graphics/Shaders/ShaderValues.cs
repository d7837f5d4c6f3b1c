using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Values for shaders by the names of their properties.</summary>
/// <remarks>
/// When something is drawn, the nearest value counts: that of the material slot's <see cref="PropertyBlock"/>, of the renderer's, of the
/// <see cref="Material"/>, then <see cref="Shader.Globals"/>, then the default in the shader's text.
/// </remarks>
public abstract class ShaderValues
{
    readonly Dictionary<int, ShaderValue> values = [];

    /// <summary>True when a value is set here.</summary>
    public virtual bool Has(PropertyId id) => FindOwn(id) != null;

    public void Set(PropertyId id, float value) => Own(id).Set(ValueKind.Number, new(value, 0, 0, 0));

    public void Set(PropertyId id, int value) => Own(id).Set(ValueKind.Number, new(value, 0, 0, 0));

    /// <summary>A vector goes out as it is.</summary>
    public void Set(PropertyId id, Vector4 value) => Own(id).Set(ValueKind.Vector, value);

    public void Set(PropertyId id, Vector3 value) => Own(id).Set(ValueKind.Vector, new(value, 0));

    public void Set(PropertyId id, Vector2 value) => Own(id).Set(ValueKind.Vector, new(value, 0, 0));

    /// <summary>A colour as seen on screen; shaders get it linear.</summary>
    public void Set(PropertyId id, Color value) => Own(id).Set(ValueKind.Color, value.Vector);

    public void Set(PropertyId id, in Matrix4x4 value) => Own(id).Set(value);

    /// <summary>None takes the value away.</summary>
    public void Set(PropertyId id, Texture? value) => Own(id).Set(value);

    public void SetArray(PropertyId id, ReadOnlySpan<Vector4> items) => items.CopyTo(Own(id).SetArray(items.Length));

    public void SetArray(PropertyId id, ReadOnlySpan<Matrix4x4> items) =>
        MemoryMarshal.Cast<Matrix4x4, Vector4>(items).CopyTo(Own(id).SetArray(items.Length * 4));

    public void SetArray(PropertyId id, ReadOnlySpan<float> items)
    {
        var array = Own(id).SetArray(items.Length);
        for (int i = 0; i < items.Length; i++) array[i] = new(items[i], 0, 0, 0);
    }

    public void SetArray(PropertyId id, ReadOnlySpan<Color> items)
    {
        var array = Own(id).SetArray(items.Length);
        for (int i = 0; i < items.Length; i++) array[i] = items[i].ToLinear().Vector;
    }

    public float GetFloat(PropertyId id) => Find(id)?.Given.X ?? 0;

    public int GetInt(PropertyId id) => (int)GetFloat(id);

    public Vector4 GetVector(PropertyId id) => Find(id)?.Given ?? default;

    /// <summary>The colour as it was set.</summary>
    public Color GetColor(PropertyId id) => Color.FromVector(GetVector(id));

    public Texture? GetTexture(PropertyId id) => Find(id)?.Texture;

    public void Remove(PropertyId id) => FindOwn(id)?.Clear();

    public void Clear()
    {
        foreach (var value in values.Values) value.Clear();
    }

    /// <summary>Takes over all values of another, and only those.</summary>
    public void CopyFrom(ShaderValues other)
    {
        if (other == this) return;
        Clear();
        foreach (var (id, value) in other.values)
            if (value.Kind != ValueKind.None) Own(id).CopyFrom(value);
    }

    /// <summary>What reading and drawing find here.</summary>
    internal virtual ShaderValue? Find(int id) => FindOwn(id);

    internal ShaderValue? FindOwn(int id) => values.TryGetValue(id, out var value) && value.Kind != ValueKind.None ? value : null;

    ShaderValue Own(int id)
    {
        ref var value = ref CollectionsMarshal.GetValueRefOrAddDefault(values, id, out _);
        return value ??= new();
    }
}

/// <summary>Values for one renderer, or one of its material slots, that go before those of the material.</summary>
public sealed class PropertyBlock : ShaderValues;
