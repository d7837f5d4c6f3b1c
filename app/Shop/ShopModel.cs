namespace Vemlo;

/// <summary>Turns coins into songs and instructors.</summary>
public sealed class ShopModel
{
    /// <inheritdoc cref="Exchange"/>
    public bool ExchangeMusic(Music music) => Exchange(Goods.Of(music));

    /// <inheritdoc cref="Exchange"/>
    public bool ExchangeCharacter(Character character) => Exchange(Goods.Of(character));

    /// <summary>Unlocks and pays in one, and saves.</summary>
    /// <returns>False, and nothing has changed, when the player has it already or can't afford it.</returns>
    public bool Exchange(Goods goods)
    {
        var data = GameData.Instance;
        if (goods.IsUnlocked || data.MuscleCoin < goods.Price) return false;
        if (goods.IsMusic) data.UnlockMusic(goods.Id); else data.UnlockCharacter(goods.Id);
        data.MuscleCoin -= goods.Price;
        data.Save();
        return true;
    }
}
