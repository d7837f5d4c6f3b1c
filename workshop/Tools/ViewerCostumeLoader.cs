/*
 * Builds a character object from a base template and the separately stored parts of a costume.
 * LoadCharacter instantiates the base, has LoadCostume find and instantiate the parts, joins them,
 * then lays textures and colours over the result. Where each part lies comes from a database
 * entry, or from the names alone when there is none. A template or part that can't be loaded is
 * logged and reported as null, so callers must check the result.
 */
using Tavit.Costumes;
using Tavit.Legacy;

namespace Tavit;

/// <summary>Puts characters together by the names of their costumes. Whatever a failed try has made is gone again.</summary>
public static class ViewerCostumeLoader
{
    const string DefaultVariant = "Default";

    /// <param name="colorVariantName">None, or one that isn't there, means the usual colours.</param>
    public static SceneObject? LoadCharacter(string characterName, string costumeName, string? colorVariantName = null)
    {
        string path = GamePathUtil.GetBaseTemplateResourcePath(characterName);
        if (GameAssets.Load<Template>(path) is not { } template)
        {
            Log.Error($"キャラプレハブの読み込みに失敗: <b>{path}</b>");
            return null;
        }
        var head = Instantiate(template, path);
        var costume = LoadCostume(characterName, costumeName);
        var root = costume == null ? null : Costuming.ApplyCostume(head, costume.costume, costume.hairstyle);
        if (root == null)
        {
            Log.Error($"衣装の読み込みに失敗: <b>{characterName}</b> / <b>{costumeName}</b>");
            // When LoadCostume gave null it has already destroyed its own parts, and only the head
            // is left to remove. When joining failed, the parts are still here and go with it.
            Destroy(head, costume?.costume, costume?.hairstyle, costume?.accessory);
            return null;
        }
        if (costume!.accessory != null) Accessorizing.ApplyAccessory(root, costume.accessory);
        // The costume's own textures go on before the colour variant below, which is therefore
        // applied over them.
        costume.textureSet?.ApplyTo(root);
        new BlendShapeSet(root).HideTargetRenderers(root);
        root.Name = characterName;
        string variant = string.IsNullOrWhiteSpace(colorVariantName) ? DefaultVariant : colorVariantName;
        // Null, blank and "default" in any letter case all end here without a load, so the usual
        // colours never cause a warning.
        if (!variant.Equals(DefaultVariant, StringComparison.OrdinalIgnoreCase))
        {
            var colors = GameAssets.Load<TextureSet>(GamePathUtil.GetTextureSetResourcePath(characterName, costumeName, variant));
            if (colors == null)
            {
                Log.Warning($"カラバリの読み込みに失敗: <b>{characterName} {costumeName} {variant}</b>\nデフォルト色を使用します");
                // Only the log line below still reads this; the character keeps the textures it
                // already has.
                variant = DefaultVariant;
            }
            colors?.ApplyTo(root);
        }
        Log.Info($"読み込みました: <b>{characterName} ・ {costumeName} ・ {variant}</b>");
        return root;
    }

    public static CostumeSet? LoadCostume(string characterName, string costumeName) =>
        LoadCostume(CostumeLocationDatabase.LoadDefaultDatabase(), characterName, costumeName);

    public static CostumeSet? LoadCostume(CostumeLocationDatabase? database, string characterName, string costumeName)
    {
        var entry = FindEntry(database, characterName, costumeName);
        // The flags decide whether an accessory or texture set is tried at all, so a costume
        // without them logs no error. Everything is tried before the check, so one call can log
        // several failures.
        var set = new CostumeSet(Instantiate(entry.costumeLocation, "衣装"), Instantiate(entry.hairstyleLocation, "髪型"),
            entry.hasAccessory ? Instantiate(entry.accessoryLocation, "アクセサリ") : null, entry.hasOverrideTextures ? LoadTextures() : null);
        // A part counts as missing only if the entry calls for it. A null hairstyle doesn't fail
        // the set: it is logged and handed on as null.
        if (set.costume != null && (set.accessory != null || !entry.hasAccessory) && (set.textureSet != null || !entry.hasOverrideTextures)) return set;
        Destroy(set.costume, set.hairstyle, set.accessory);
        return null;

        TextureSet? LoadTextures()
        {
            // The costume's name serves as the set's name too, where a colour variant would put
            // its own.
            string path = GetTextureSetResourcePath(characterName, costumeName, costumeName);
            var textures = GameAssets.Load<TextureSet>(path);
            if (textures == null) Log.Error($"テクスチャーセット読み込み失敗\n<b>{path}</b>");
            return textures;
        }
    }

    public static CostumeLocationEntry FindEntry(string characterName, string costumeName) =>
        FindEntry(CostumeLocationDatabase.LoadDefaultDatabase(), characterName, costumeName);

    /// <summary>A costume that no table knows lies where its name says, and so does its hairstyle.</summary>
    public static CostumeLocationEntry FindEntry(CostumeLocationDatabase? database, string characterName, string costumeName)
    {
        if (database?.FindEntry(characterName, costumeName) is { } known) return known;
        Log.Warning($"衣装データベース情報が登録されていません: <b>{characterName}</b> / <b>{costumeName}</b>\nキャラアクセなどが読み込まれない場合があります。");
        // Both flags are false, so LoadCostume tries just the costume and the hairstyle.
        return new(characterName, costumeName, new(characterName, "Costume", costumeName),
            new(characterName, "Hair", costumeName), null, hasOverrideTextures: false, hasAccessory: false);
    }

    public static string GetTextureSetResourcePath(string characterName, string costumeName, string textureSetName) =>
        GamePathUtil.GetTextureSetResourcePath(characterName, costumeName, textureSetName);

    static SceneObject? Instantiate(CostumePartLocation? location, string label)
    {
        if (location == null)
        {
            Log.Error($"{label}パーツの場所が不明");
            return null;
        }
        string path = location.ToViewerResourcePath();
        if (GameAssets.Load<Template>(path) is not { } template)
        {
            Log.Error($"{label}読み込み失敗\n<b>{path}</b>");
            return null;
        }
        try
        {
            return Instantiate(template, path);
        }
        catch (MarkupException e)
        {
            // Returning null instead of throwing lets LoadCostume go on to destroy the parts it
            // has already made.
            Log.Error($"{label}インスタンス化失敗\n{path}", e);
            return null;
        }
    }

    static SceneObject Instantiate(Template template, string path)
    {
        var made = template.Instantiate();
        // The object takes the last segment of the path: "a/b/c" gives "c".
        made.Name = Path.GetFileName(path);
        return made;
    }

    static void Destroy(params SceneObject?[] made)
    {
        foreach (var part in made) part.Alive()?.Destroy();
    }
}
