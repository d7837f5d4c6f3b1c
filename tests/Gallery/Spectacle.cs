using DALU2;

namespace Gallery;

/// <summary>
/// What flies, falls and shines round an instructor, one after the other for two seconds each: "--on Paper,Mist" chooses, "--song 15 --from 40" says
/// at which place of which song.
/// </summary>
public sealed class Spectacle : StageExhibit
{
    const double Turn = 2;

    public override string About => "Air, sky and spectacle of the stage, whatever the song.";

    public override async Task Build()
    {
        int song = Number("--song", 17);
        double from = Number("--from", 20d);
        var stage = await OpenStage(15, "motions/jumpingjack_2", LiveSceneType.Training);
        var show = Resources.Load<SongShow>(SongShow.ResourcesPath(song))!;
        StageLooks.Instance.Show((int)LiveSceneType.Training, isEvening: !show.IsConcert);
        StageShow.Instance.Begin(show);
        Transform[] things = [.. stage.Transform.Find("picture/Air")!.Children.Where(thing => !thing.Object.Active)];
        if (Option("--on") is { } names) things = [.. names.Split(',').Select(name => Array.Find(things, thing => thing.Name == name)!)];
        EachFrame(() =>
        {
            LiveTimelineManager.Instance.SceneTime = from + Time.Now;
            for (int i = 0; i < things.Length; i++) things[i].Object.Active = (int)(Time.Now / Turn) % things.Length == i;
        });
    }
}
