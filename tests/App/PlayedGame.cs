using System.Diagnostics;
using Tests.Engine.Graphics;
using Vemlo;

namespace Tests.App;

/// <summary>The real game in a process of its own, played to a plan of the gallery at many times its speed.</summary>
static class PlayedGame
{
    /// <summary>Saves a player who has chosen his companion and begins today.</summary>
    public static void SaveBeginner(bool isHandsFree = false)
    {
        ShippedContent.Open();
        MasterManager.Instance.Initialize();
        GameData.Reload();
        var data = GameData.Instance;
        data.UpdateTrainer(MasterManager.Instance.Database.TrainerTable.All[0]);
        GameDataUtil.AddStampCard(data.CurrentTrainer!.Id);
        (data.Version, data.IsHandsFreeMode, data.TrainingDifficulty) = (GameData.GameDataVersion, isHandsFree, TrainingDifficulty.Easy);
        data.Save();
    }

    /// <param name="plan">What the gallery calls it. Pictures of the screens stay in "pictures" beside the tests.</param>
    /// <param name="folder">Where the player's data lies.</param>
    /// <returns>Whether it came to its end, and everything that the game complained about.</returns>
    public static async Task<(bool IsDone, string[] Complaints)> Play(string plan, string folder, params (string Name, string Value)[] environment)
    {
        string pictures = Path.Combine(AppContext.BaseDirectory, "pictures", plan);
        if (Directory.Exists(pictures)) Directory.Delete(pictures, recursive: true);
        var start = new ProcessStartInfo("dotnet", [typeof(Gallery.TrainedPlayer).Assembly.Location, $"--{plan}", pictures])
        {
            RedirectStandardError = true,
            Environment = { ["VEMLO_DATA"] = folder, ["HOME"] = folder, ["XDG_RUNTIME_DIR"] = folder, ["SDL_AUDIO_DRIVER"] = "dummy" },
        };
        foreach (var (name, value) in environment) start.Environment[name] = value;
        // Whoever waits may go on in another thread, and only this one can let go of the window that tests draw in.
        HiddenWindow.Leave();
        using var game = Process.Start(start)!;
        string errors = await game.StandardError.ReadToEndAsync();
        await game.WaitForExitAsync();
        return (game.ExitCode == 0, errors.Split('\n'));
    }
}
