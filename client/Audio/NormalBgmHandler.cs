namespace DALU2;

/// <summary>The music of the screens.</summary>
public sealed class NormalBgmHandler : LoopingBgmHandler
{
    /// <summary>The piece that was asked for last; null after a stop.</summary>
    public string? CurrentBgmName => CurrentName;

    /// <inheritdoc cref="LoopingBgmHandler.Switch"/>
    public void SwitchBgm(string? name, Action? onLoadFinished = null, bool isReplayed = false) => Switch(name, onLoadFinished, isReplayed);

    protected override IAudioEntity EntityOf(string name) => AudioPathResolver.Bgm(name);

    protected override CueSheetHandler.CueHandler LoadCue(CueSheetHandler sheet)
    {
        var cue = sheet.LoadCueHandler();
        cue.SetLoop(true);
        return cue;
    }
}
