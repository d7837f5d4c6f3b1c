using DALU2;

namespace Gallery;

/// <summary>"--song 17": how a song is introduced while its screen loads. After two seconds it has loaded, and waits for a tap.</summary>
public sealed class SongIntroduction : Exhibit
{
    public override string About => "A song is introduced while its screen loads.";

    public override async Task Build()
    {
        await TrainedPlayer.OpenContent();
        DaluFramework.Application.Initialize(new VemloApplication { ResourceLoader = new ResourcesResourceLoader() });
        var song = MasterManager.Instance.Database.MusicTable.FindById(Number("--song", 17L));
        var pictures = new AssetMap(beginLoadRequestsImmediately: true);
        TrainingTransitionView.RequireAssets(pictures, song);
        await pictures.LoadAllRequestsAsync();
        Play(await TrainingTransitionView.LoadAsync("Program.02", song, pictures)).Forget();
    }

    static async Task Play(TrainingTransitionView introduction)
    {
        await introduction.ShowAsync();
        await Frames.Delay(2);
        await introduction.HideAsync();
    }
}
