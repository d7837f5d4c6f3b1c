namespace Vemlo;

/// <summary>Lets the player choose the song of a program, and hear the songs before.</summary>
public sealed class TrainingMusicChangeDialogPresenter : GoodsChangeDialogPresenter<TrainingMusicChangeDialogView, Music>
{
    /// <summary>The program's song, unless the player has decided on another one.</summary>
    public long SelectedMusicId => SelectedId;

    /// <summary>Some song was heard, so the page's music has changed meanwhile.</summary>
    public bool ListenedMusic { get; private set; }

    public static async Task<TrainingMusicChangeDialogPresenter> LoadAsync(TrainingProgram trainingProgram)
    {
        var dialog = new TrainingMusicChangeDialogPresenter();
        await dialog.LoadAsync(
            [.. MasterManager.Instance.Database.MusicTable.All.Where(row => !row.IsStretch).OrderBy(row => row.OrderNum).ThenBy(row => row.Id)],
            trainingProgram.MusicId);
        dialog.SubscribeEventToTask(dialog.View.PlayMusicEvent, dialog.OnPlayMusic);
        return dialog;
    }

    protected override Goods GoodsOf(Music row) => Goods.Of(row);

    protected override void OnSelected(Music row)
    {
        Log.Info($"Music.Id={row.Id}を選択");
        base.OnSelected(row);
    }

    void OnPlayMusic(Music music)
    {
        ListenedMusic = true;
        SongPreview.Toggle(music);
    }

    protected override void StopPreview()
    {
        if (ListenedMusic) SongPreview.Stop();
    }
}

[TemplatePath("UI/Templates/Training/TrainingMusicChangeDialogView")]
public sealed class TrainingMusicChangeDialogView : GoodsChangeDialogView<Music>
{
    public Observable<Music> PlayMusicEvent => ((ShopMusicListView)List).PlayMusicEvent;
}
