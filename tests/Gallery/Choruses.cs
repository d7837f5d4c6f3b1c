using DALU2;
using SkiaSharp;

namespace Gallery;

/// <summary>
/// The chorus of every song, four bars of each: none should be mistaken for another. "--film FILE" puts them side by side into one picture,
/// "--bars 2.25" says how long after its first beat, "--last yes" takes the last chorus, "--section verse" another section, "--songs 17,39" only
/// some songs.
/// </summary>
public sealed class Choruses : StageExhibit
{
    const int SheetWidth = 1920, Bars = 4;

    /// <param name="Start">Seconds of the song.</param>
    sealed record Chorus(Music Music, SongShow Show, float Start);

    Chorus[] choruses = [];

    public override string About => "The chorus of every song, one after the other.";

    public override async Task Build()
    {
        await OpenStage(15, "motions/jumpingjack_2", LiveSceneType.Training);
        MasterManager.Instance.Initialize();
        choruses = [.. MasterManager.Instance.Database.MusicTable.All.Where(
            music => Option("--songs")?.Split(',').Contains($"{music.Id}") != false).Select(Find)];
        Chorus? current = null;
        int next = 0;
        float time = 0;
        EachFrame(() =>
        {
            if (Option("--film") != null) return;
            time += Time.Delta;
            if (current == null || time > LengthOf(current, Bars))
            {
                (current, time) = (choruses[next++ % choruses.Length], 0);
                Begin(current);
            }
            LiveTimelineManager.Instance.SceneTime = current.Start + time;
        });
    }

    static Chorus Find(Music music)
    {
        var show = Resources.Load<SongShow>(SongShow.ResourcesPath(music.Id))!;
        var sections = show.Timeline!.Find("Sections")!.Clips
            .Where(clip => Option("--section") is { } name ? clip.DisplayName == name : clip.DisplayName is "chorus" or "drop").ToArray();
        // Evenings have none.
        var section = sections.Length == 0 ? show.Timeline!.Find("Sections")!.Clips.Skip(1).First() : Option("--last") == null ? sections[0] : sections[^1];
        return new(music, show, (float)section.Start);
    }

    static float LengthOf(Chorus chorus, float bars) => bars * 240 / chorus.Show.Tempo;

    static void Begin(Chorus chorus)
    {
        if (StageShow.Instance.Current is { } before) StageShow.Instance.End(before);
        StageLooks.Instance.Show((int)LiveSceneType.Training, isEvening: !chorus.Show.IsConcert);
        StageShow.Instance.Begin(chorus.Show);
    }

    public override void Shoot(FrameStep drawing, string file)
    {
        int columns = Math.Min(choruses.Length, 4), width = SheetWidth / columns, height = width * 9 / 16;
        using var sheet = new SKBitmap(SheetWidth, (choruses.Length + columns - 1) / columns * height);
        using var canvas = new SKCanvas(sheet);
        using var font = new SKFont(SKFontManager.Default.MatchFamily("VL PGothic"), 17);
        using var white = new SKPaint { Color = SKColors.White, IsAntialias = true };
        float bars = Number("--bars", 2.25f);
        foreach (var (i, chorus) in choruses.Index())
        {
            Begin(chorus);
            // What moves slowly needs some frames to get there.
            for (int frame = -60; frame <= 0; frame++)
            {
                LiveTimelineManager.Instance.SceneTime = chorus.Start + LengthOf(chorus, bars) + frame / 60f;
                Loop.Step();
            }
            drawing.Run();
            drawing.Run();
            using var picture = LiveMainCameraEffect.Instance!.RenderTexture.Read();
            var place = SKRect.Create(i % columns * width, i / columns * height, width, height);
            canvas.DrawImage(SKImage.FromBitmap(picture), place, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
            canvas.DrawText($"{chorus.Music.Id} {chorus.Music.Title}", place.Left + 8, place.Bottom - 8, SKTextAlign.Left, font, white);
        }
        File.WriteAllBytes(file, sheet.ToPng());
    }
}
