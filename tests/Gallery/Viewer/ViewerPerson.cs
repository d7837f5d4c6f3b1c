using Content.Costumes;
using DALU2;
using Tavit.Costumes;

namespace Gallery;

/// <summary>An instructor as tools know him.</summary>
sealed class ViewerPerson
{
    Task? opened;
    ViewerScript? script;
    /// <summary>What the content says that he wears.</summary>
    string usual;

    static MemoryDatabase Facts => MasterManager.Instance.Database;

    public ViewerPerson(CharacterInfoRecord info, string shortName)
    {
        (Info, ShortName, Costumes) = (info, shortName, ViewerCostumeLister.GetCostumeNames(info.Id));
        Id = Facts.CharacterTable.All.First(row => row.AlphabetFirstName == info.Id).Id;
        Costume = usual = Costumes[0];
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

    /// <summary>What he wears here.</summary>
    public string Costume { get; set; }

    public ViewerScript Script => script ??= new(this);

    /// <summary>Faces that were recorded here, one for a motion.</summary>
    public List<FaceTake> Takes { get; } = [];

    public bool HasNews => Costume != usual || Takes.Any(IsNew) || script?.IsNew == true;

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

    public ILiveCharacterModelData Dress() => new Model(Id, new() { CharacterName = Info.Id, CostumeName = Costume });

    /// <summary>Exercises have no face of their own.</summary>
    public bool CanKeep(FaceTake take) => Gestures.Contains(take.Motion);

    bool IsNew(FaceTake take) => !take.IsSaved && CanKeep(take);

    /// <summary>From the next build of the content on, all of this is his.</summary>
    /// <returns>What was new.</returns>
    public List<string> Save()
    {
        var news = new List<string>();
        if (Costume != usual)
        {
            CostumeTables.MakeUsual(FileName, usual = Costume, Costumes);
            news.Add("衣装");
        }
        if (Takes.Any(IsNew)) news.Add("顔");
        foreach (var take in Takes.Where(IsNew)) take.Save(FileName);
        if (script?.Save() == true) news.Add("台本");
        return news;
    }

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
