namespace Vemlo;

/// <summary>The muscle rank of the player's experience at the moment it is asked for.</summary>
public sealed class MuscleRankModel
{
    readonly MuscleRank rank;

    public MuscleRankModel(GameData gameData)
    {
        var table = MasterManager.Instance.Database.MuscleRankTable;
        MuscleExp = gameData.MuscleExp;
        var reached = table.All.Where(row => row.NextRankTotalExp > MuscleExp).MinBy(row => row.NextRankTotalExp);
        IsMaxRank = reached == null;
        rank = reached ?? table.All.MaxBy(row => row.NextRankTotalExp) ?? throw new InvalidOperationException("There are no ranks.");
        PrevRankTotalExp = rank.Id == 1 ? 0 : table.FindById(rank.Id - 1).NextRankTotalExp;
    }

    public int MuscleExp { get; }

    /// <summary>Nothing comes after the last row; a player past it has a rank without a row.</summary>
    public bool IsMaxRank { get; }

    public long MuscleRankId => rank.Id + (IsMaxRank ? 1 : 0);

    /// <summary>The experience at which the rank began.</summary>
    public int PrevRankTotalExp { get; }

    public int NextRankTotalExp => rank.NextRankTotalExp;

    /// <summary>From 0 to 1; 1 and more at the maximum rank.</summary>
    public float NextRankProgress => (float)(MuscleExp - PrevRankTotalExp) / (NextRankTotalExp - PrevRankTotalExp);
}
