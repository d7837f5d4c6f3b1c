namespace DALU2;

/// <summary>
/// Brings everything that a performance names and makes the stage's choice of it. Servers describe performances; those that ship with the game are
/// described in the same way by <see cref="LiveMockActivator"/>.
/// </summary>
public sealed class LiveResourceHandler(IMvModePrepareResponse performance) : IDisposable
{
    readonly AddressResourceLoader assets = new();
    SceneObject? scene;

    Spp? Section => performance is MusicGamePrepareResponse { Spp: { IsMovie: false } spp } ? spp : null;

    LiveSceneInformation Scene => performance.LiveSceneInformation ?? throw new InvalidDataException("The performance names no stage.");

    /// <summary>Every name is an address on the content host, or the path of something that ships with the game.</summary>
    IEnumerable<string?> Names =>
    [
        Scene.LiveSceneAssetAddress, .. (performance.LiveCostumes ?? []).Select(costume => costume.CostumeSetAssetAddress),
        .. (performance.LiveMotionProps ?? []).Select(prop => prop?.AssetAddress),
        .. (performance.LiveTimelineBranches ?? []).Select(branch => branch.TemplateAddress),
        Section?.SppTemplateAddress, Section?.CommonTemplateAddress, .. SectionProps.Select(prop => prop?.AssetAddress),
    ];

    /// <summary>The server's list ends at its first gap.</summary>
    List<LiveMotionProp?> SectionProps =>
        Section == null ? [] : [.. ((performance as MusicGamePrepareResponse)?.SppMotionProps ?? []).TakeWhile(prop => prop != null)];

    public static bool IsLiveSceneExists(string address) => Oxel.Oxel.Instance.IsValidKey(address) || Resources.Load<Template>(address) != null;

    /// <summary>Bytes that still have to come.</summary>
    public long GetDownloadSize() => Oxel.Oxel.Instance.GetDownloadSize([.. Names.OfType<string>()]);

    /// <summary>Fetches them, so that loading needs no network afterwards.</summary>
    /// <param name="progress">From 0 to 1.</param>
    public Task DownloadResources(IProgress<float>? progress = null) =>
        AddressSystem.FetchAsync(Names.OfType<string>().Where(name => Oxel.Oxel.Instance.GetDownloadSize(name) > 0), progress);

    /// <summary>Opens the show's scene and loads what it is played with.</summary>
    /// <param name="progress">From 0 to 1.</param>
    /// <exception cref="FileNotFoundException">Something that the performance names doesn't exist; the message says what.</exception>
    public async Task<LivePlaySetting> LoadResources(IProgress<float>? progress = null)
    {
        int done = 0, all = Names.Count(name => !string.IsNullOrEmpty(name));
        scene = (await Load<Template>(Scene.LiveSceneAssetAddress))?.Instantiate();
        var performers = new List<ILiveCharacterModelData>();
        foreach (var costume in performance.LiveCostumes ?? [])
            performers.Add(new LiveCharacterModel((int)costume.Id, (int)costume.CharacterId, await Load<LiveCostumeSet>(costume.CostumeSetAssetAddress)));
        var branches = new List<ILiveTimelineBranchInfo>();
        foreach (var branch in performance.LiveTimelineBranches ?? [])
            if (await LoadSection(branch.TemplateAddress) is { } template)
                branches.Add(new LiveSection(branch.Id, branch.Title ?? "", branch.StartFrame, branch.EndFrame, template));
        return new()
        {
            LiveMultiEffectId = performance.LiveMultiEffectId, LiveTrackLabels = performance.LiveTrackLabels ?? [], LiveCharacters = performers,
            LiveMotionProps = await LoadProps(Scene.LiveMotionPropScheme, performance.LiveMotionProps), LiveSppPositions = performance.LiveSppPositions ?? [],
            LiveSpps = await LoadSpp(), LiveTimelineBranches = branches,
        };

        async Task<T?> Load<T>(string? name) where T : class
        {
            if (string.IsNullOrEmpty(name)) return null;
            var asset = Resources.Load<T>(name) ?? await assets.LoadAsync<T>(name);
            progress?.Report((float)++done / all);
            return asset;
        }

        async Task<IReadOnlyList<ILiveMotionPropModelData?>> LoadProps(List<CharacterPropRelation>? scheme, List<LiveMotionProp?>? props)
        {
            var models = new List<ILiveMotionPropModelData?>();
            for (int i = 0; i < (scheme?.Count ?? 0); i++)
                models.Add(props?.ElementAtOrDefault(i) is not { AssetAddress: { } address } ? null
                    : new LiveMotionPropModel(scheme![i].CharacterIndex, await Load<Template>(address), scheme[i].ParentBoneName ?? ""));
            return models;
        }

        async Task<IReadOnlyList<ILiveSppInfo>> LoadSpp()
        {
            if (Section is not { } spp || await LoadSection(spp.SppTemplateAddress) is not { } template) return [];
            return [new LiveSection(spp.Id, Path.GetFileName(spp.SppTemplateAddress!), Scene.SppStartFrame, Scene.SppEndFrame, template)
            {
                CommonTemplate = await Load<Template>(spp.CommonTemplateAddress), MotionProps = await LoadProps(spp.LiveMotionPropScheme, SectionProps),
            }];
        }

        // A show goes on without a section that is missing.
        async Task<Template?> LoadSection(string? name)
        {
            try
            {
                return await Load<Template>(name);
            }
            catch (FileNotFoundException e)
            {
                Log.Warning($"The show leaves out a section. {e.Message}");
                return null;
            }
        }
    }

    public void Dispose()
    {
        scene.Alive()?.Destroy();
        assets.Dispose();
    }
}
