namespace Tavit.Costumes;

public static class ViewerCostumeLister
{
    public static string[] GetCostumeNames(string? characterName) => GetCostumeNames(CostumeLocationDatabase.LoadDefaultDatabase(), characterName);

    /// <summary>Those that the database knows and those that have a folder, the usual one first.</summary>
    public static string[] GetCostumeNames(CostumeLocationDatabase? database, string? characterName) =>
        database == null || string.IsNullOrWhiteSpace(characterName) ? [] : [.. database.GetCostumeNames(characterName)
            .Union(GamePathUtil.GetCostumeNames(characterName), StringComparer.OrdinalIgnoreCase).Order(new CostumeNameComparer())];
}
