using DALU2;
using DALU2.Live;
using DaluFramework;
using Engine;
using R3;

namespace Vemlo;

/// <summary>The pages' one way to the stage: who stands there, what he does, and from where he is seen.</summary>
/// <remarks>A page shows an instructor so: load him, wait one frame, set the scene type, update the scene, warm him up.</remarks>
public sealed class LiveSceneView : View
{
    [Authored] LiveSceneManager _liveSceneManager = null!;
    [Authored] VemloLipSyncher _lipSyncher = null!;
    [Authored] LiveCameraAnimationUpdater _cameraAnimationUpdater = null!;
    [Authored] List<LiveSceneSettingAsset> _sceneSettingAssets = [];
    [Authored] List<LiveTrainingAnimationSceneSettingAsset> _trainingAnimationSceneSettingAssets = [];

    readonly LiveResourceHandler characters = new(), trainingProps = new(), talkAnimations = new();
    int currentCharacterId;
    bool holdsTalkProps;
    LiveSceneType currentSceneType;

    /// <summary>Moves the whole instructor; timelines may take it over.</summary>
    public Animator? CurrentCharacterAnimator { get; private set; }

    public int CurrentTrainingAnimationId { get; private set; }

    /// <summary>Give it the player of a voice, and his mouth follows.</summary>
    public VemloLipSyncher LipSyncher => _lipSyncher;

    /// <summary>The finished picture of the stage.</summary>
    public RenderTexture RenderTexture => Picture.RenderTexture;

    /// <summary>Where in the picture the instructor is.</summary>
    public Texture? CharacterMaskTexture => _liveSceneManager.CharacterMaskTexture;

    /// <summary>Only the training scenes care about the exercise.</summary>
    int ShownExercise => currentSceneType is LiveSceneType.Training or LiveSceneType.TrainingDemo ? CurrentTrainingAnimationId : 0;

    bool IsTraining => currentSceneType is LiveSceneType.Training or LiveSceneType.TrainingDemo or LiveSceneType.TrainingStart;

    static LiveMainCameraEffect Picture => LiveMainCameraEffect.Instance!;

    public static async Task<LiveSceneView> LoadAsync(string templatePath = LiveScenePresenter.DefaultLiveSceneViewTemplatePath)
    {
        var template = await LoadTemplateAsync(templatePath) ?? throw new AssetLoadFailedException($"No stage \"{templatePath}\".");
        var view = InstantiateWithTemplate<LiveSceneView>(template)!;
        try
        {
            view._liveSceneManager.Initialize();
            return view;
        }
        catch
        {
            // A half-made stage would fail again in every frame.
            view.Dispose();
            throw;
        }
    }

    /// <summary>Puts an instructor on the stage in place of the one before.</summary>
    /// <param name="initialMotion">He stands still in the beginning of this motion; may be empty.</param>
    /// <exception cref="AssetLoadFailedException"/>
    /// <exception cref="AssetLoadTimeoutException"/>
    public async Task<bool> LoadCharacter(Character character, string? initialMotion)
    {
        if (characters.GetCharacterModel(character.Id) == null) characters.AddCharacterModel(new(character));
        // His motion comes first, so that nobody ever sees him without one.
        await Task.WhenAll(characters.LoadAsync(), LoadTalkAnimation(initialMotion));
        _lipSyncher.Enabled = false;
        _liveSceneManager.LoadCharacter(characters.GetCharacterModel(character.Id)!);
        CurrentCharacterAnimator = _liveSceneManager.GetCharacterAnimator();
        currentCharacterId = character.Id;
        StageLooks.Instance.SetInstructor(character.Id);
        PlayTalkAnimation(initialMotion, null, pauseAfterPlay: true);
        _lipSyncher.Initialize(CurrentCharacterAnimator.Object);
        _lipSyncher.Enabled = true;
        return true;
    }

    /// <summary>Lets hair and clothes come to rest in the present pose.</summary>
    public void WarmUpCharacter() => _liveSceneManager.WarmUpSpring();

    public void PauseSpring() => _liveSceneManager.PauseSpring();

    public void ResumeSpring() => _liveSceneManager.ResumeSpring();

    /// <summary>The stage moves to a song, whose time somebody has to say, until the result is disposed.</summary>
    public IDisposable PlayShow(long song)
    {
        if (Resources.Load<SongShow>(SongShow.ResourcesPath(song)) is not { } show) return Disposable.Empty;
        StageShow.Instance.Begin(show);
        return Disposable.Create(show, static show =>
        {
            if (StageShow.HasInstance) StageShow.Instance.End(show);
        });
    }

    /// <summary>The seconds of the song that are heard.</summary>
    public void SetSongTime(float time) => LiveTimelineManager.Instance.SceneTime = time;

    /// <summary>The last picture stays.</summary>
    public void PauseCamera() => SwitchCameras(false);

    public void ResumeCamera() => SwitchCameras(true);

