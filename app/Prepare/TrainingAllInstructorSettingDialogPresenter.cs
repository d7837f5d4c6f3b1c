/*
 * Two settings are edited as pending copies, while the fixed instructor is written to gameData as
 * soon as he is chosen. LoadAsync builds the dialog, fills the view and subscribes last. A click
 * on a tab changes the pending field and the view, and OnDecide writes both fields back and saves.
 * The instructor is chosen in a second dialog that runs on top of this one, after which
 * ShowInstructor loads his picture and repaints the button.
 */
namespace Vemlo;

/// <summary>Says from which ones the instructors and songs of a menu are drawn.</summary>
public sealed class TrainingAllInstructorSettingDialogPresenter : AudibleDialogPresenter<TrainingAllInstructorSettingDialogView>
{
    readonly AssetMap pictures = new(beginLoadRequestsImmediately: true);
    readonly GameData gameData;
    /// <summary>
    /// Pending until OnDecide; cancelling drops it together with musicBatchSetting.
    /// </summary>
    InstructorBatchSetting instructorBatchSetting;
    MusicBatchSetting musicBatchSetting;

    /// <summary>
    /// Private because the view has to be loaded asynchronously before the dialog is of use;
    /// LoadAsync is the way in.
    /// </summary>
    TrainingAllInstructorSettingDialogPresenter(GameData gameData)
    {
        this.gameData = gameData;
        (instructorBatchSetting, musicBatchSetting) = (gameData.InstructorBatchSetting, gameData.MusicBatchSetting);
        Disposables.Add(pictures);
    }

    /// <summary>The player has decided; also without a change.</summary>
    public bool IsTrainingChartEdited { get; private set; }

    public static async Task<TrainingAllInstructorSettingDialogPresenter> LoadAsync(GameData gameData)
    {
        var dialog = new TrainingAllInstructorSettingDialogPresenter(gameData);
        await dialog.LoadViewAsync();
        // The enum values serve as tab indexes, so the tabs must stand in the order of the enums.
        dialog.View.Initialize((int)dialog.instructorBatchSetting, (int)dialog.musicBatchSetting);
        await dialog.ShowInstructor();
        // Comes last, so that no click is handled while the instructor's picture is still loading.
        dialog.Subscribe();
        return dialog;
    }

    void Subscribe()
    {
        SubscribeEventToTask(View.CancelEvent, _ => OnClose());
        SubscribeEventToTask(View.DecideEvent, _ => OnDecide());
        SubscribeEventToTask(View.InstructorEvent, _ => OnInstructor());
        SubscribeEventToTask(View.SwitchInstructorBatchSettingEvent, index =>
        {
            CommonSeManager.Instance.PlayOk3Effect();
            // The reverse of the cast in LoadAsync: the index of the clicked tab becomes the enum
            // value.
            instructorBatchSetting = (InstructorBatchSetting)index;
            View.SwitchInstructorBatchSetting(index);
        });
        SubscribeEventToTask(View.SwitchMusicBatchSettingEvent, index =>
        {
            CommonSeManager.Instance.PlayOk3Effect();
            musicBatchSetting = (MusicBatchSetting)index;
            View.SwitchMusicBatchSetting(index);
        });
    }

    /// <summary>
    /// Runs once while the dialog is loading and again after each change of instructor.
    /// </summary>
    async Task ShowInstructor()
    {
        // When he has left the game, his place is empty until the player chooses another one.
        if (!MasterManager.Instance.Database.CharacterTable.TryFindById((int)gameData.FixedInstructorCharacterId, out var character)) return;
        // The picture must be required and loaded before UpdateInstructorButton, which takes it
        // from the same map.
        pictures.RequireAsset<Sprite>(CharacterPath.Square1(character.Id));
        await ExecuteSingleLoadingTask(canRetry: true, pictures.LoadAllRequestsAsync);
        View.UpdateInstructorButton(character, pictures);
    }

