namespace Tavit;

/// <summary>Is drawn as a flat mesh over everything within its reach, so that it costs only the pixels that it lights.</summary>
public sealed class PBRDeferredPointLight : PhysicalLight
{
    static readonly PropertyId ColorAndAreaRadius = "_ColorAndAreaRadius", WorldPosition = "_WorldPosition";

    [Authored] public Shader? pointLightShader;
    /// <summary>Sees the mesh, which always faces it.</summary>
    [Authored] public Camera? pointLightCamera;
    [Authored] public float range = 10, areaLightRadius;
    /// <summary>Of the mesh for a reach of one metre.</summary>
    [Authored] public float meshScale = .1f;

    Material? material;

    protected override void OnStarted()
    {
        if (Object.Get<Renderer>() is { } renderer) renderer.Enabled = true;
        ReacquireMaterial();
    }

    public void ReacquireMaterial()
    {
        if (material != null || pointLightShader == null) return;
        material = new(pointLightShader);
        if (Object.Get<Renderer>() is { } renderer) renderer.Materials = [material];
    }

    public void ComputeLightColorAndRange(out Color lightColor, out float lightRange) =>
        (lightColor, lightRange) = (ComputeLightColor(), Lamp?.Range ?? range);

    protected override void OnLateUpdate()
    {
        areaLightRadius = MathF.Max(areaLightRadius, 0);
        ComputeLightColorAndRange(out var light, out float reach);
        ReacquireMaterial();
        if (material == null || pointLightCamera.Alive() is not { } camera) return;
        reach = MathF.Max(reach, .001f);
        Transform.LocalScale = new(reach * meshScale, 1, reach * meshScale);
        Transform.Rotation = Turn.Look(-camera.Transform.Forward, camera.Transform.Up) * Turn.FromAngles(90, 0, 0);
        material.Set(ColorAndAreaRadius, light with { A = areaLightRadius });
        material.Set(WorldPosition, new Vector4(Transform.Position, 1 / (reach * reach)));
    }
}
