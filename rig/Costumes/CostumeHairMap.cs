namespace Tavit.Costumes;

/// <summary>Which hairstyle goes with a costume. The content's builder writes it; here names have to fit exactly.</summary>
public sealed class CostumeHairMap : DataAsset
{
    public sealed class CharaEntry
    {
        [Authored] public string charaName = "";
        [Authored] public CostumeEntry[] costumeEntries = [];

        public override string ToString() => charaName;
    }

    public sealed class CostumeEntry
    {
        [Authored] public string costumeName = "", hairName = "";

        public override string ToString() => $"Costume: {costumeName}  Hair: {hairName}";
    }

    const string ResourcesPath = "CostumeHairMap";

    [Authored] public CharaEntry[] charaEntries = [];

    Dictionary<string, Dictionary<string, string>>? hairstyleMap;

    public static CostumeHairMap? LoadDefaultMap()
    {
        var map = GameAssets.Load<CostumeHairMap>(ResourcesPath);
        if (map == null) Log.Error($"衣装→髪の毛の表が見つかりません\n{ResourcesPath}");
        return map;
    }

    public string? GetHairstyleForCostume(string characterName, string costumeName)
    {
        hairstyleMap ??= Build();
        return hairstyleMap.GetValueOrDefault(characterName)?.GetValueOrDefault(costumeName);
    }

    Dictionary<string, Dictionary<string, string>> Build()
    {
        var map = new Dictionary<string, Dictionary<string, string>>();
        foreach (var chara in charaEntries)
        {
            if (chara.costumeEntries.Length == 0) continue;
            var costumes = map[chara.charaName] = [];
            foreach (var entry in chara.costumeEntries) costumes[entry.costumeName] = entry.hairName;
        }
        return map;
    }
}
