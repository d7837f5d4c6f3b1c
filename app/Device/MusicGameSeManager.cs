namespace Vemlo;

/// <summary>The small sounds of the training screens.</summary>
public sealed class MusicGameSeManager
{
    /// <summary>The last seconds tick while the instructor counts, and his numbers matter more.</summary>
    const float CountVolume = .4f;

    CueSheetHandler? seCueSheetHandler;
    CueSheetHandler.CueHandler? seCountCueHandler;

    public static MusicGameSeManager Instance { get; } = new();

    public async Task Initialize()
    {
        if (seCueSheetHandler != null) return;
        seCueSheetHandler = await CommonSeManager.CommonSeCueSheet.LoadCueSheetAsync(loadSwbOnMemory: false);
        seCountCueHandler = seCueSheetHandler.LoadCueHandler("se_ok_3", enableAudioSyncedTimer: false, useLowLatencyVoicePool: true);
        seCountCueHandler.SetCategory(SoundUtility.Category.MusicGameSE);
        seCountCueHandler.SetVolume(CountVolume, updateAll: false);
    }

    /// <summary>Ticks once for each of the last seconds.</summary>
    public void PlayCountEffect() => seCountCueHandler?.Play(0);
}
