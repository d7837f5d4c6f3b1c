/*
 * Keeps the lamps that were added to it and calls Apply on them in the late update, in the order
 * they came. Others read the same list by index, as the flare mesh does. Named looks are gathered
 * from the setting assets when a look or the list of names is first asked for, and both then come
 * from that one load.
 */
namespace DALU2.Live.LightObject;

/// <summary>Knows all moving lamps of the stage, turns them in every frame, and keeps the looks that they can begin with.</summary>
[Runs(Late = LateOrder.MovingLights)]
public sealed class LightObjectManager : StageSingleton<LightObjectManager>
{
    [Authored] List<LightObjectSettingListAsset> _lightObjectSettingListAssets = [];

    readonly List<LightObjectView> lamps = [];
    Dictionary<string, LightObjectSetting>? settings;
    string[] names = [];

    public int LightObjectViewCount => lamps.Count;

    /// <summary>
    /// Past the end gives null; a negative index throws.
    /// </summary>
    public LightObjectView? GetLightObjectView(int index) => index < lamps.Count ? lamps[index] : null;

    public void AddLightObjectView(LightObjectView lamp)
    {
        // A second add is ignored, so a lamp is not applied twice in a frame.
        if (!lamps.Contains(lamp)) lamps.Add(lamp);
    }

    public void RemoveLightObjectView(LightObjectView lamp) => lamps.Remove(lamp);

    public IReadOnlyList<string> LightObjectSettingNames
    {
        get
        {
            if (settings == null) LoadLightObjectSettings();
            return names;
        }
    }

    /// <returns>Everything at zero when nothing has the name.</returns>
    public LightObjectSetting GetLightObjectSetting(string name)
    {
        if (settings == null) LoadLightObjectSettings();
        return settings!.TryGetValue(name, out var setting) ? setting : new() { BeamSpriteName = "", LensFlareSpriteName = "" };
    }

    public void LoadLightObjectSettings()
    {
        settings = [];
        foreach (var asset in _lightObjectSettingListAssets.SelectMany(list => list.SettingAssets))
        {
            // Folders are dropped, so "A/Blue" and "B/Blue" clash: the first keeps the name, the
            // second is logged and left out.
            string name = Path.GetFileName(asset.Name);
            if (!settings.TryAdd(name, asset.Setting)) Log.Error($"同じ名前の LightObjectSetting が存在します。: {name}");
        }
        names = [.. settings.Keys.Order(StringComparer.Ordinal)];
    }

    protected override void OnLateUpdate()
    {
        for (int i = 0; i < lamps.Count; i++) lamps[i].Apply();
    }
}
