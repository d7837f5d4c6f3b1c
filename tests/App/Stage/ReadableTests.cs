using DALU2;
using Gallery;
using Tests.Engine.Graphics;
using Vemlo;

namespace Tests.App.Stage;

/// <summary>A player two metres away must see what the instructor does, whatever plays around him.</summary>
public sealed class ReadableTests : GraphicsTest
{
    /// <summary>Of 255, as seen on screen.</summary>
    const float DarkGround = 90, BrightestGround = 170;

    [Fact]
    public async Task In_every_kind_of_section_of_every_song_he_stands_before_calm_ground()
    {
        Resources.Replace();
        ShippedContent.Open();
        // Dark skin in dark clothes.
        var stage = await LoadAtFullHour(() => StageExhibit.OpenStage(24, "motions/squat_2", LiveSceneType.Training));
        stage.SwitchCharacterMaskMode(isEnabled: true, activateBackground: true);
        var unreadable = new List<string>();
        foreach (long song in ShowTexts.Songs)
        {
            using var show = stage.PlayShow(song);
            // Evenings are bright all over.
            if (!StageShow.Instance.Current!.IsConcert) continue;
            var sections = LiveTimelineManager.Instance.MVDirectorSet.GetSubDirector("Stage")!.Asset!.Find("Sections")!.Clips;
            foreach (var section in sections.Reverse().DistinctBy(clip => clip.DisplayName))
            {
                // Flashes may be brighter: the middle one of three moments counts. He moves meanwhile, and other things stand behind him.
                var moments = ((float[])[.4f, .57f, .74f]).Select(share =>
                {
                    stage.SetSongTime((float)(section.Start + section.Duration * share));
                    Loop.Step(.7f);
                    return GroundAround(stage);
                }).ToArray();
                float middle = MiddleOf(moments.Select(ground => ground.Middle)), brightest = MiddleOf(moments.Select(ground => ground.Brightest));
                if (middle > DarkGround || brightest > BrightestGround) unreadable.Add($"{song} {section.DisplayName}: {middle:0}, {brightest:0}");
            }
        }
        Assert.Empty(unreadable);

        static float MiddleOf(IEnumerable<float> three) => three.Order().ElementAt(1);
    }

    /// <summary>How bright the picture is within a hand's breadth of his outline: half of it, and nine tenths, are darker.</summary>
    static (float Middle, float Brightest) GroundAround(LiveSceneView stage)
    {
        using var mask = ((RenderTexture)stage.CharacterMaskTexture!).Read();
        using var picture = stage.RenderTexture!.Read();
        var (figure, pixels) = (mask.Pixels, picture.Pixels);
        int width = mask.Width, height = mask.Height, reach = height * 35 / 620;
        // How many pixels away he is, row by row and then from row to row.
        int[] away = new int[width * height];
        for (int i = 0; i < away.Length; i++) away[i] = figure[i].Red > 127 ? 0 : width;
        for (int i = 1; i < away.Length; i++) away[i] = Math.Min(away[i], Math.Min(away[i - 1], i < width ? width : away[i - width]) + 1);
        for (int i = away.Length - 2; i >= 0; i--) away[i] = Math.Min(away[i], Math.Min(away[i + 1], i + width < away.Length ? away[i + width] : width) + 1);
        float[] ground = [.. Enumerable.Range(0, away.Length).Where(i => away[i] > 2 && away[i] < reach).Select(i =>
        {
            var pixel = pixels[i / width * picture.Height / height * picture.Width + i % width * picture.Width / width];
            return .2126f * pixel.Red + .7152f * pixel.Green + .0722f * pixel.Blue;
        }).Order()];
        return (ground[ground.Length / 2], ground[ground.Length * 9 / 10]);
    }
}
