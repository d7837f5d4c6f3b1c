namespace Vemlo;

/// <summary>Everything that the stage may ever show, to be fetched before the main scene opens for the first time.</summary>
public sealed class LiveInitialResourceLoader : IDisposable
{
    readonly LiveResourceHandler handler = new();

    public LiveInitialResourceLoader()
    {
        var facts = MasterManager.Instance.Database;
        foreach (var row in facts.CharacterTable.All) handler.AddCharacterModel(new(row));
        foreach (var row in facts.PropTable.All) handler.AddPropModel(new(row));
        foreach (var row in facts.TalkAnimationTable.All) handler.AddTalkAnimationModel(new(row));
        foreach (var row in facts.TalkPropAnimationTable.All) handler.AddTalkPropAnimationModel(new(row));
        foreach (var row in facts.TrainingAnimationTable.All) handler.AddTrainingAnimationModel(new(row));
        foreach (var row in facts.TrainingPropAnimationTable.All) handler.AddTrainingPropAnimationModel(new(row));
    }

    /// <summary>All of it is here. After an update of the game, old catalogs may not even know it.</summary>
    public bool IsComplete => GetDownloadSize() == 0 && IsKnown;

    /// <summary>The catalogs have all of it. Those of a host may belong to another version of the game.</summary>
    public bool IsKnown => handler.AssetAddresses.All(Oxel.Oxel.Instance.IsValidKey);

    /// <summary>Bytes that aren't in the cache yet.</summary>
    public long GetDownloadSize() => Oxel.Oxel.Instance.GetDownloadSize([.. handler.AssetAddresses]);

    public List<Func<Task>> GetDownloadingTasks() => handler.GetDownloadingTasks();

    public void Dispose() => handler.Dispose();
}
