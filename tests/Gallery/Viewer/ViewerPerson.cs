using DALU2;
using Engine;
using Tavit;
using Tavit.Costumes;
using Vemlo;

namespace Gallery;

/// <summary>An instructor as tools know him.</summary>
sealed class ViewerPerson
{
    Task? opened;

    static MemoryDatabase Facts => MasterManager.Instance.Database;

    public ViewerPerson(CharacterInfoRecord info, string shortName)
    {
        (Info, ShortName, Costumes) = (info, shortName, ViewerCostumeLister.GetCostumeNames(info.Id));
        Id = Facts.CharacterTable.All.First(row => row.AlphabetFirstName == info.Id).Id;
        Usual = Costumes[0];
        Lines = [.. Facts.HomeTalkTable.All.Where(line => line.CharacterId == Id)];
        Gestures = [.. Facts.TalkAnimationTable.All.Select(row => row.Motion!)
            .Where(motion => motion.EndsWith($"_{Id}") || Lines.Any(line => line.Motion == motion)).Order()];
        Motions = [.. Gestures, .. Facts.TrainingAnimationTable.All.Where(row => row.TrainingType != TrainingType.Stretch)
            .Select(row => row.IsSeparation ? row.AnimationClipName + "_l" : row.AnimationClipName!).Distinct()];
    }

    public CharacterInfoRecord Info { get; }

    public int Id { get; }

    public string ShortName { get; }

    /// <summary>Of what content says about him.</summary>
    public string FileName => Info.Id.ToLowerInvariant();

    /// <summary>The usual one first.</summary>
    public string[] Costumes { get; }

    /// <summary>What the content says that he wears.</summary>
    public string Usual { get; set; }

    /// <summary>What he says at home.</summary>
    public HomeTalk[] Lines { get; }

    public string[] Gestures { get; }

    /// <summary>How he stands.</summary>
    public string Idle => $"idle_{Id}";

    /// <summary>Gestures and exercises, as their clips are called.</summary>
    public string[] Motions { get; }

    public Sprite? Portrait => Resources.Load<Sprite>($"character/square1/character_square1_{Id}");

    /// <summary>Makes his costumes known.</summary>
    public Task Open()
    {
        return opened ??= Load();

        async Task Load() => GameAssets.AddAssetMap(await StageExhibit.Load<GameAssetMap>($"livecharacters/{Id}/assets"));
    }

    public ILiveCharacterModelData In(string costume) => new Model(Id, new() { CharacterName = Info.Id, CostumeName = costume });

    sealed record Model(int Id, LiveCostumeSet CostumeSet) : ILiveCharacterModelData
    {
        public int CharacterId => Id;

        SceneObject? ILiveCharacterModelData.CreateFigure(Transform parent)
        {
            var figure = ViewerCostumeLoader.LoadCharacter(CostumeSet.CharacterName, CostumeSet.CostumeName);
            figure?.Transform.SetParent(parent, keepWorld: false);
            return figure;
        }
    }
}
