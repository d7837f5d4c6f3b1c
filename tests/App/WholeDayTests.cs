using System.Diagnostics;
using DaluFramework;
using Engine;
using Tests.Engine;
using Vemlo;
using Xunit;

namespace Tests.App;

/// <summary>Plays the real game, in a process of its own, through a whole day. Pictures of all screens stay in "pictures/day" beside the tests.</summary>
public sealed class WholeDayTests : DeviceTest
{
    static readonly string Pictures = Path.Combine(AppContext.BaseDirectory, "pictures", "day");

    [Fact]
    public void A_day_leads_hands_free_from_the_start_to_its_result()
    {
        ShippedContent.Open();
        MasterManager.Instance.Initialize();
        GameData.Reload();
        var data = GameData.Instance;
        data.UpdateTrainer(MasterManager.Instance.Database.TrainerTable.All[0]);
        GameDataUtil.AddStampCard(data.CurrentTrainer!.Id);
        (data.Version, data.IsHandsFreeMode, data.TrainingDifficulty) = (GameData.GameDataVersion, true, TrainingDifficulty.Easy);
        data.Save();

        string complaints = Play();
        Assert.True(complaints == "", complaints);

        Preferences.Reload();
        GameData.Reload();
        data = GameData.Instance;
        int programs = data.TrainingMenu!.Programs.Count;
        Assert.Equal(TrainingMenu.MenuState.Finished, TrainingMenu.GetMenuState());
        Assert.Equal((programs * 50, programs * 10, 1), (data.MuscleExp, data.MuscleCoin, GameDataUtil.GetStampCount()));
        Assert.Equal(1, data.ShareCount);
        Assert.Empty(Directory.GetFiles(Folder, "shared_training_result*"));
    }

    /// <returns>What went wrong.</returns>
    string Play()
    {
        if (Directory.Exists(Pictures)) Directory.Delete(Pictures, recursive: true);
        using var game = Process.Start(new ProcessStartInfo("dotnet", [typeof(Gallery.TrainedPlayer).Assembly.Location, "--day", Pictures])
        {
            RedirectStandardError = true,
            Environment = { ["VEMLO_DATA"] = Folder, ["HOME"] = Folder, ["XDG_RUNTIME_DIR"] = Folder, ["SDL_AUDIO_DRIVER"] = "dummy" },
        })!;
        string[] lines = game.StandardError.ReadToEnd().Split('\n');
        game.WaitForExit();
        return string.Join('\n', game.ExitCode == 0 ? lines.Where(line => line.StartsWith("Error", StringComparison.Ordinal)) : lines);
    }
}
