/*
 * Shows the last two seconds of each concert show in turn, round and round. Build opens a stage
 * and collects the shows once; after that each frame derives both the show and its moment from the
 * clock.
 */
using DALU2;

namespace Gallery;

/// <summary>The end of every song, two seconds each: drones draw its picture.</summary>
public sealed class DronePictures : StageExhibit
{
    const double Turn = 2;

    public override string About => "What the drones draw at the end of each song.";

    public override async Task Build()
    {
        await OpenStage(15, "motions/jumpingjack_2", LiveSceneType.Training);
        MasterManager.Instance.Initialize();
        SongShow[] shows =
        [
            .. MasterManager.Instance.Database.MusicTable.All.Select(song => Resources.Load<SongShow>(SongShow.ResourcesPath(song.Id))!)
                .Where(show => show.IsConcert),
        ];
        StageLooks.Instance.Show((int)LiveSceneType.Training, isEvening: false);
        EachFrame(() =>
        {
            var show = shows[(int)(Time.Now / Turn) % shows.Length];
            if (StageShow.Instance.Current != show) StageShow.Instance.Begin(show);
            // At second 5 the third show is on, 5 % 2 = 1 second after its last two began, so one
            // second before its end.
            LiveTimelineManager.Instance.SceneTime = show.Timeline!.Duration - Turn + Time.Now % Turn;
        });
    }
}
