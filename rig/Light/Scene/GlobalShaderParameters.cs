namespace Tavit;

/// <summary>Tells all shaders authored values by their names.</summary>
[Runs(Late = LateOrder.GlobalShaderValues)]
public sealed class GlobalShaderParameters : Component
{
    public abstract class Parameter
    {
        [Authored] public string name = "";

        PropertyId? id;

        protected PropertyId Id => id ??= name;

        internal abstract void Write();
    }

    public sealed class BoolParameter : Parameter
    {
        [Authored] public bool value;

        internal override void Write() => Shader.Globals.Set(Id, value ? 1 : 0);
    }

    public sealed class FloatParameter : Parameter
    {
        [Authored] public float value;

        internal override void Write() => Shader.Globals.Set(Id, value);
    }

    public sealed class ColorParameter : Parameter
    {
        [Authored] public Color color = Color.White;

        internal override void Write() => Shader.Globals.Set(Id, color);
    }

    public sealed class VectorParameter : Parameter
    {
        [Authored] public Vector4 value;

        internal override void Write() => Shader.Globals.Set(Id, value);
    }

    public sealed class TextureParameter : Parameter
    {
        [Authored] public Texture? texture;

        internal override void Write() => Shader.Globals.Set(Id, texture);
    }

    [Authored] public BoolParameter[] boolParameters = [];
    [Authored] public FloatParameter[] floatParameters = [];
    [Authored] public ColorParameter[] colorParameters = [];
    [Authored] public VectorParameter[] vectorParameters = [];
    [Authored] public TextureParameter[] textureParameters = [];
    /// <summary>Without a texture it leaves the one of other components alone.</summary>
    [Authored] public TextureParameter? brdfSpecularLookup = new() { name = "_SpecularBRDFMap" };

    protected override void OnLateUpdate()
    {
        if (brdfSpecularLookup?.texture != null) brdfSpecularLookup.Write();
        foreach (Parameter[] list in (ReadOnlySpan<Parameter[]>)[boolParameters, floatParameters, colorParameters, vectorParameters, textureParameters])
            foreach (var parameter in list) parameter.Write();
    }
}

/// <summary>Tells all shaders one vector of its object under an authored name.</summary>
[Runs(Late = LateOrder.GlobalShaderValues)]
public abstract class TransformShaderParameter(string name) : Component
{
    [Authored] string parameterName = name;
    PropertyId id;

    private protected abstract Vector4 Value { get; }

    protected override void OnCreated() => id = parameterName;

    protected override void OnLateUpdate() => Shader.Globals.Set(id, Value);
}

/// <summary>Towards where a light comes from that shines along its forward axis.</summary>
public sealed class GlobalShaderDirectionParameter() : TransformShaderParameter("_KeyLightDir")
{
    private protected override Vector4 Value => new(-Transform.Forward.Normal(), 0);
}

public sealed class GlobalShaderPositionParameter() : TransformShaderParameter("PointLightPos")
{
    private protected override Vector4 Value => new(Transform.Position, 1);
}

/// <summary>Mist over the ground and in the distance, for shaders that know it.</summary>
public sealed class FogController : Component
{
    static readonly PropertyId FogColorProperty = "_FogColor", FogParametersProperty = "_FogParameters";

    /// <summary>Beyond everything.</summary>
    static readonly Vector4 NoFog = new(-201, -200, 6000, 6001);

    [Authored] public bool enableFog = true;
    [Authored] public Color color = Color.Clear;
    [Authored] public float minHeight, maxHeight = 1, minDistance = 1, maxDistance = 2;

    protected override void OnUpdate()
    {
        Shader.Globals.Set(FogColorProperty, color);
        Shader.Globals.Set(FogParametersProperty, enableFog ? new(minHeight, maxHeight, minDistance, maxDistance) : NoFog);
    }
}
