namespace Tavit;

/// <summary>
/// Gives the figures' shaders the lamps of the scene: up to four directions, four points and five spots. Of a show's many lamps those count
/// that shine strongest where the figures are.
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
        readonly SceneLight?[] active = new SceneLight?[count];
        readonly float[] strengths = new float[count];
        List<SceneLight> lights = [];

        public void Find(List<SceneLight> all) => lights = all.FindAll(light => light.Type == type);

        /// <summary>Equally strong ones stay in the scene's order.</summary>
        public void Choose(Func<SceneLight, bool> isUsable, Vector3 place)
        {
            Array.Clear(active);
            Array.Clear(strengths);
            foreach (var light in lights)
            {
                if (!isUsable(light)) continue;
                float strength = StrengthAt(light, place);
                int at = 0;
                while (at < active.Length && active[at] != null && strengths[at] >= strength) at++;
                if (at == active.Length) continue;
                Array.Copy(active, at, active, at + 1, active.Length - at - 1);
                Array.Copy(strengths, at, strengths, at + 1, strengths.Length - at - 1);
                (active[at], strengths[at]) = (light, strength);
            }
            for (int i = 0; i < slots.Length; i++) slots[i].Write(active[i]);
        }

        static float StrengthAt(SceneLight light, Vector3 place)
        {
            if (light.Type == SceneLightType.Directional) return 1;
            var way = place - light.Transform.Position;
            float near = MathF.Max(0, 1 - way.LengthSquared() / (light.Range * light.Range));
            return light.Intensity * near * (light.Type == SceneLightType.Spot ? MathF.Max(.01f, Vector3.Dot(way.Normal(), light.Transform.Forward)) : 1);
        }
    }

    [Authored] public uint cullingMask = Layers.All;
    [Authored] public float charaShaderMaxBrightness = 10;
    [Authored] public Color shadowColor = Color.White;
    /// <summary>Where the figures are; this object without one.</summary>
    [Authored] public Transform? place;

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

    protected override void OnDisabled() => Shader.GlobalKeywords[Keyword] = false;

    protected override void OnLateUpdate()
    {
        Shader.Globals.Set(MaxBrightness, charaShaderMaxBrightness);
        Shader.Globals.Set(ShadowColor, shadowColor);
        foreach (var kind in kinds) kind.Choose(isUsable, (place ?? Transform).Position);
    }

    bool IsUsable(SceneLight light)
    {
        if (!light.IsAlive || !light.Enabled || !light.Object.IsActive || (cullingMask & light.CullingMask) == 0) return false;
        foreach (var arbiter in lightArbiters)
            if (!arbiter.ShouldGlobalControllerUseLight(light)) return false;
        return true;
    }
}
