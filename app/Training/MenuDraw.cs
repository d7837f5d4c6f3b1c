namespace Vemlo;

/// <summary>Draws who leads through a day, and to which songs.</summary>
static class MenuDraw
{
    /// <summary>The number of programs beside the two stretching ones.</summary>
    public static int DrawProgramCount(TrainingDifficulty difficulty) =>
        GameConsts.TrainingDifficultyToProgramCountMap[(int)difficulty].Shuffle().First();

    /// <summary>No instructor comes again before all others had their turn.</summary>
    public static long[] DrawInstructors(GameData data, int count)
    {
        var characters = MasterManager.Instance.Database.CharacterTable;
        long[] unlocked = [.. data.UnlockedCharacterIds.Distinct().Where(IsKnown)];
        long[] favorites = [.. unlocked.Intersect(data.FavoritedCharacterIds)];
        return Repeat(count, data.InstructorBatchSetting switch
        {
            InstructorBatchSetting.Fixed when IsKnown(data.FixedInstructorCharacterId) => [data.FixedInstructorCharacterId],
            InstructorBatchSetting.Favorite when favorites.Length > 0 => favorites,
            _ => unlocked,
        });

        bool IsKnown(long id) => characters.TryFindById((int)id, out _);
    }

    public static Music[] DrawMusics(GameData data, int count)
    {
        Music[] unlocked =
            [.. MasterManager.Instance.Database.MusicTable.All.Where(row => !row.IsStretch && data.UnlockedMusicIds.Contains(row.Id))];
        Music[] favorites = [.. unlocked.Where(row => data.FavoritedMusicIds.Contains(row.Id))];
        return Repeat(count, data.MusicBatchSetting == MusicBatchSetting.Favorite && favorites.Length > 0 ? favorites : unlocked);
    }

    /// <summary>All of them in random order, then all again, until there are enough.</summary>
    static T[] Repeat<T>(int count, T[] choice)
    {
        if (choice.Length == 0) throw new InvalidOperationException($"The player owns no {typeof(T).Name} to choose from.");
        var drawn = new List<T>();
        while (drawn.Count < count) drawn.AddRange(choice.Shuffle());
        return [.. drawn.Take(count)];
    }
}
