/*
 * Builds a performance from local records in two steps. GetUsualPlaySetting turns a song into a
 * choice of performers, props and sections; GetPlaySetting then turns the song and a choice, usual
 * or changed, into the response that LiveResourceHandler loads. Props and their schemes travel as
 * parallel lists matched by index, so the helpers keep a slot for each place. Nothing is loaded
 * here: the result holds ids, frames and addresses.
 */
namespace DALU2.Live;

/// <summary>Describes a performance from the records that ship with the game, as a server would.</summary>
public static class LiveMockActivator
{
    static MasterDataManager Records => MasterDataManager.Instance;

    /// <summary>The song with its usual performers and all of its sections.</summary>
    /// <exception cref="FileNotFoundException">One of the named performers isn't there.</exception>
    public static LivePlaySettingAsset GetUsualPlaySetting(LiveSongAsset song)
    {
        // The first section recorded for the song counts. Without one, places is empty, and the
        // choice gets no section and no section props.
        var section = Records.AvailableLiveSPPAssets.Find(spp => spp.LiveSongId == song.Id);
        int[] places = section?.DefaultLiveSppPositions ?? [];
        // Effect, track labels and target frame aren't set here and keep the defaults of
        // LivePlaySettingAsset.
        return new()
        {
            LiveCharacterAssets = [.. song.CharacterIds.Select(id => Records.FindLiveCharacterAsset(id)
                ?? throw new FileNotFoundException($"\"{song.Title}\" needs performer {id}, who isn't there."))],
            LiveMotionPropAssets = GetLiveMotionPropAssets(song.MotionPropInfos, song, song.CharacterIds),
            LiveSPPMotionPropAssets = GetLiveMotionPropAssets(section?.MotionPropInfos ?? [], song, [.. places.Select(song.CharacterIds.ElementAtOrDefault)]),
            LiveSPPAsset = section, LiveSppPositions = places,
            TimelineBranchAssets = Records.AvailableTimelineBranchAssets.FindAll(branch => branch.LiveSongId == song.Id),
        };
    }

    /// <summary>One for each place; none leaves it empty.</summary>
    static List<LiveMotionPropAsset?> GetLiveMotionPropAssets(List<LiveMotionPropInfo> places, LiveSongAsset song, int[] liveCharacterIds) =>
        [.. places.Select(place =>
        {
            // Both must hold: a place of type None with another id is still looked up.
            bool isEmpty = place is { Type: LiveMotionPropType.None, Id: 0 };
            // The index counts within the list handed in, not always within the song's. With
            // section places [2, 0], index 0 means the song's third performer.
            bool hasPerformer = place.CharacterIndex >= 0 && place.CharacterIndex < liveCharacterIds.Length;
            return isEmpty || !hasPerformer ? null : Records.FindLiveMotionPropAsset(place, song, liveCharacterIds[place.CharacterIndex]);
        })];

    /// <summary>
    /// Schemes come from the song's and the section's records, but props from the choice, so the
    /// choice must keep its props in the order of those places. The section keeps its recorded
    /// length wherever it starts, and its film gets the same start and length.
    /// </summary>
    public static MusicGamePrepareResponse GetPlaySetting(LiveSongAsset song, LivePlaySettingAsset choice) => new()
    {
        LiveSceneInformation = new()
        {
            Id = song.Id, LiveSceneAssetAddress = song.LiveSceneName, LiveMotionPropScheme = Scheme(song.MotionPropInfos),
            SppStartFrame = FindSectionStart(song, choice), SppEndFrame = FindSectionStart(song, choice) + song.SPPEndedAt - song.SPPBeganAt,
        },
        Lyrics = song.Lyrics.Count == 0 ? null : new() { Lyrics = song.Lyrics },
        LiveMultiEffectId = choice.LiveMultiEffectId, LiveTrackLabels = [.. choice.LiveTrackLabels], LiveSppPositions = [.. choice.LiveSppPositions],
        LiveCostumes = [.. choice.LiveCharacterAssets.Select(performer =>
            new LiveCostume { Id = performer.Id, CharacterId = performer.CharacterId, CostumeSetAssetAddress = FindCostume(performer) })],
        LiveMotionProps = Props(choice.LiveMotionPropAssets),
        LiveTimelineBranches = [.. choice.TimelineBranchAssets.Select(branch => new LiveTimelineBranch
        {
            Id = branch.Id, Title = branch.Title, StartFrame = branch.StartFrame, EndFrame = branch.EndFrame, TemplateAddress = branch.TemplatePath,
        })],
        Spp = choice.LiveSPPAsset is not { } spp ? null : new()
        {
            Id = spp.Id, SppTemplateAddress = spp.TemplatePath, CommonTemplateAddress = spp.CommonTemplatePath,
            LiveMotionPropScheme = Scheme(spp.MotionPropInfos),
            LiveFullMovie = spp.MovieAssetCode == "" ? null : new()
            {
                AssetCode = spp.MovieAssetCode, StartFrame = FindSectionStart(song, choice), Duration = song.SPPEndedAt - song.SPPBeganAt,
                Framerate = PictureFilm.Framerate, AspectRatio = 16f / 9,
            },
        },
        // A section's list ends at its first gap, so an empty place is a prop without an address.
        SppMotionProps = [.. Props(choice.LiveSPPMotionPropAssets).Select(prop => prop ?? new())],
    };

    /// <summary>
    /// A negative target means the recorded start; 0 is a real frame. If a section is recorded from
    /// 3000 to 3600, a target of 4000 makes it run from 4000 to 4600, and -1 leaves it as recorded.
    /// </summary>
    static int FindSectionStart(LiveSongAsset song, LivePlaySettingAsset choice) =>
        choice.SPPTargetFrame < 0 ? song.SPPBeganAt : choice.SPPTargetFrame;

    /// <summary>
    /// Empty places get a relation too, or later props would hang on the wrong performer or bone.
    /// </summary>
    static List<CharacterPropRelation> Scheme(List<LiveMotionPropInfo> places) =>
        [.. places.Select(place => new CharacterPropRelation { CharacterIndex = place.CharacterIndex, ParentBoneName = place.ParentBoneName })];

    static List<LiveMotionProp?> Props(IEnumerable<LiveMotionPropAsset?> props) =>
        [.. props.Select(prop => prop == null ? null : new LiveMotionProp { Id = prop.Id, Name = prop.PropName, AssetAddress = prop.FullTemplatePath })];

    /// <summary>What he should wear, or his usual clothes when that isn't there.</summary>
    public static string FindCostume(LiveCharacterAsset performer)
    {
        // The usual clothes are only looked up when the chosen address isn't valid. If there are
        // none either, the chosen path goes out unchanged and nothing is logged.
        if (Oxel.Oxel.Instance.IsValidKey(performer.CostumeSetPath) || Records.FindDefaultLiveCharacterAsset(performer.CharacterId) is not { } usual)
            return performer.CostumeSetPath;
        Log.Error($"衣装が見つかりませんでした。: {performer.CostumeName}");
        return usual.CostumeSetPath;
    }
}
