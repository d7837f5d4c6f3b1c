namespace DALU2.Live;

public enum MaterialPropertyType
{
    None = 0, Float = 10, Color = 20, Vector = 30, VectorArray = 31, Texture = 40, Matrix = 50, MatrixArray = 51,
}

/// <summary>One value for shaders on its way to whatever it is meant for.</summary>
public readonly record struct MaterialPropertyInfo(PropertyId PropertyId, MaterialPropertyType Type)
{
    public float FloatValue { get; init; }
    public Color ColorValue { get; init; }
    public Vector4 VectorValue { get; init; }
    public Vector4[]? VectorArray { get; init; }
    public Texture? TextureValue { get; init; }
    public Matrix4x4 Matrix4X4 { get; init; }
    public Matrix4x4[]? Matrix4X4Array { get; init; }

    public void WriteTo(ShaderValues target)
    {
        switch (Type)
        {
            case MaterialPropertyType.Float: target.Set(PropertyId, FloatValue); break;
            case MaterialPropertyType.Color: target.Set(PropertyId, ColorValue); break;
            case MaterialPropertyType.Vector: target.Set(PropertyId, VectorValue); break;
            case MaterialPropertyType.VectorArray: target.SetArray(PropertyId, VectorArray); break;
            case MaterialPropertyType.Matrix: target.Set(PropertyId, Matrix4X4); break;
            case MaterialPropertyType.MatrixArray: target.SetArray(PropertyId, Matrix4X4Array); break;
            // None keeps the one before.
            case MaterialPropertyType.Texture when TextureValue != null: target.Set(PropertyId, TextureValue); break;
        }
    }
}

/// <summary>Takes values for shaders and knows where they belong. Nothing on the stage writes into shared materials.</summary>
public abstract class MaterialPropertySetter : TimelineTarget
{
    /// <summary>Of several values for one property in a frame, the last one counts.</summary>
    public abstract void SetProperty(in MaterialPropertyInfo info);

    /// <param name="material">None brings back what the scene gave, where that was kept.</param>
    public abstract void SetMaterial(Material? material);

    /// <summary>Takes all values away again.</summary>
    public abstract void Clear();

    public override void Rest()
    {
        base.Rest();
        Clear();
    }

    public void SetFloat(PropertyId id, float value) => SetProperty(new(id, MaterialPropertyType.Float) { FloatValue = value });

    public void SetColor(PropertyId id, Color value) => SetProperty(new(id, MaterialPropertyType.Color) { ColorValue = value });

    public void SetVector(PropertyId id, Vector4 value) => SetProperty(new(id, MaterialPropertyType.Vector) { VectorValue = value });

    public void SetVectorArray(PropertyId id, Vector4[] value) => SetProperty(new(id, MaterialPropertyType.VectorArray) { VectorArray = value });

    /// <param name="value">None keeps the one before.</param>
    public void SetTexture(PropertyId id, Texture? value)
    {
        if (value != null) SetProperty(new(id, MaterialPropertyType.Texture) { TextureValue = value });
    }

    public void SetMatrix(PropertyId id, Matrix4x4 value) => SetProperty(new(id, MaterialPropertyType.Matrix) { Matrix4X4 = value });

    public void SetMatrixArray(PropertyId id, Matrix4x4[] value) =>
        SetProperty(new(id, MaterialPropertyType.MatrixArray) { Matrix4X4Array = value });
}

static class RendererMaterial
{
    /// <summary>On the first part of the mesh; the others keep theirs.</summary>
    public static void ShowMaterial(this Renderer renderer, Material material) => renderer.Materials = [material, .. renderer.Materials.Skip(1)];
}
