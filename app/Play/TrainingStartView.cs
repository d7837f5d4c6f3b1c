using System.Globalization;

namespace Vemlo;

[TemplatePath("UI/Templates/TrainingStartView")]
public sealed class TrainingStartView : TrainingRootNavigatedView
{
    [Authored] Text _programNum = null!;
    [Authored] Text _instructorName = null!;
    [Authored] Image _jacketIcon = null!;
    [Authored] Text _songName = null!;
    [Authored] ButtonView _startButton = null!;
    [Authored] ButtonView _settingButton = null!;
    [Authored] ButtonView _homeButton = null!;
    [Authored] PreviewButtonView _playMusicButton = null!;
    [Authored] TrainingProgramStepsView _steps = null!;
    [Authored] BodyPartsIcons _bodyParts = null!;
    [Authored] Toggle _handsFreeModeToggle = null!;
    /// <summary>Everything that leaves when the training begins.</summary>
    [Authored] Group _controls = null!;
    /// <summary>What to look out for before the training begins.</summary>
    [Authored] SceneObject _caution = null!, _cautionDefault = null!, _cautionHandsFree = null!;
    [Authored] Animator _buttonAnimator = null!;
    /// <summary>Hidden until the start.</summary>
    [Authored] Animator _startAnimator = null!;
    [Authored] StringEventNotifier _startAnimationEventNotifier = null!;
    [Authored] Image _trainingStartAnimationSdLeftImage = null!, _trainingStartAnimationSdRightImage = null!;
    readonly Subject<bool> handsFreeModeSubject = new();

    static class AnimationName
    {
        public const string ButtonStart = "TrainingStartView_button_start", ButtonLoop = "TrainingStartView_button_loop",
            Start = "training_start_animation";
    }

    public Observable<Unit> StartEvent => _startButton.OnClickObservable;
    public Observable<Unit> SettingEvent => _settingButton.OnClickObservable;
    public Observable<Unit> HomeEvent => _homeButton.OnClickObservable;

    /// <summary>The player wants to hear the song, or has heard enough of it.</summary>
    public Observable<Unit> PlayMusicEvent => _playMusicButton.OnClickObservable;

    public Observable<bool> HandsFreeModeObservable => handsFreeModeSubject;

    public static async Task<TrainingStartView> LoadAsync() =>
        await InstantiateWithTemplateAsync<TrainingStartView>() ?? throw new AssetLoadFailedException("The page before the training has no view.");

    public static void RequireAssets(IAssetRequestHandler requests, long musicId, long trainerId, long instructorId)
    {
        requests.RequireAsset<Sprite>(LiveSelectPath.Square1(musicId));
        requests.RequireAsset<Sprite>(CharacterPath.SdRightGlad(trainerId));
        requests.RequireAsset<Sprite>(CharacterPath.SdLeftGlad(PartnerOf(trainerId, instructorId)));
    }

    /// <summary>Two cheer the player on: when companion and instructor are one, another one joins him.</summary>
    static long PartnerOf(long trainerId, long instructorId) => instructorId != trainerId ? instructorId
        : instructorId == GameConsts.CharacterId_Belmor ? GameConsts.CharacterId_Tesca : GameConsts.CharacterId_Belmor;

    public void Initialize(long trainerId, TrainingProgram program, int currentProgramNum, int programCount, bool isHandsFreeMode, IAssetMap pictures)
    {
        Initialize();
        Object.PaintFor(program.CharacterId);
        _programNum.Value = string.Create(CultureInfo.InvariantCulture, $"Program.{currentProgramNum:00}");
        _instructorName.Value = program.GetCharacterName();
        _songName.Value = program.GetMusicTitle();
        _jacketIcon.Sprite = pictures.GetAsset<Sprite>(LiveSelectPath.Square1(program.MusicId));
        _trainingStartAnimationSdLeftImage.Sprite = pictures.GetAsset<Sprite>(CharacterPath.SdRightGlad(trainerId));
        _trainingStartAnimationSdRightImage.Sprite = pictures.GetAsset<Sprite>(CharacterPath.SdLeftGlad(PartnerOf(trainerId, program.CharacterId)));
        _steps.Initialize(currentProgramNum, programCount, hideCurrentChecked: true);
        _bodyParts.Show(program.GetTrainingProgramBodyPartsForIcon());
        _caution.Active = _startAnimator.Object.Active = false;

        _playMusicButton.Object.Active = !program.Music.IsStretch;
        _playMusicButton.MusicId = program.MusicId;
        _handsFreeModeToggle.SetSilently(isHandsFreeMode);
        _handsFreeModeToggle.Changed += handsFreeModeSubject.OnNext;
    }

    public override Task AppearAsync()
    {
        Object.Active = true;
        _steps.PlayAnimation(skipAnimationEndFrame: true);
        return Task.CompletedTask;
    }

    public void SetInteractableButton(bool isInteractable) =>
        _handsFreeModeToggle.IsInteractable = _playMusicButton.IsInteractable = isInteractable;

    /// <summary>The button answers and leaves with everything else; in its place the player is told to look around him.</summary>
    public async Task PlayButtonAnimationAsync()
    {
        _controls.TakesPointer = false;
        _ = Tween.Run(_controls, 1, 0, .35f, Ease.InQuad, alpha => _controls.Alpha = alpha);
        _caution.Active = true;
        _cautionHandsFree.Active = _handsFreeModeToggle.IsOn;
        _cautionDefault.Active = !_handsFreeModeToggle.IsOn;
        await AnimatorExitNotifier.PlayAsync(_buttonAnimator, AnimationName.ButtonStart);
        if (IsAlive) _buttonAnimator.Play(AnimationName.ButtonLoop);
    }

    /// <summary>Nothing hides the instructor while all set out.</summary>
    public Task PlayStartAnimation()
    {
        _caution.Active = false;
        _startAnimator.Object.Active = true;
        _startAnimationEventNotifier.Initialize(_ => OneshotSeManager.Instance.PlayDropLargeSE().Forget());
        return AnimatorExitNotifier.PlayAsync(_startAnimator, AnimationName.Start);
    }
}
