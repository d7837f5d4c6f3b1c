using System.Globalization;

namespace Vemlo;

/// <summary>Lets the player hear a song before he chooses it: its best part, again and again, each time out of the silence.</summary>
public sealed class ShopBgmHandler : LoopingBgmHandler
{
    const string PreviewCueName = "preview", Songs = "songs/";
    const float FadeInDuration = 1;

    /// <summary>No song has this id.</summary>
    public const long NullBgmId = 0;

    /// <summary>The song that was asked for last; none after a stop.</summary>
    public long CurrentBgmId => CurrentName == null ? NullBgmId : long.Parse(CurrentName.AsSpan(Songs.Length), CultureInfo.InvariantCulture);

    /// <inheritdoc cref="LoopingBgmHandler.Switch"/>
    public void SwitchBgm(long musicId, Action? onLoadFinished = null, bool isReplayed = false) =>
        Switch(FormattableString.Invariant($"{Songs}{musicId}"), onLoadFinished, isReplayed);

    protected override IAudioEntity EntityOf(string name) => new AudioEntity(name, isRemoteResource: true, useSwb: true);

    protected override CueSheetHandler.CueHandler LoadCue(CueSheetHandler sheet)
    {
        var cue = sheet.LoadCueHandler(PreviewCueName);
        cue.SetCategory(SoundUtility.Category.SystemBGM);
        return cue;
    }

    protected override void Begin(CueSheetHandler.CueHandler cue, CancellationToken fading) => Repeat(cue, fading).Forget();

    static async Task Repeat(CueSheetHandler.CueHandler cue, CancellationToken fading)
    {
        do
        {
            // Before it begins: its first beat would click.
            cue.SetVolume(0, updateAll: true);
            cue.Resume();
            var rise = Tween.Run(null, 0, 1, FadeInDuration, Ease.OutQuad, volume => cue.SetVolume(volume, updateAll: true));
            using var end = fading.Register(() => rise.Kill());
            await cue.WaitForPlayEnd(fading);
            if (cue.IsPlayEnd()) cue.Prepare(0);
        }
        while (cue.IsPlaying());
    }
}
