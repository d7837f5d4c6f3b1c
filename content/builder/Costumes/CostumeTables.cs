/*
 * Turns instructors and their kits into the tables that lead from names and costumes to assets.
 * CostumesOf is the common ground: AssetsOf uses its entries to map viewer paths to one bundle's
 * assets, and Fill uses them for the tables in a shared pack, so both agree on costume and body
 * names. Fill reads the people sheet, gathers all rows in one pass and touches the pack only after
 * faults in the sheet had their chance to stop it. MakeUsual and WithUsual edit an instructor's
 * own text instead, where they move the wanted kit ahead of his others.
 */
using System.Xml.Linq;
using Content.Cast;
using Content.Words;
using DALU2.Live;
using Tavit;
using Tavit.Costumes;
using Tavit.Props;

namespace Content.Costumes;

/// <summary>What tools look instructors and their costumes up in. A costume is one of his kits; his usual one is called "default".</summary>
static class CostumeTables
{
    public const string People = "content/words/characters.csv";
    const string Usual = "default";

    /// <summary>
    /// Keys of two enum types can share this table because boxed enums are equal only if type and
    /// value both match. A cut that is missing here makes Fill fail with a KeyNotFoundException.
    /// </summary>
    static readonly Dictionary<Enum, string> Clothes = new()
    {
        [TopCut.TShirt] = "Tシャツ", [TopCut.Tank] = "タンクトップ", [TopCut.Jacket] = "ジャケット", [TopCut.Compression] = "コンプレッション",
        [BottomCut.Shorts] = "ショートパンツ", [BottomCut.ShortsOverTights] = "タイツ",
        [BottomCut.LongTrousers] = "ロングパンツ", [BottomCut.WideTrousers] = "ワイドパンツ",
    };

    /// <summary>
    /// Place decides the name: the first kit becomes "default" whatever it is called, later ones
    /// keep theirs and bring override textures. With kits home, red and a sequined gala, the
    /// costumes are default, red and gala, and their bodies default, default and gala. Hair and
    /// headset come from the man, so his kits share them.
    /// </summary>
    public static CostumeLocationEntry[] CostumesOf(Instructor man, string name) => [.. man.Kits.Select((kit, i) => new CostumeLocationEntry(name,
        i == 0 ? Usual : kit.Name, new(name, "Costume", BodyOf(kit)), new(name, "Hair", $"{man.Hair.Cut}"),
        man.Outfit.Headset ? new(name, "Accessory", Figure.Headset) : null,
        hasOverrideTextures: i > 0, hasAccessory: man.Outfit.Headset))];

    /// <summary>What glitters is cut for itself; all other kits are one body in other colours.</summary>
    static string BodyOf(KitColours kit) => kit.Sequins > 0 ? kit.Name : Usual;

    /// <summary>Leads from the paths that tools know to the assets of one instructor's bundle.</summary>
    public static XElement AssetsOf(Instructor man, string name, string folder)
    {
        // The first costume can stand for all of them below, as hair and accessory don't depend on
        // the kit; he needs at least one kit for that. Bodies go through Distinct because plain
        // kits share one, which would otherwise be recorded repeatedly under the same key.
        var costumes = CostumesOf(man, name);
        return new("GameAssetMap", new XElement("records",
            Record(GamePathUtil.GetBaseTemplateResourcePath(name), "Template", folder + "head"),
            man.Kits.Select(BodyOf).Distinct().Select(body => Record(
                new CostumePartLocation(name, "Costume", body).ToViewerResourcePath(), "Template", folder + (body == Usual ? "body" : $"{body}/body"))),
            Record(costumes[0].hairstyleLocation!.ToViewerResourcePath(), "Template", folder + "hair"),
            costumes[0].accessoryLocation is { } accessory ? Record(accessory.ToViewerResourcePath(), "Template", folder + "accessory") : null,
            costumes.Where(costume => costume.hasOverrideTextures).Select(costume => Record(
                GamePathUtil.GetTextureSetResourcePath(name, costume.costumeName, costume.costumeName),
                "TextureSet", $"{folder}{costume.costumeName}/textures"))));

        static XElement Record(string key, string kind, string asset) => new("AssetRecord", new XAttribute("key", key), new XAttribute(kind, asset));
    }

    /// <summary>All instructors carry the same things.</summary>
    public static CharacterPropLocationEntry ToProp(string mesh, string costume, string thing) =>
        new("*", costume, thing, mesh + GamePathUtil.TemplateExtension);

