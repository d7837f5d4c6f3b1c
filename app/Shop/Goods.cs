namespace Vemlo;

/// <summary>What songs and instructors have in common when they are offered.</summary>
/// <param name="Picture">The address of the square picture.</param>
public readonly record struct Goods(bool IsMusic, long Id, string Name, int Price, string Picture)
{
    public static Goods Of(Music music) => new(IsMusic: true, music.Id, music.Title ?? "", music.MuscleCoin, LiveSelectPath.Square1(music.Id));

    public static Goods Of(Character character) =>
        new(IsMusic: false, character.Id, character.Name ?? "", character.MuscleCoin, CharacterPath.Square1(character.Id));

    public bool IsUnlocked => (IsMusic ? GameData.Instance.UnlockedMusicIds : GameData.Instance.UnlockedCharacterIds).Contains(Id);

    public bool IsFavorited => (IsMusic ? GameData.Instance.FavoritedMusicIds : GameData.Instance.FavoritedCharacterIds).Contains(Id);

    /// <summary>Puts it among the player's favourites or takes it away from them, and saves.</summary>
    public void SwitchFavorite()
    {
        var data = GameData.Instance;
        if (IsMusic) data.FavoriteMusic(Id, !IsFavorited); else data.FavoriteCharacter(Id, !IsFavorited);
        data.Save();
    }
}
