namespace DALU2;

/// <summary>The sounds of buttons and dialogs. They stay loaded, so that a tap is heard at once.</summary>
public sealed class CommonSeManager : IDisposable
{
    public static readonly AudioResource CommonSeCueSheet = new("SystemSE/common", "Sound/Builtin/SystemSE/common.scb", null);

    static readonly string[] Names =
        ["se_ok_1", "se_ok_2", "se_ok_3", "se_back", "se_slider", "se_open", "se_alert", "se_countup", "se_get_contents"];

    readonly Dictionary<string, CueSheetHandler.CueHandler> cues = [];
    CueSheetHandler? seCueSheetHandler;

    public static CommonSeManager Instance { get; } = new();

    /// <summary>Before this has ended, nothing is heard.</summary>
    /// <exception cref="CueSheetLoadFailedException"/>
    public async Task Initialize()
    {
        if (seCueSheetHandler != null) return;
        var sheet = await CommonSeCueSheet.LoadCueSheetAsync();
        foreach (string name in Names) cues[name] = sheet.LoadCueHandler(name, useLowLatencyVoicePool: true);
        seCueSheetHandler = sheet;
    }

    /// <summary>Decide, confirm.</summary>
    public void PlayOk1Effect() => Play("se_ok_1");

    /// <summary>The second confirmation, and the buttons of dialogs.</summary>
    public void PlayOk2Effect() => Play("se_ok_2");

    /// <summary>Toggles and tabs.</summary>
    public void PlayOk3Effect() => Play("se_ok_3");

    public void PlayBackEffect() => Play("se_back");

    public void PlaySliderEffect() => Play("se_slider");

    public void PlayOpenEffect() => Play("se_open");

    public void PlayAlertEffect() => Play("se_alert");

    /// <summary>Ticks until the caller stops it.</summary>
    public Playback PlayCountUpEffect() => Play("se_countup");

    public void PlayGetContentsEffect() => Play("se_get_contents");

    public void Dispose()
    {
        cues.Clear();
        seCueSheetHandler?.Dispose();
        seCueSheetHandler = null;
    }

    Playback Play(string name) => cues.TryGetValue(name, out var cue) ? cue.PlayBack(0) : default;
}
