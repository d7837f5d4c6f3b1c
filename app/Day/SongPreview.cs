using DALU2;
using DaluFramework;
using R3;

namespace Vemlo;

/// <summary>Lets songs be heard before they are chosen, in place of the page's music.</summary>
sealed class SongPreview
{
    ShopBgmHandler? handler;

    /// <summary>Some song was asked for.</summary>
    public bool WasHeard => handler != null;

    /// <summary>0 when none plays.</summary>
    public long CurrentId => handler?.CurrentBgmId ?? 0;

    public void Play(Music music)
    {
        handler = BgmHandlerSwitcher.Instance.SwitchBgmHandler<ShopBgmHandler>();
        handler.SwitchBgm(music.Id);
    }

    /// <summary>The page's music comes back.</summary>
    public void Stop()
    {
        handler?.StopCurrentBgm();
        BgmHandlerSwitcher.Instance.SwitchBgmHandler<NormalBgmHandler>().SwitchBgm(TrainingRootNavigatedPresenter.DefaultBgmName);
    }
}

/// <summary>The preview buttons of a list of songs. A tap on the one that plays stops it, and at most one song shows that it plays.</summary>
sealed class PreviewButtons
{
    readonly List<(long MusicId, Action<bool> Show)> buttons = [];
    readonly Subject<Music> playSubject = new();
    readonly Subject<long> stopSubject = new();
    long playingId;

    public Observable<Music> PlayEvent => playSubject;

    public Observable<long> StopEvent => stopSubject;

    /// <param name="show">Gives the button one face or the other.</param>
    public void Add(Music music, Observable<Unit> taps, Action<bool> show)
    {
        buttons.Add((music.Id, show));
        taps.Subscribe(_ => OnTap(music, show));
    }

    /// <summary>The list is about to be built anew.</summary>
    public void Clear() => buttons.Clear();

    public void ShowStopped(long musicId)
    {
        foreach (var (id, show) in buttons)
            if (id == musicId) show(false);
    }

    void OnTap(Music music, Action<bool> show)
    {
        long before = playingId;
        ShowStopped(before);
        playingId = music.Id == before ? 0 : music.Id;
        if (playingId == 0)
        {
            stopSubject.OnNext(before);
            return;
        }
        show(true);
        playSubject.OnNext(music);
    }
}
