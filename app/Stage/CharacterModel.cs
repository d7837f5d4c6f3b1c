namespace Vemlo;

/// <summary>An instructor's figure.</summary>
public sealed class CharacterModel(Character character) : RowAssets<LiveCostumeSet>(character.AssetAddress!), ILiveCharacterModelData
{
    public Character Character => character;

    public int Id => 0;

    public int CharacterId => character.Id;

    public LiveCostumeSet? CostumeSet => this[0];
}
