/*
 * Copies angles, colour and intensity out of lamp objects into an array of LightInfo, and writes
 * them back to the lamps whose names match. The constructor that takes scene objects captures the
 * lamps as they are at that moment, and ApplyToLights brings those values back later.
 * AreSettingsEqual and CopySettings work on the array alone and leave the preset's own name aside.
 */
namespace Tavit;

/// <summary>Keeps how some lamps are turned, coloured and how bright, and gives that back to lamps of the same names.</summary>
public sealed class LightingPreset
{
    /// <param name="EulerAngles">Degrees, in the lamp's own parent.</param>
    public sealed record LightInfo([property: Authored] string Name, [property: Authored] Vector3 EulerAngles, [property: Authored] Color Color,
        [property: Authored] float Intensity = 1)
    {
        LightInfo() : this("", default, Color.White) { }

        /// <summary>
        /// Compares with a margin for rounding: squared lengths below 1e-10 mean a distance below
        /// .00001. Angles are not wrapped, so 0 and 360 degrees count as different.
        /// </summary>
        public bool AreValuesEqual(LightInfo? other) => other != null && Name == other.Name && (EulerAngles - other.EulerAngles).LengthSquared() < 1e-10f
            && (Color.Vector - other.Color.Vector).LengthSquared() < 1e-10f && MathF.Abs(Intensity - other.Intensity) < .0001f;
    }

    [Authored] public string Name { get; set; } = "";

    [Authored] public LightInfo[] Lights { get; private set; } = [];

    public LightingPreset() { }

    public LightingPreset(string newName, IEnumerable<LightInfo> lightInfos) => (Name, Lights) = (newName, [.. lightInfos]);

    public LightingPreset(string newName, IEnumerable<SceneObject> lightObjects) : this(newName, lightObjects.Select(Capture)) { }

    static LightInfo Capture(SceneObject light) => new(light.Name, light.Transform.LocalAngles, ColorSource.GetColor(light), ColorSource.GetIntensity(light));

    public void ApplyToLights(IEnumerable<SceneObject> lightObjects) => ApplyToLights(Lights, lightObjects);

    public static void ApplyToLights(IEnumerable<LightInfo> lightPresets, IEnumerable<SceneObject> lightObjects)
    {
        foreach (var light in lightObjects)
        {
            // The first entry of that name wins, and a lamp without an entry keeps what it has.
            if (lightPresets.FirstOrDefault(preset => preset.Name == light.Name) is not { } preset) continue;
            light.Transform.LocalAngles = preset.EulerAngles;
            ColorSource.SetColor(light, preset.Color);
            ColorSource.SetIntensity(light, preset.Intensity);
        }
    }

    /// <summary>
    /// Goes entry by entry, so the same lamps in another order are unequal. Zip alone would ignore
    /// surplus entries, hence the check of the lengths first.
    /// </summary>
    public bool AreSettingsEqual(LightingPreset other) =>
        Lights.Length == other.Lights.Length && Lights.Zip(other.Lights).All(pair => pair.First.AreValuesEqual(pair.Second));

    public void CopySettings(LightingPreset other) => Lights = [.. other.Lights];

    public static LightInfo[] GetDefaultLightSettings()
    {
        var grey = new Color(.66667f, .66667f, .66667f, 0);
        return
        [
            new("Key Light", new(16.8f, 15.5f, 0), grey, .25f), new("Specular Light", default, grey, .25f),
            new("Rim Light", new(33.7f, 136.4f, 0), Color.White), new("Shadow Light", new(32, 8, 0), Color.White),
        ];
    }
}
