using DALU2;

namespace Gallery;

/// <summary>A film takes the stage's place for its first six seconds and ends where the stage's own camera stands; then it all begins again.</summary>
public sealed class StageFilms : StageExhibit
{
    public override string About => "A film that leads to the stage, at any moment of the show.";

    const float Length = 9;

    LiveMovieHandler? films;

    public override async Task Build()
    {
        var stage = await OpenStage(15, "motions/jumpingjack_2", LiveSceneType.Training);
        stage.CurrentCharacterAnimator!.Speed = 1;
        films = new(new LiveSceneInformation
        {
            LiveFullMovies = [new() { AssetCode = "arrival", Duration = 6 * LiveSceneInformation.ReferenceFramerate, Framerate = 24, AspectRatio = 16f / 9 }],
        });
        await films.PrepareAsync();
        double start = Time.Now;
        EachFrame(() => films.OnUpdate((float)((Time.Now - start) % Length)));
    }
}
