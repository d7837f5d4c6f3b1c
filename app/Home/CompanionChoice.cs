namespace Vemlo;

/// <summary>The player chooses a companion.</summary>
public static class CompanionChoice
{
    /// <summary>Makes the chosen trainer the record's companion. The caller gives out the stamp card, and saves.</summary>
    /// <param name="page">The page over which the choice opens.</param>
    /// <param name="isTutorial">Asks once more before the choice counts.</param>
    /// <returns>Null when the choice could not be loaded; the player has read why.</returns>
    public static async Task<Trainer?> RunAsync(TrainingRootNavigatedPresenter page, bool isTutorial)
    {
        Trainer[] trainers = [.. MasterManager.Instance.Database.TrainerTable.All];
        var (isLoaded, dialog) = await Presenter.ExecuteSingleLoadingTask<TrainerSelectDialogPresenter>(canRetry: false,
            async () => (TransitionResult.Ok, await TrainerSelectDialogPresenter.LoadAsync(page, trainers, isTutorial)));
        if (!isLoaded) return null;
        using (dialog) await dialog!.ChooseAsync();
        var chosen = trainers.First(trainer => trainer.CharacterId == dialog.SelectedCharacterId);
        GameData.Instance.UpdateTrainer(chosen);
        return chosen;
    }
}
