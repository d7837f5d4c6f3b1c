namespace Tavit;

/// <summary>The characters' own clock: what shimmers on them stands still with them.</summary>
[Runs(Late = LateOrder.GlobalShaderValues)]
public sealed class CharaShaderTimeUpdater : Component
{
    static readonly PropertyId CharaShaderTime = "_CharaShaderTime";

    [Authored] public float shaderTimeScale = 1;

    public bool IsPaused { get; set; }

    /// <summary>Seconds.</summary>
    public float ShaderTime { get; set; }

    public void ResetShaderTime() => ShaderTime = 0;

    protected override void OnLateUpdate()
    {
        if (!IsPaused) ShaderTime += shaderTimeScale * Time.Delta;
        Shader.Globals.Set(CharaShaderTime, ShaderTime);
    }
}
