namespace Vemlo;

/// <summary>Keeps the assets of one activity on the stage, by the ids of their rows, until it is disposed.</summary>
public sealed class LiveResourceHandler : IDisposable
{
    readonly OrderedDictionary<(Type, long), RowAssets> models = [];

    public void AddCharacterModel(CharacterModel model) => Add(model.Character.Id, model);
    public void AddPropModel(PropModel model) => Add(model.Prop.Id, model);
    public void AddTalkAnimationModel(TalkAnimationModel model) => Add(model.TalkAnimation.Id, model);
    public void AddTalkPropAnimationModel(TalkPropAnimationModel model) => Add(model.TalkPropAnimation.Id, model);
    public void AddTrainingAnimationModel(TrainingAnimationModel model) => Add(model.TrainingAnimation.Id, model);
    public void AddTrainingPropAnimationModel(TrainingPropAnimationModel model) => Add(model.TrainingPropAnimation.Id, model);

    public CharacterModel? GetCharacterModel(long id) => Get<CharacterModel>(id);
    public PropModel? GetPropModel(long id) => Get<PropModel>(id);
    public TalkAnimationModel? GetTalkAnimationModel(long id) => Get<TalkAnimationModel>(id);
    public TalkPropAnimationModel? GetTalkPropAnimationModel(long id) => Get<TalkPropAnimationModel>(id);
    public TrainingAnimationModel? GetTrainingAnimationModel(long id) => Get<TrainingAnimationModel>(id);
    public TrainingPropAnimationModel? GetTrainingPropAnimationModel(long id) => Get<TrainingPropAnimationModel>(id);

    /// <summary>Of everything that it keeps; some may stand there twice.</summary>
    public IEnumerable<string> AssetAddresses => models.Values.SelectMany(m => m.AssetAddresses);

    /// <summary>Loads whatever isn't here yet. What can't be loaded is forgotten again; all else stays in use.</summary>
    /// <exception cref="AssetLoadFailedException"/>
    /// <exception cref="AssetLoadTimeoutException"/>
    public async Task LoadAsync()
    {
        foreach (var handle in models.Values.SelectMany(m => m.Load()).ToArray()) await handle.WaitAsync();
        Exception? error = null;
        foreach (var (key, model) in models.ToArray())
        {
            if (model.Error is not { } failure) continue;
            error ??= failure;
            model.Dispose();
            models.Remove(key);
        }
        if (error != null) throw ToLoadError(error);
    }

    /// <summary>One for each model that isn't in the cache yet: it fetches the bundles into the cache and keeps nothing in memory.</summary>
    public List<Func<Task>> GetDownloadingTasks() =>
    [
        .. models.Values.Where(model => Oxel.Oxel.Instance.GetDownloadSize([.. model.AssetAddresses]) > 0)
            .Select(model => (Func<Task>)(() => Download(model))),
    ];

    public void Dispose()
    {
        foreach (var model in models.Values) model.Dispose();
        models.Clear();
    }

    static async Task Download(RowAssets model)
    {
        // Most share their bundles with one that has fetched them by now.
        if (Oxel.Oxel.Instance.GetDownloadSize([.. model.AssetAddresses]) == 0) return;
        DaluLogger.Log($"Download: {string.Join(' ', model.AssetAddresses)}");
        try
        {
            await AddressSystem.FetchAsync(model.AssetAddresses);
        }
        catch (Exception e)
        {
            throw ToLoadError(e);
        }
    }

    /// <summary>Tells a host that stood still from everything else that may have gone wrong.</summary>
    static Exception ToLoadError(Exception cause)
    {
        for (var behind = cause; behind != null; behind = behind.InnerException)
            if (behind is TimeoutException) return new AssetLoadTimeoutException(cause.Message, cause);
        return new AssetLoadFailedException(cause.Message, cause);
    }

    /// <summary>The first with an id stays.</summary>
    void Add(long id, RowAssets model) => models.TryAdd((model.GetType(), id), model);

    T? Get<T>(long id) where T : RowAssets => models.TryGetValue((typeof(T), id), out var model) ? (T)model : null;
}
