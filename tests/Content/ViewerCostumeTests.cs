using Content.Costumes;
using Tavit.Costumes;
using Tavit.SceneObjectExtensions;

namespace Tests.Costumes;

/// <summary>Tools find instructors and their clothes by names.</summary>
public sealed class ViewerCostumeTests : CastTest, IDisposable
{
    static readonly Lazy<AssetPack> Tables = new(() =>
    {
        var pack = new AssetPack();
        CostumeTables.Fill(pack);
        return pack;
    });

    readonly List<GameAssetMap> maps = [];

    public ViewerCostumeTests() => Resources.Add(Tables.Value);

    string Open(int id)
    {
        var assets = Wardrobe.Open(id).Load<GameAssetMap>($"livecharacters/{id}/assets")!;
        maps.Add(assets);
        GameAssets.AddAssetMap(assets);
        return GamePathUtil.GetCharacterNameFromPath(assets.Records[0].key)!;
    }

    [Theory, MemberData(nameof(Everyone))]
    public void Everybody_is_found_and_wears_each_of_his_costumes(int id)
    {
        string name = Open(id);
        var found = CharacterInfoRecord.LoadDefaultDatabaseWithCostumes()[name];
        Assert.True(found.TryToMatchToken("AWAY", StringComparison.OrdinalIgnoreCase));
        Assert.Equal(name, CharaNameDatabase.LoadDefaultDatabase()!.FindEntryByID(name)?.alphabetName);
        Assert.NotNull(Hairstyling.LoadHairstyleResource($"{name}(CLONE)", "away (instance)"));
        Assert.Equal(name, Costuming.LoadDefaultCostumedCharacter(name)?.Name);
        string[] costumes = ViewerCostumeLister.GetCostumeNames(name.ToUpperInvariant());
        Assert.Equal("default", costumes[0]);
        foreach (string costume in costumes)
        {
            var man = ViewerCostumeLoader.LoadCharacter(name, costume, "nowhere")!;
            Assert.Equal((name, costume != "default"), (man.Name, man.Get<TextureSetter>() != null));
            Assert.Equal(man.FindChildByName("C_Intercom") != null, ViewerCostumeLoader.FindEntry(name, costume).hasAccessory);
            // What he wears on the stage glitters here, too.
            Assert.Equal(costume == "show", man.FindAll<Tavit.Physics2D.PhysicsScene>().Count > 0);
        }
    }

    [Theory]
    [InlineData("えめり", "Emeric")]
    [InlineData("tank", "Emeric Luka Ravi")]
    [InlineData("ショップ", "Jun Mattis Ravi Teodor Vasco")]
    public void People_are_found_by_reading_clothes_and_group(string wanted, string names) =>
        Assert.Equal(names.Split(' '), CharacterInfoRecord.LoadDefaultDatabaseWithCostumes().Values
            .Where(person => person.TryToMatchToken(wanted, StringComparison.CurrentCultureIgnoreCase)).Select(person => person.Id).Order());

    [Theory]
    [InlineData("Base", false)]
    [InlineData("Costume", false)]
    [InlineData("Accessory", false)]
    [InlineData("TextureSets", false)]
    [InlineData("Hair", true)]
    public void Of_a_costume_that_lacks_something_nothing_is_left(string missing, bool isWorn)
    {
        string name = Open(15);
        maps[0].SetRecords([.. maps[0].Records.Where(record => !record.key.Split('/').Contains(missing))]);
        Assert.Equal(isWorn, ViewerCostumeLoader.LoadCharacter(name, "away") != null);
        Loop.Step();
        Assert.Equal(isWorn ? 1 : 0, Scene.Active.Roots.Count);
    }

    void IDisposable.Dispose()
    {
        maps.ForEach(GameAssets.RemoveAssetMap);
        Dispose();
    }
}
