using DALU2.Live;

namespace Vemlo;

/// <remarks>Where instructor and camera stand in each kind of scene, and for each exercise.</remarks>
partial class LiveSceneView
{
    /// <summary>In metres, on a man of usual size.</summary>
    const float UsualHairTop = 1.74f;

    /// <summary>In metres. More would cut the tallest hair.</summary>
    const float DepthBehindDialog = .04f;

    [Authored] List<LiveSceneSettingAsset> _sceneSettingAssets = [];
    [Authored] List<LiveTrainingAnimationSceneSettingAsset> _trainingAnimationSceneSettingAssets = [];
    LiveSceneType currentSceneType;

    /// <summary>Only the training scenes care about the exercise.</summary>
    int ShownExercise => currentSceneType is LiveSceneType.Training or LiveSceneType.TrainingDemo ? CurrentTrainingAnimationId : 0;

    bool IsTraining => currentSceneType is LiveSceneType.Training or LiveSceneType.TrainingDemo or LiveSceneType.TrainingStart;

    public int CurrentTrainingAnimationId { get; private set; }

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
        Watch.Reconsider();
        StageLooks.Instance.Show((int)currentSceneType, IsTraining && SettingOf(CurrentTrainingAnimationId) is { IsInTheEvening: true });
        int exercise = ShownExercise;
        var setting = SettingOf(currentSceneType);
        if (setting != null) _liveSceneManager.SetCharacterPivotType(setting.FixCharacterPosition);
        _liveSceneManager.SetCameraFollow(setting?.CameraFollow ?? 0);
        ApplyLookAt();
        if (CurrentCharacterId != 0) UpdateCharacterState(GetCharacterState(currentSceneType, exercise));
        UpdateCameraState(GetCameraState(currentSceneType, exercise));
        _liveSceneManager.SetKeyLightRotationOffset(
            (SettingOf(currentSceneType)?.KeyLightRotationOffset ?? default) + (SettingOf(exercise)?.KeyLightRotationOffset ?? default));
    }

    public LiveCharacterState GetCharacterState(LiveSceneType sceneType, int trainingAnimationId = 0)
    {
        var state = SettingOf(sceneType)?.CharacterState ?? default;
        return SettingOf(trainingAnimationId) is { } exercise ? state + exercise.OffsetFor(CurrentCharacterId) : state;
    }

    public LiveCameraState GetCameraState(LiveSceneType sceneType, int trainingAnimationId = 0)
    {
        float scale = _liveSceneManager.GetCharacterScale(), aspect = Picture.Aspect;
        var state = SettingOf(sceneType)?.For(scale, aspect) ?? default;
        if (sceneType is LiveSceneType.Home or LiveSceneType.Talk or LiveSceneType.TrainerSelect)
        {
            var higher = new Vector3(0, FindHairAboveUsual() * scale, 0);
            state += new LiveCameraState { Position = higher, LookAtPosition = higher };
        }
        return SettingOf(trainingAnimationId) is { } exercise ? state + exercise.For(scale, aspect) : state;
    }

    /// <summary>Close pictures go up with spikes and buns, so that their upper edge doesn't cut them, even when he stands on his toes.</summary>
    float FindHairAboveUsual()
    {
        var hair = CurrentCharacterAnimator.Alive()?.Object.FindAll<SkinnedRenderer>().FirstOrDefault(part => part.Object.Name == "Hair");
        return hair?.Mesh is { } mesh ? MathF.Max(0, mesh.Bounds.Max.Y - UsualHairTop) : 0;
    }

    /// <summary>Other places from which an exercise is seen well: its own, or those of all.</summary>
    public CameraStand[] GetCameraShots(int trainingAnimationId) =>
        SettingOf(trainingAnimationId) is { Shots: { Length: > 0 } own } ? own : SettingOf(LiveSceneType.Training)?.Shots ?? [];

    /// <inheritdoc cref="CameraPlacement.NarrownessOf"/>
    public float Narrowness => CameraPlacement.NarrownessOf(Picture.Aspect);

    /// <summary>From where he is seen while he rests.</summary>
    public CameraStand? RestShot => SettingOf(LiveSceneType.Training)?.RestShot;

    /// <summary>On the floor his head stays as the exercise wants it.</summary>
    public bool LooksAtPlayer(int trainingAnimationId) => SettingOf(trainingAnimationId) is not { CharacterLookAtDisabled: true };

    /// <summary>From where the other side of an exercise is seen, for which he turns round; null when he doesn't.</summary>
    public CameraStand? GetOtherSide(int trainingAnimationId) => SettingOf(trainingAnimationId)?.OtherSide;

    public float GetCameraArc(int trainingAnimationId) => SettingOf(trainingAnimationId)?.CameraArc ?? 0;

    public void UpdateCharacterState(LiveCharacterState state) => _liveSceneManager.SetCharacterState(state);

    public void UpdateCameraState(LiveCameraState state) =>
        _liveSceneManager.SetCameraSetting(state.Position, Turn.Look(state.LookAtPosition - state.Position), state.FieldOfView);

    /// <summary>While a dialog covers the lower half of a close picture, the camera stands a little lower: then his mouth is above it.</summary>
    public void SetCovered(bool isCovered) => _liveSceneManager.SetCameraDepth(isCovered ? DepthBehindDialog : 0);

    void ApplyLookAt()
    {
        if (SettingOf(currentSceneType) is not { } setting) return;
        _liveSceneManager.SetCharacterLookAt(setting.CharacterLookAtEnabled && LooksAtPlayer(ShownExercise), setting.CharacterLookAtTargetScale,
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
}
