namespace Vemlo;

/// <summary>Where the instructor stands in a program, and from where he is seen: a formula of the program's time.</summary>
sealed class TrainingStaging
{
    /// <summary>So many seconds before a training, instructor and camera leave their places for the demonstration.</summary>
    const float WayToTraining = 2;

    /// <summary>A longer step of time is a jump.</summary>
    const float LongestStep = .5f;

    readonly ProgramLayout layout;
    readonly LiveSceneView stage;
    readonly TrainingCamera camera;
    /// <summary>How he gets down to each exercise.</summary>
    readonly BeatKeyAsset.ActualKeySecond[] ways;
    /// <summary>For each exercise, when he goes on with the other side; never for most.</summary>
    readonly float[] turns;
    Setting? shown;
    float shownTime;

    /// <summary>What changes at once, behind the cover or with a cut.</summary>
    readonly record struct Setting(int Exercise, bool IsRest, bool IsOtherSide);

    public TrainingStaging(ProgramLayout layout, LiveSceneView stage)
    {
        (this.layout, this.stage, camera) = (layout, stage, new(layout, stage));
        ways = [.. layout.ActualKeySeconds.Where(segment => segment.PlayingAnimationType == BeatKeyAsset.ActualKeySecond.AnimationType.WithStart)];
        turns = [.. layout.Exercises.Select((_, slot) => layout.ActualKeySeconds
            .FirstOrDefault(segment => segment.AnimationIndex == slot && segment.SeparationChanged)?.Start ?? float.PositiveInfinity)];
    }

    /// <summary>Places instructor and camera, once he has taken his pose.</summary>
    public void Show(float time)
    {
        int exercise = layout.ExerciseAt(time);
        var shot = camera.At(time);
        var setting = new Setting(exercise, camera.IsRest(shot), time >= turns[exercise]);
        bool isCut = setting != shown || MathF.Abs(time - shownTime) > LongestStep;
        if (exercise != shown?.Exercise) stage.SetTrainingAnimationId(layout.Exercises[exercise].Row.Id);
        (shown, shownTime) = (setting, time);
        UpdateSceneState(TrainingShareAt(exercise, time), StandingShareAt(exercise, time), setting, shot);
        if (isCut) Settle();
    }

    /// <summary>He has just changed his pose; his hair and clothes must not fly after it.</summary>
    void Settle()
    {
        stage.CurrentCharacterAnimator?.Apply();
        stage.WarmUpCharacter();
    }

    /// <summary>0 for the demonstration, 1 for the training.</summary>
    float TrainingShareAt(int exercise, float time) => layout.IsStretch ? 1
        : Ease.InOutSine.At(Math.Clamp(1 + (time - layout.Demos[exercise].ActualEndSecond) / WayToTraining, 0, 1));

    /// <summary>How much he still stands, while he gets down to an exercise on the floor. The camera goes along with his head.</summary>
    float StandingShareAt(int exercise, float time)
    {
        if (layout.IsStretch) return 0;
        var way = ways[exercise];
        return 1 - Ease.InOutSine.At(Math.Clamp((time - way.Start) * way.AnimationSpeed / way.AnimationClip.Length, 0, 1));
    }

    void UpdateSceneState(float trainingShare, float standingShare, Setting setting, CameraStand? shot)
    {
        // However he was turned to show the exercise: while he rests he stands before the player.
        int exercise = setting.IsRest ? 0 : stage.CurrentTrainingAnimationId;
        var place = LiveCameraState.Lerp(CameraFor(exercise, trainingShare), CameraFor(0, trainingShare), standingShare);
        if (shot != null) place = shot.From(place, stage.Narrowness);
        var him = LiveCharacterState.Lerp(stage.GetCharacterState(LiveSceneType.TrainingDemo, exercise),
            stage.GetCharacterState(LiveSceneType.Training, exercise), trainingShare);
        // Turned round, he and the camera stand as in a mirror.
        if (setting.IsOtherSide && stage.GetOtherSide(exercise) is { } otherSide) (place, him) = (otherSide.From(place.Mirrored), him.Mirrored);
        stage.UpdateCameraState(place);
        stage.UpdateCharacterState(him);
    }

    /// <param name="exercise">0 for everything that is done standing.</param>
    LiveCameraState CameraFor(int exercise, float trainingShare) => LiveCameraState.Lerp(
        stage.GetCameraState(LiveSceneType.TrainingDemo, exercise), stage.GetCameraState(LiveSceneType.Training, exercise), trainingShare);
}
