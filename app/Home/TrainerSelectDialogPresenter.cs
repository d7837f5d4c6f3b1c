/*
 * Lets the player pick a trainer in a modal dialog, using the stage of the page below to show the
 * one on display. LoadAsync covers the page, then loads voices, view, portraits and the first
 * trainer; ChooseAsync uncovers it and runs the dialog. A tapped portrait goes through
 * OnDecideCharacter to Show and Greet, while the decide button goes to OnClose. The result stands
 * in SelectedCharacterId, which Show sets.
 */
namespace Vemlo;

/// <summary>
/// The player chooses a companion. All can be looked at and heard; those whom the player's rank hasn't reached yet can't be taken. There is no
/// way out but a choice.
/// </summary>
public sealed class TrainerSelectDialogPresenter : DialogPresenter<TrainerSelectDialogView>
{
    const float FadeSeconds = .5f;
    readonly TrainingRootNavigatedPresenter page;
    readonly IReadOnlyList<Trainer> trainers;
    readonly bool isTutorial;
    /// <summary>
    /// Read once, so that the locks on the portraits and the decide button are judged by the same
    /// rank as long as the dialog lives.
    /// </summary>
    readonly long muscleRank = new MuscleRankModel(GameData.Instance).MuscleRankId;
    TalkVoiceHandler? voiceHandler;

    TrainerSelectDialogPresenter(TrainingRootNavigatedPresenter page, IReadOnlyList<Trainer> trainers, bool isTutorial) =>
        (this.page, this.trainers, this.isTutorial) = (page, trainers, isTutorial);

    /// <summary>The trainer on display.</summary>
    public int SelectedCharacterId { get; private set; }

    /// <summary>Leaves the page covered until the choice begins.</summary>
    /// <param name="page">The page over which the dialog opens; it lends its stage.</param>
    /// <param name="isTutorial">Asks once more before the choice counts.</param>
    public static async Task<TrainerSelectDialogPresenter> LoadAsync(TrainingRootNavigatedPresenter page, IReadOnlyList<Trainer> trainers, bool isTutorial)
    {
        await page.RootView.SetActiveFadeAsync(true, FadeSeconds);
        var dialog = new TrainerSelectDialogPresenter(page, trainers, isTutorial);
        try
        {
            await dialog.LoadAsync();
        }
        catch
        {
            // The caller gets no dialog to dispose when loading fails, so the voices and the
            // stage's mask mode are given back here.
            dialog.Dispose();
            throw;
        }
        return dialog;
    }

    async Task LoadAsync()
    {
        voiceHandler = new(trainers.Select(trainer => trainer.AudioPath), page.Stage.LipSyncher);
        await voiceHandler.PrepareAsync();
        await LoadViewAsync();
        var portraits = new AssetMap(beginLoadRequestsImmediately: true);
        Disposables.Add(portraits);
        foreach (var trainer in trainers) portraits.RequireAsset<Sprite>(CharacterPath.Square1(trainer.CharacterId));
        await portraits.LoadAllRequestsAsync();
        // The icons take their sprites straight out of the map, so all portraits must have been
        // loaded by now.
        View.InitializeCharacterSelectIconViews(trainers, muscleRank, portraits);
        // Needs at least one trainer in the list. The rank isn't asked here, so the first one may
        // be shown locked.
        await Show(trainers[0]);
        page.Stage.SwitchCharacterMaskMode(isEnabled: true, activateBackground: true);
        View.SetLiveTexture(page.Stage.RenderTexture, page.Stage.CharacterMaskTexture);
        SubscribeEventToTask(View.DecideEvent, _ => OnClose());
        SubscribeEventToTask(View.DecideCharacterEvent, OnDecideCharacter);
    }

    /// <summary>Uncovers the page while everything comes in, and goes on when a trainer has been chosen.</summary>
    public Task ChooseAsync()
    {
        page.RootView.SetActiveFadeAsync(false, FadeSeconds).Forget();
        return ShowModalAsync();
    }

    /// <summary>
    /// The first trainer has stood on the stage since loading; only motion and voice wait until the
    /// dialog is there.
    /// </summary>
    protected override void OnDidAppear() => Greet(trainers[0]);

    async Task Show(Trainer trainer)
    {
        var character = MasterManager.Instance.Database.CharacterTable.FindById((int)trainer.CharacterId);
        await page.LoadCharacter(character, trainer.Motion, LiveSceneType.TrainerSelect);
        // Reaching the rank is enough: a trainer unlocked at 5 can be taken at rank 5, but not at
        // 4.
        View.SetTrainer(trainer, character, muscleRank >= trainer.UnlockMuscleRank);
        // Set only after the character has loaded, so a failed load leaves the former choice
        // standing.
        SelectedCharacterId = character.Id;
    }

    void Greet(Trainer trainer)
    {
        page.PlayTalkAnimation(trainer.Motion, null).Forget();
        voiceHandler!.Play(trainer.AudioPath);
    }

    async Task OnDecideCharacter(int characterId)
    {
        CommonSeManager.Instance.PlayOk3Effect();
        // The trainer already on display is neither loaded nor greeted again; only the sound
        // answers the tap.
        if (characterId == SelectedCharacterId) return;
        var trainer = trainers.First(trainer => trainer.CharacterId == characterId);
        await Show(trainer);
        Greet(trainer);
    }

    protected override async Task OnClose()
    {
        if (isTutorial)
        {
            CommonSeManager.Instance.PlayOpenEffect();
            // Returning without Close keeps the dialog open, so the player can look at others
            // after a no.
            if (!await ShowConfirmDialogAsync()) return;
        }
        else CommonSeManager.Instance.PlayOk1Effect();
        Close();
    }

    async Task<bool> ShowConfirmDialogAsync()
    {
        var character = MasterManager.Instance.Database.CharacterTable.FindById(SelectedCharacterId);
        // Only the yes button carries id 2; every other result counts as a no.
        return await GlobalDialogPresenter.ShowModalAsync($"{character.Name}にしますか？", "確認", [GlobalDialogButton.No(), GlobalDialogButton.Yes(id: 2)]) == 2;
    }

    public override void OnBackKey() { }

    public override void Dispose()
    {
        // The stage belongs to the page and lives on, so it is only switched back, not disposed.
        page.Stage.SwitchCharacterMaskMode(isEnabled: false, activateBackground: false);
        voiceHandler?.Dispose();
        base.Dispose();
    }
}