    /// <summary>Brings props to the stage in place of those before.</summary>
    /// <returns>What moves each of them, by its id.</returns>
    public async Task<Dictionary<long, Animator>> CreateProps(List<Prop> props)
    {
        foreach (var prop in props) trainingProps.AddPropModel(new(prop));
        await trainingProps.LoadAsync();
        return CreateProps([.. props.Select(prop => trainingProps.GetPropModel(prop.Id)!)]);
    }

    public Dictionary<long, Animator> CreateProps(List<PropModel> propModels)
    {
        _liveSceneManager.CreateProps(propModels);
        ApplyLookAt();
        return propModels.ToDictionary(model => (long)model.Prop.Id, model => _liveSceneManager.GetPropAnimator(model.Prop.Id)!);
    }

    /// <returns>False when no motion was named.</returns>
    /// <exception cref="KeyNotFoundException">There is no such motion.</exception>
    public async Task<bool> LoadTalkAnimation(string? motion)
    {
        if (string.IsNullOrEmpty(motion)) return false;
        return await LoadTalkAnimation(MasterManager.Instance.Database.TalkAnimationTable.FindByMotion(motion));
    }

    public async Task<bool> LoadTalkAnimation(TalkAnimation talkAnimation)
    {
        talkAnimations.AddTalkAnimationModel(new(talkAnimation));
        foreach (var (row, prop) in PropsOf(talkAnimation))
        {
            talkAnimations.AddTalkPropAnimationModel(new(row));
            talkAnimations.AddPropModel(new(prop));
        }
        await talkAnimations.LoadAsync();
        return true;
    }

    /// <summary>Plays a motion that has been loaded, and then its loop.</summary>
    /// <param name="callback">Called once at the end of the motion, which then has no loop.</param>
    /// <param name="pauseAfterPlay">Only show how it begins.</param>
    public void PlayTalkAnimation(string? motion, Action? callback, bool pauseAfterPlay)
    {
        if (string.IsNullOrEmpty(motion)) return;
        var row = MasterManager.Instance.Database.TalkAnimationTable.FindByMotion(motion);
        var moved = PropsOf(row).ToList();
        // The show begins anew with them, so they come before his pose. What he held for the gesture before is put away.
        var animators = moved.Count == 0 && !holdsTalkProps ? [] : CreateProps([.. moved.Select(m => talkAnimations.GetPropModel(m.Prop.Id)!).Distinct()]);
        holdsTalkProps = moved.Count > 0;
        Play(CurrentCharacterAnimator!, talkAnimations.GetTalkAnimationModel(row.Id)!, callback, pauseAfterPlay);
        foreach (var (animation, prop) in moved)
            Play(animators[prop.Id], talkAnimations.GetTalkPropAnimationModel(animation.Id)!, null, pauseAfterPlay);
    }

    /// <summary>A gesture is on its way to its end; neither a loop nor a held last pose counts.</summary>
    public bool IsMotionPlaying => CurrentCharacterAnimator.Alive()?.Current is { IsPlaying: true, Clip.Loop: false, NormalizedTime: < 1 };

    /// <summary>
    /// He gets ready, and the camera moves with him. Ends with his motion, or when another one takes its place; the camera stays where it
    /// is then.
    /// </summary>
    public async Task PlayTrainingStartAnimation(string? motion)
    {
        if (!await LoadTalkAnimation(motion)) return;
        var row = MasterManager.Instance.Database.TalkAnimationTable.FindByMotion(motion);
        var animator = CurrentCharacterAnimator!;
        var state = animator.Play(talkAnimations.GetTalkAnimationModel(row.Id)!.StartAnimationClip!, 1);
        _cameraAnimationUpdater.Play();
        await Frames.Until(() => state.NormalizedTime >= 1 || animator.Alive()?.Current != state);
    }

    public void ResetCameraAnimationUpdater() => _cameraAnimationUpdater.Reset();

    /// <summary>The spot light of the show throws his shadow on the floor.</summary>
    public void SwitchCharacterSpotLightShadow(bool isEnabled) => _liveSceneManager.SwitchCharacterSpotLightShadow(isEnabled);

    /// <summary>Draws the mask, with or without the stage behind the instructor.</summary>
    public void SwitchCharacterMaskMode(bool isEnabled, bool activateBackground) =>
        _liveSceneManager.SwitchCharacterMaskMode(isEnabled, activateBackground);

    /// <inheritdoc cref="PictureWatch.ShowFinely"/>
    public Task ShowFinely(Func<Task> keep) => _liveSceneManager.ShowFinely(keep);

    /// <summary>His head's place in the picture, from (0, 0) at the lower left to (1, 1).</summary>
    public Vector2 GetCharacterViewportPosition() => _liveSceneManager.GetCharacterViewportPosition();

    /// <summary>Takes effect with <see cref="UpdateSceneState"/>.</summary>
    public void SetSceneType(LiveSceneType sceneType) => currentSceneType = sceneType;

    /// <summary>The exercise that the training scenes show, from the next <see cref="UpdateSceneState"/> on.</summary>
    public void SetTrainingAnimationId(long trainingAnimationId)
    {
        CurrentTrainingAnimationId = (int)trainingAnimationId;
        ApplyLookAt();
    }

