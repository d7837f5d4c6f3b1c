namespace Tavit;

/// <summary>Tells all shaders how its object is turned, as for a light that they compute themselves.</summary>
[Runs(Late = LateOrder.GlobalShaderValues)]
public sealed class SetTransformToShader : Component
{
    [Authored] string rightDirParam = "_LightRightDir", upDirParam = "_LightUpDir";
    PropertyId rightDirParamId, upDirParamId;

    protected override void OnCreated() => (rightDirParamId, upDirParamId) = (rightDirParam, upDirParam);

    protected override void OnLateUpdate()
    {
        Shader.Globals.Set(rightDirParamId, Transform.Right);
        Shader.Globals.Set(upDirParamId, Transform.Up);
    }
}