    /// <summary>The chosen instructor stays chosen, also when the dialog is cancelled.</summary>
    async Task OnInstructor()
    {
        CommonSeManager.Instance.PlayOpenEffect();
        long chosen;
        // The answer is read inside the block, before the inner dialog is disposed.
        using (var dialog = await TrainingInstructorChangeDialogPresenter.LoadAsync(gameData.FixedInstructorCharacterId))
        {
            await dialog.ShowModalAsync();
            chosen = dialog.SelectedCharacterId;
        }
        // A cancelled dialog returns the id it was opened with, so cancelling and choosing the
        // same one both end here without loading anything.
        if (chosen == gameData.FixedInstructorCharacterId) return;
        gameData.FixedInstructorCharacterId = chosen;
        await ShowInstructor();
    }

    void OnDecide()
    {
        CommonSeManager.Instance.PlayOk2Effect();
        (gameData.InstructorBatchSetting, gameData.MusicBatchSetting) = (instructorBatchSetting, musicBatchSetting);
        gameData.Save();
        // Set before Close, so that whoever waits for the dialog to end already finds it true.
        IsTrainingChartEdited = true;
        Close();
    }
}

[TemplatePath("UI/Templates/Training/TrainingAllInstructorSettingDialogView")]
public sealed class TrainingAllInstructorSettingDialogView : DialogView
{
    [Authored] ButtonView _cancelButton = null!;
    [Authored] ButtonView _decideButton = null!;
    [Authored] TabBar _instructorBatchSettingTabBar = null!;
    [Authored] TabBar _musicBatchSettingTabBar = null!;
    /// <summary>Chooses the one instructor of all programs; seen only with that setting.</summary>
    [Authored] ButtonView _instructorButton = null!;
    [Authored] Image _instructorIconImage = null!;
    [Authored] Text _instructorNameText = null!;

    public Observable<Unit> CancelEvent => _cancelButton.OnClickObservable;
    public Observable<Unit> DecideEvent => _decideButton.OnClickObservable;
    public Observable<Unit> InstructorEvent => _instructorButton.OnClickObservable;
    public Observable<int> SwitchInstructorBatchSettingEvent => _instructorBatchSettingTabBar.OnClickObservable;
    public Observable<int> SwitchMusicBatchSettingEvent => _musicBatchSettingTabBar.OnClickObservable;

    /// <summary>
    /// The instructor setting is switched once more after its tab bar is initialized, because that
    /// also shows or hides the instructor button. Nothing else depends on the music setting, so its
    /// tab bar is enough.
    /// </summary>
    public void Initialize(int instructorBatchSetting, int musicBatchSetting)
    {
        Initialize();
        _instructorBatchSettingTabBar.Initialize(instructorBatchSetting);
        _musicBatchSettingTabBar.Initialize(musicBatchSetting);
        SwitchInstructorBatchSetting(instructorBatchSetting);
    }

    /// <summary>
    /// Keeps the focused tab and the instructor button in step; call this rather than ChangeFocus
    /// alone.
    /// </summary>
    public void SwitchInstructorBatchSetting(int index)
    {
        _instructorBatchSettingTabBar.ChangeFocus(index);
        SetActiveInstructorButton(index);
    }

    /// <summary>
    /// Active for the index of Fixed and hidden for all others.
    /// </summary>
    public void SetActiveInstructorButton(int index) => _instructorButton.Object.Active = index == (int)InstructorBatchSetting.Fixed;

    public void SwitchMusicBatchSetting(int index) => _musicBatchSettingTabBar.ChangeFocus(index);

    /// <summary>
    /// The map must already hold this character's Square1 picture. A character without a name gets
    /// an empty text.
    /// </summary>
    public void UpdateInstructorButton(Character character, IAssetMap pictures)
    {
        _instructorButton.Object.PaintFor(character.Id);
        _instructorIconImage.Sprite = pictures.GetAsset<Sprite>(CharacterPath.Square1(character.Id));
        _instructorNameText.Value = character.Name ?? "";
    }
}