    /// <summary>Places instructor, if there is one, camera and lights for the present scene.</summary>
    public void UpdateSceneState()
    {
        _cameraAnimationUpdater.Reset();
        _liveSceneManager.Prepare();
        StageLooks.Instance.Show((int)currentSceneType, IsTraining && SettingOf(CurrentTrainingAnimationId) is { IsInTheEvening: true });
        int exercise = ShownExercise;
        var setting = SettingOf(currentSceneType);
        if (setting != null) _liveSceneManager.SetCharacterPivotType(setting.FixCharacterPosition);
        _liveSceneManager.SetCameraFollow(setting?.CameraFollow ?? 0);
        ApplyLookAt();
        if (currentCharacterId != 0) UpdateCharacterState(GetCharacterState(currentSceneType, exercise));
        UpdateCameraState(GetCameraState(currentSceneType, exercise));
        _liveSceneManager.SetKeyLightRotationOffset(
            (SettingOf(currentSceneType)?.KeyLightRotationOffset ?? default) + (SettingOf(exercise)?.KeyLightRotationOffset ?? default));
    }

    public LiveCharacterState GetCharacterState(LiveSceneType sceneType, int trainingAnimationId = 0)
    {
        var state = SettingOf(sceneType)?.CharacterState ?? default;
        if (SettingOf(trainingAnimationId)?.OffsetFor(currentCharacterId) is not { } offset) return state;
        return state + offset with { Rotation = offset.Rotation == default ? default : offset.Rotation - state.Rotation };
    }

    public LiveCameraState GetCameraState(LiveSceneType sceneType, int trainingAnimationId = 0)
    {
        float scale = _liveSceneManager.GetCharacterScale(), aspect = Picture.Aspect;
        var state = SettingOf(sceneType)?.For(scale, aspect) ?? default;
        return SettingOf(trainingAnimationId) is { } exercise ? state + exercise.For(scale, aspect) : state;
    }

    /// <summary>Other places from which an exercise is seen well, and the one for the rest after it: its own, or those of all.</summary>
    public (CameraStand[] Shots, CameraStand? Resting) GetCameraShots(int trainingAnimationId)
    {
        CameraPlacement? all = SettingOf(LiveSceneType.Training), own = SettingOf(trainingAnimationId);
        return (own is { Shots.Length: > 0 } ? own.Shots : all?.Shots ?? [], own?.RestShot ?? all?.RestShot);
    }

    public float GetCameraArc(int trainingAnimationId) => SettingOf(trainingAnimationId)?.CameraArc ?? 0;

    public void UpdateCharacterState(LiveCharacterState state) => _liveSceneManager.SetCharacterState(state);

    public void UpdateCameraState(LiveCameraState state) =>
        _liveSceneManager.SetCameraSetting(state.Position, Turn.Look(state.LookAtPosition - state.Position), state.FieldOfView);

    public override void Dispose()
    {
        base.Dispose();
        characters.Dispose();
        trainingProps.Dispose();
        talkAnimations.Dispose();
    }

    static void SwitchCameras(bool isEnabled) => (Picture.OpaqueCamera.Enabled, Picture.TransparentCamera.Enabled) = (isEnabled, isEnabled);

    static void Play(Animator animator, GestureClips clips, Action? callback, bool pauseAfterPlay)
    {
        var state = animator.Play(clips.StartAnimationClip!, pauseAfterPlay ? 0 : 1);
        if (pauseAfterPlay)
        {
            state.Speed = 0;
            // Somebody new on the stage is not animated before the next frame, but seen in this one.
            animator.Apply();
        }
        else if (callback != null) state.Ended = callback;
        // A gesture may be shorter than its way in; the loop then takes over the rest of that way.
        else if (clips.LoopAnimationClip is { } loop) state.Ended = () => animator.Play(loop, 1 - state.Weight);
    }

    void ApplyLookAt()
    {
        if (SettingOf(currentSceneType) is not { } setting) return;
        bool isAllowed = SettingOf(ShownExercise) is not { CharacterLookAtDisabled: true };
        _liveSceneManager.SetCharacterLookAt(setting.CharacterLookAtEnabled && isAllowed, setting.CharacterLookAtTargetScale,
            setting.LargeCharacterLookAtAngle, setting.SmallCharacterLookAtAngle);
    }

    LiveSceneSettingAsset? SettingOf(LiveSceneType sceneType)
    {
        foreach (var setting in _sceneSettingAssets)
            if (setting.SceneType == sceneType) return setting;
        return null;
    }

    LiveTrainingAnimationSceneSettingAsset? SettingOf(int trainingAnimationId)
    {
        foreach (var setting in _trainingAnimationSceneSettingAssets)
            if (setting.TrainingAnimationIds.Contains(trainingAnimationId)) return setting;
        return null;
    }

    static IEnumerable<(TalkPropAnimation Animation, Prop Prop)> PropsOf(TalkAnimation talkAnimation)
    {
        var facts = MasterManager.Instance.Database;
        foreach (var animation in facts.TalkPropAnimationTable.FindByTalkAnimationId(talkAnimation.Id))
            yield return (animation, facts.PropTable.FindById((int)animation.PropId));
    }
}
