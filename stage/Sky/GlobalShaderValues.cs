/*
 * Writes a vector from its object's transform to a global shader property in each late update;
 * subclasses give the vector.
 */
namespace DALU2.Live;

/// <summary>Tells all shaders something about where its object is.</summary>
[Runs(Late = LateOrder.GlobalShaderValues)]
public abstract class GlobalShaderVector : Component
{
    [Authored] string _propertyName = "";
    PropertyId? propertyId;

    protected abstract Vector4 Value { get; }

    protected override void OnLateUpdate()
    {
        // An empty name writes nothing. The id is made at the first write and kept, so a later
        // change of name has no effect.
        if (_propertyName != "") Shader.Globals.Set(propertyId ??= _propertyName, Value);
    }
}

/// <summary>Where it looks.</summary>
public sealed class GlobalShaderDirection : GlobalShaderVector
{
    protected override Vector4 Value => new(Transform.Forward, 0);
}

public sealed class GlobalShaderPosition : GlobalShaderVector
{
    protected override Vector4 Value => new(Transform.Position, 0);
}
