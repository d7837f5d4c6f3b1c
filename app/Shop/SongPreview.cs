namespace Vemlo;

/// <summary>Lets songs be heard before they are chosen, in place of the page's music.</summary>
public static class SongPreview
{
    /// <summary>One for all screens: whatever is asked for next waits until the one before has faded.</summary>
    static readonly ShopBgmHandler Player = new();

    static SongPreview() => Player.FellSilent += () =>
    {
        if (BgmHandlerSwitcher.Instance.CurrentBgmHandler == Player) Stop();
    };

    /// <summary>The song that plays or is about to.</summary>
    public static long CurrentId => Player.CurrentBgmId;

    /// <summary>A second tap on the same song gives the page its music back.</summary>
    public static void Toggle(Music music)
    {
        if (CurrentId == music.Id)
        {
            Stop();
            return;
        }
        BgmHandlerSwitcher.Instance.SwitchBgmHandler(Player);
        Player.SwitchBgm(music.Id);
    }

    /// <summary>The page's music comes back, unless it plays anyway.</summary>
    public static void Stop() =>
        BgmHandlerSwitcher.Instance.SwitchBgmHandler<NormalBgmHandler>().SwitchBgm(TrainingRootNavigatedPresenter.DefaultBgmName);
}

/// <summary>The button of a song that can be heard. It shows what is really playing, wherever that was begun or ended.</summary>
public sealed class PreviewButtonView : ButtonView
{
    [Authored] SceneObject _play = null!, _stop = null!;

    public long MusicId { get; set; }

    protected override void OnUpdate()
    {
        bool isPlaying = MusicId != ShopBgmHandler.NullBgmId && SongPreview.CurrentId == MusicId;
        (_play.Active, _stop.Active) = (!isPlaying, isPlaying);
    }
}
