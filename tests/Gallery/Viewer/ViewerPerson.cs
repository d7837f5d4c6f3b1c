using DALU2;
using Engine;
using Tavit;
using Tavit.Costumes;
using Vemlo;

namespace Gallery;

/// <summary>An instructor as tools know him.</summary>
sealed class ViewerPerson(CharacterInfoRecord info)
{
    public CharacterInfoRecord Info => info;

    public int Id { get; } = MasterManager.Instance.Database.CharacterTable.All.First(row => row.AlphabetFirstName == info.Id).Id;

    /// <summary>The usual one first.</summary>
    public string[] Costumes { get; } = ViewerCostumeLister.GetCostumeNames(info.Id);

    public Sprite? Portrait => Resources.Load<Sprite>($"character/square1/character_square1_{Id}");

    public ILiveCharacterModelData In(string costume) => new Model(Id, new() { CharacterName = info.Id, CostumeName = costume });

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
