namespace Tavit.Legacy;

/// <summary>
/// Holds still faces by their names. They stand in a text, one in a line below "[preset]": its name and, after tabs, shapes and parts to show. A shape
/// may be followed by a comma and its weight of 100; a part's name may have * and ? in it.
/// </summary>
public sealed class FacialPresetController : Component
{
    const float FullWeight = 100;

    sealed class Preset
    {
        public readonly HashSet<Renderer> ToggleObjects = [];
        /// <summary>All shapes of a mesh; those that the preset doesn't name are 0.</summary>
        public readonly Dictionary<SkinnedRenderer, float[]> BlendShapes = [];
    }

    /// <summary>Names the text with the presets that a scene brings along.</summary>
    [Authored] public string facialPresetSetup = "";

    readonly Dictionary<string, Preset> facialPresets = [];
    MultiBlendShapeAnimator? blendShapeAnimator;

    /// <summary>By now what moves the face is there, too.</summary>
    protected override void OnStarted()
    {
        if (facialPresetSetup != "") LoadFromSetupText(GameAssets.Load<string>(facialPresetSetup) ?? "");
    }

    public IReadOnlyCollection<string> GetPresetNames() => facialPresets.Keys;

    public void LoadFromSetupText(string setupText)
    {
        facialPresets.Clear();
        blendShapeAnimator = Object.Get<MultiBlendShapeAnimator>();
        foreach (var entry in SectionalDatabase.FromText(setupText, "\t").GetSection("preset")?.Entries ?? [])
            if (Build(entry.Values) is { } preset) facialPresets[entry.Name] = preset;
    }

    /// <summary>The face keeps still from now on; what was switched on stays on.</summary>
    /// <returns>False when there is no such preset.</returns>
    public bool ApplyPreset(string presetName)
    {
        if (!facialPresets.TryGetValue(presetName, out var preset)) return false;
        if (blendShapeAnimator.Alive() is { } animator) animator.enableAnimation = false;
        foreach (var renderer in preset.ToggleObjects) renderer.Enabled = true;
        foreach (var (renderer, weights) in preset.BlendShapes)
        {
            renderer.Enabled = true;
            for (int shape = 0; shape < weights.Length; shape++) renderer.SetShape(shape, weights[shape]);
        }
        return true;
    }

    /// <returns>Null when something that it names isn't there.</returns>
    Preset? Build(IEnumerable<string> items)
    {
        var preset = new Preset();
        foreach (string item in items)
        {
            string[] parts = item.Split(',', StringSplitOptions.TrimEntries);
            float weight = parts.Length > 1 && TextRecordParsing.TryParse(parts[1], out float number) ? number : FullWeight;
            if (AddShape(preset, parts[0], weight / FullWeight) || AddObjects(preset, parts[0])) continue;
            Log.Error($"Facial Preset: Can't find {parts[0]}");
            return null;
        }
        return preset;
    }

    /// <summary>Each part of the face that knows the shape takes part in it.</summary>
    bool AddShape(Preset preset, string name, float weight)
    {
        bool isKnown = false;
        for (int mesh = 0; mesh < (blendShapeAnimator?.BlendShapes.BaseObjectCount ?? 0); mesh++)
        {
            var shapes = blendShapeAnimator!.BlendShapes;
            if (shapes.GetTargetIndex(mesh, name) is not (>= 0 and var shape)) continue;
            var renderer = shapes.GetRenderer(mesh);
            if (!preset.BlendShapes.TryGetValue(renderer, out float[]? weights)) preset.BlendShapes[renderer] = weights = new float[renderer.ShapeCount];
            weights[shape] = weight;
            isKnown = true;
        }
        return isKnown;
    }

    bool AddObjects(Preset preset, string pattern)
    {
        var matching = Object.FindAll<Renderer>(inactive: true).FindAll(renderer => StringUtil.GlobMatch(renderer.Object.Name, pattern));
        foreach (var renderer in matching)
            if (!preset.ToggleObjects.Add(renderer)) Log.Warning($"Facial Preset: object already exists:{renderer.Object.Name}");
        return matching.Count > 0;
    }
}