    public static void Fill(AssetPack pack)
    {
        var men = CastRoom.Everyone().ToDictionary(man => man.Id);
        var faults = new Faults();
        var people = SheetRow.ReadAll(People, File.ReadAllText(Repository.PathOf(People)), faults);
        var (info, names) = (new CSVBuilder(), new CSVBuilder());
        // What stands under "id" is the romaji name, not the number. Rows run on past the last
        // heading: from "clothes" on they hold two Japanese names, then the cuts and the emblem as
        // their enums spell them.
        info.Append((string[])["id", "name", "reading", "group", "clothes"]).AppendLine();
        var infos = new XElement("_characterInfos");
        var (places, hair) = (new XElement("costumeEntries"), new XElement("charaEntries"));
        foreach (var row in people)
        {
            // The number only finds the man, and one that nobody has throws here. From here on the
            // romaji name is the key that ties the tables together.
            var (man, name) = (men[row.Number("id")], row["romaji"]);
            // Whoever costs nothing is there from the start, all others are in the shop. The same
            // two texts must stand in "_unitNames" below.
            string group = row.Number("price") == 0 ? "はじめから" : "ショップ";
            // Names are searched as they are typed, before they are converted.
            info.Append((string[])[name, row["full_name"], Kana.ToHiragana(row["full_name"]), group,
                Clothes[man.Outfit.Top], Clothes[man.Outfit.Bottom], $"{man.Outfit.Top}", $"{man.Outfit.Bottom}", $"{man.Outfit.Emblem}"]).AppendLine();
            names.Append((string[])[name, row["name"], name]).AppendLine();
            infos.Add(new XElement(
                nameof(CharacterDatabaseAsset.CharacterInfo),
                new XAttribute(nameof(CharacterDatabaseAsset.CharacterInfo.CharacterId), man.Id),
                new XAttribute(nameof(CharacterDatabaseAsset.CharacterInfo.Name), row["name"]),
                new XAttribute(nameof(CharacterDatabaseAsset.CharacterInfo.EnglishName), name),
                new XAttribute(nameof(CharacterDatabaseAsset.CharacterInfo.UnitName), group)));
            var costumes = CostumesOf(man, name);
            places.Add(costumes.Select(Write));
            hair.Add(new XElement("CharaEntry", new XAttribute("charaName", name), new XElement("costumeEntries", costumes.Select(costume =>
                new XElement(
                    "CostumeEntry", new XAttribute("costumeName", costume.costumeName),
                    new XAttribute("hairName", costume.hairstyleLocation!.partName))))));
        }
        // Nothing has been added to the pack up to here, so a sheet with faults leaves it as it
        // was.
        faults.ThrowIfAny();
        Add(CharacterDatabaseAsset.AssetPath, new(nameof(CharacterDatabaseAsset), new XAttribute("_unitNames", "はじめから ショップ"), infos));
        Add("CostumeDatabase", new("CostumeLocationDatabase", places));
        Add("CostumeHairMap", new("CostumeHairMap", hair));
        // Props are listed for "*" instead of a name, so each pair of costume name and thing is
        // needed just once. If two men both have the costumes default and red, three things make 2
        // × 3 = 6 entries. The empty name passed to CostumesOf doesn't matter, since only costume
        // names are taken from the result.
        Add("CharacterPropDatabase", new("CharacterPropLocationDatabase", new XElement("propEntries",
            from costume in men.Values.SelectMany(man => CostumesOf(man, "")).Select(costume => costume.costumeName).Distinct()
            from thing in Motions.Props.Things
            let entry = ToProp(thing.Mesh, costume, thing.Name)
            select new XElement(
                "CharacterPropLocationEntry",
                new XAttribute("characterName", entry.CharacterName), new XAttribute("costumeName", entry.CostumeName),
                new XAttribute("propName", entry.PropName), new XAttribute("sourceTemplatePath", entry.SourceTemplatePath)))));
        pack.AddText(CharacterInfoRecord.TablePath, info.ToString());
        pack.AddText(CharaNameDatabase.AssetPath, names.ToString());

        void Add(string path, XElement markup) => pack.AddMarkup(path, markup.ToString());
    }

    /// <summary>From the next build on he wears this, also in pictures.</summary>
    /// <param name="instructor">The name of his file.</param>
    /// <inheritdoc cref="WithUsual"/>
    public static void MakeUsual(string instructor, string costume, string[] costumes)
    {
        // The new lines are complete before writing starts, so a costume that isn't found throws
        // and leaves the file untouched.
        string file = Repository.PathOf($"{CostumeRoom.Men}/{instructor}.txt");
        File.WriteAllLines(file, WithUsual(File.ReadAllLines(file), costume, costumes));
    }

    /// <param name="costumes">All of his, as the tables have them: the usual one's kit is the one that isn't named there.</param>
    public static string[] WithUsual(string[] text, string costume, string[] costumes)
    {
        var lines = text.ToList();
        // Kits take up their old place in the text: the chosen one goes where the first kit line
        // was, and lines before that don't move.
        int first = lines.FindIndex(line => KitOf(line) != null);
        // "default" isn't a name in the text, so that kit is found by elimination. With kits home,
        // red and gala and the costumes default, red and gala, only home is missing from the
        // costumes. If no line fits, First throws.
        string kit = lines.First(line => KitOf(line) is { } name && (costume == Usual ? !costumes.Contains(name) : name == costume));
        // The chosen line is never above the first kit, so taking it out leaves that index valid.
        // Choosing gala turns home, red, gala into gala, home, red; choosing the first changes
        // nothing.
        lines.Remove(kit);
        lines.Insert(first, kit);
        return [.. lines];

        // Only a line that starts with the words "kit name" and has a third word counts, and that
        // word is the name; extra spaces don't matter.
        static string? KitOf(string line) => line.Split(' ', StringSplitOptions.RemoveEmptyEntries) is ["kit", "name", var name, ..] ? name : null;
    }

    /// <summary>
    /// A man without a headset has no accessory location: Part then gives null, which XElement
    /// leaves out, so the element is missing rather than empty.
    /// </summary>
    static XElement Write(CostumeLocationEntry entry)
    {
        return new("CostumeLocationEntry", new XAttribute("characterName", entry.characterName), new XAttribute("costumeName", entry.costumeName),
            new XAttribute("hasOverrideTextures", entry.hasOverrideTextures), new XAttribute("hasAccessory", entry.hasAccessory),
            Part("costumeLocation", entry.costumeLocation),
            Part("hairstyleLocation", entry.hairstyleLocation), Part("accessoryLocation", entry.accessoryLocation));

        static XElement? Part(string member, CostumePartLocation? part) => part == null ? null : new(member,
            new XAttribute("characterName", part.characterName), new XAttribute("partType", part.partType), new XAttribute("partName", part.partName));
    }
}
