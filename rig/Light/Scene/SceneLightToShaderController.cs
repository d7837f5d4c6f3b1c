namespace Tavit;

/// <summary>
/// Gives the figures' shaders the lamps of the scene: up to four directions, four points and five spots. Of more lamps the first ones in the
/// scene's order count, so that none takes another's place while they move.
/// </summary>
[Runs(Late = LateOrder.GlobalShaderValues)]
public sealed class SceneLightToShaderController : Component
{
    /// <summary>May forbid lamps.</summary>
    public interface ILightArbiter
    {
        bool ShouldGlobalControllerUseLight(SceneLight light);
    }

    public const int MaxActiveLightCount = 4, MaxActiveSpotLightCount = 5;
    const string Keyword = "SCENE_LIGHTS";

    static readonly PropertyId MaxBrightness = "_CharaShaderMaxBrightness", ShadowColor = "_CharaShadowColor", Additive = "_AdditiveColor",
        AdditiveData = "_AdditiveColorData";

    /// <summary>The values of one lamp. Directions have no place, points no direction.</summary>
    sealed class Slot(SceneLightType type, int number)
    {
        readonly PropertyId position = $"_{type}LightPos{number}", direction = $"_{type}LightDir{number}", color = $"_{type}LightColor{number}";

        public void Write(SceneLight? light)
        {
            var values = Shader.Globals;
            bool isSpot = type == SceneLightType.Spot;
            if (type != SceneLightType.Directional)
            {
                float range = MathF.Max(light?.Range ?? 1, .001f);
                values.Set(position, light == null ? default : new Vector4(light.Transform.Position, 1 / (range * range)));
            }
            if (type != SceneLightType.Point)
                values.Set(direction, light == null ? isSpot ? default : Vector4.UnitX
                    : new Vector4(-light.Transform.Forward, isSpot ? MathF.Cos(light.SpotAngle * MathF.PI / 360) : 0));
            var lit = light == null ? default : light.Color.Times(light.Intensity).ToLinear().Vector;
            values.Set(color, isSpot ? light == null ? new(1, 0, 0, 1) : lit with { W = 0 } : lit);
        }
    }

    sealed class Kind(SceneLightType type, int count)
    {
        readonly Slot[] slots = [.. Enumerable.Range(1, count).Select(i => new Slot(type, i))];
        List<SceneLight> lights = [];

        public void Find(List<SceneLight> all) => lights = all.FindAll(light => light.Type == type);

        public void Choose(Func<SceneLight, bool> isUsable)
        {
            int chosen = 0;
            for (int i = 0; i < lights.Count && chosen < slots.Length; i++)
                if (isUsable(lights[i])) slots[chosen++].Write(lights[i]);
            while (chosen < slots.Length) slots[chosen++].Write(null);
        }
    }

    [Authored] public uint cullingMask = Layers.All;
    [Authored] public float charaShaderMaxBrightness = 10;
    [Authored] public Color shadowColor = Color.White;

    readonly Kind[] kinds =
    [
        new(SceneLightType.Directional, MaxActiveLightCount), new(SceneLightType.Point, MaxActiveLightCount),
        new(SceneLightType.Spot, MaxActiveSpotLightCount),
    ];
    readonly List<ILightArbiter> lightArbiters = [];
    Func<SceneLight, bool> isUsable = null!;

    public void RegisterLightArbiter(ILightArbiter newArbiter)
    {
        if (!lightArbiters.Contains(newArbiter)) lightArbiters.Add(newArbiter);
    }

    public void UnregisterLightArbiter(ILightArbiter arbiterToRemove) => lightArbiters.Remove(arbiterToRemove);

    /// <summary>Looks again which lamps there are.</summary>
    public void FindSceneLights()
    {
        var all = Scene.All.SelectMany(scene => scene.FindAll<SceneLight>(inactive: true)).ToList();
        foreach (var kind in kinds) kind.Find(all);
    }

    protected override void OnStarted()
    {
        isUsable = IsUsable;
        FindSceneLights();
        Shader.Globals.Set(Additive, Color.Black);
        Shader.Globals.Set(AdditiveData, Vector4.Zero);
    }

    protected override void OnEnabled() => Shader.GlobalKeywords[Keyword] = true;

    /// <summary>Figures of other scenes know nothing of it. The next scene's lamps may be there already.</summary>
    protected override void OnDisabled()
    {
        if (Scene.FindAnywhere<SceneLightToShaderController>() is { IsActive: true }) return;
        Shader.GlobalKeywords[Keyword] = false;
        foreach (var id in (ReadOnlySpan<PropertyId>)[MaxBrightness, ShadowColor, "_DirectionalLightDir1", "_DirectionalLightColor1"])
            Shader.Globals.Remove(id);
    }

    protected override void OnLateUpdate()
    {
        Shader.Globals.Set(MaxBrightness, charaShaderMaxBrightness);
        Shader.Globals.Set(ShadowColor, shadowColor);
        foreach (var kind in kinds) kind.Choose(isUsable);
    }

    bool IsUsable(SceneLight light)
    {
        if (!light.IsAlive || !light.Enabled || !light.Object.IsActive || (cullingMask & light.CullingMask) == 0) return false;
        foreach (var arbiter in lightArbiters)
            if (!arbiter.ShouldGlobalControllerUseLight(light)) return false;
        return true;
    }
}
