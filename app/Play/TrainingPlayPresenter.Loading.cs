namespace Vemlo;

/// <remarks>Everything is ready before the program begins: nothing is loaded while it plays.</remarks>
public sealed partial class TrainingPlayPresenter
{
    protected override async Task<TransitionResult> LoadAsync(Dictionary<string, object?> parameters, TrainingRootNavigatedView? view)
    {
        await RootView.SetActiveFadeAsync(true, FadeSeconds);
        var debugMenu = parameters.GetValueOrDefault(ParameterKeys.DebugTrainingMenu) as TrainingMenu;
        isDebug = debugMenu != null;
        trainingMenu = debugMenu ?? GameData.Instance.TrainingMenu!;
        program = trainingMenu.CurrentProgram;
        bool isStretch = program.Music.IsStretch;

        Stage.LipSyncher.ChangeAudioSource(null);
        Stage.SetTrainingAnimationId(program.TrainingModels[0].TrainingAnimation.Id);
        await LoadCharacter(program.Character, null, LiveSceneType.Training);
        var props = await Stage.CreateProps([.. program.TrainingModels.SelectMany(model => model.Props).DistinctBy(prop => prop.Id)]);
        var success = isStretch ? null : await Stage.LoadOwnMotion("success");
        var breather = isStretch ? null : await Stage.LoadOwnMotion("breather");
        var exercises = await ExerciseClips.LoadAsync(program.TrainingModels, clips);
        var bgmHandler = await LoadSongAsync();
        Disposables.Add(Stage.PlayShow(program.MusicId));
        voiceHandler = new(isStretch, program.TrainingModels, program.Character, Stage.LipSyncher);
        await voiceHandler.PrepareAsync();
        // The covers between exercises are heard when they are seen: the sound's bank stays for the whole program.
        Disposables.Add(await OneshotSeManager.OfficeCueSheet.LoadCueSheetAsync());
        SoundUtility.ApplyTrainingSystemConfig(SystemConfig.Load(), isStretch);

        float songSeconds = bgmHandler.GetTotalSongTime();
        Layout = program.BeatKeyAsset.CalculateActualKeySeconds(exercises, songSeconds);
        gameState.Initialize(songSeconds, Layout.InitSongTime);
        Disposables.Add(song = new(bgmHandler, gameState));

        this.view = view as TrainingPlayView ?? await TrainingPlayView.LoadAsync();
        this.view.Initialize(isStretch);
        this.view.UpdateTrainingName(program.TrainingModels[0]);
        this.view.SetActiveUi(false);
        this.view.Timeline!.PrepareTimeline(Layout, Stage, props, success, breather, voiceHandler);
        Initialize();
        return TransitionResult.Ok;
    }

    /// <summary>Puts the song in the place of the page's music, ready to begin.</summary>
    async Task<MusicGameBgmHandler> LoadSongAsync()
    {
        var bgmHandler = new MusicGameBgmHandler(new AudioEntity($"songs/{program.MusicId}", isRemoteResource: true, useSwb: true));
        Disposables.Add(bgmHandler);
        BgmHandlerSwitcher.Instance.SwitchBgmHandler(bgmHandler);
        if (bgmHandler.GetDownloadSize() > 0) await bgmHandler.Download(null);
        await bgmHandler.LoadAudioAsync(0);
        return bgmHandler;
    }
}
