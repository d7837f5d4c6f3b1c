using DALU2;
using DaluFramework;

namespace Vemlo;

/// <summary>
/// Explains an exercise while the instructor demonstrates it, counts down to the training and covers the stage between exercises. The
/// program's timeline moves it.
/// </summary>
public sealed class TrainingDemoView : View
{
    [Authored] Text _trainingName = null!;
    [Authored] Text _trainingDescription = null!;
    [Authored] Text _countdown = null!;
    [Authored] BodyPartsIcons _bodyParts = null!;
    /// <summary>On the cover, the exercise that comes after it.</summary>
    [Authored] Text _next = null!;
    /// <summary>What stands on the cover after the last exercise, and before it.</summary>
    [Authored] SceneObject _blindAtEnd = null!, _blindBetween = null!;
    /// <summary>The instructor, who is glad with the player.</summary>
    [Authored] Image _cheering = null!;
    [Authored] Animator _animator = null!;
    [Authored] StringEventNotifier _stringEventNotifier = null!;
    LiveSceneView stage = null!;
    TrainingCamera camera = null!;
    CameraStand? shot;
    float trainingShare = 1, standingShare;

    public Animator Animator => _animator;

    /// <summary>How far instructor and camera have gone from their places for the demonstration to those for the training.</summary>
    [Authored]
    public float TrainingShare
    {
        get => trainingShare;
        set
        {
            if (trainingShare == value) return;
            trainingShare = value;
            if (stage.Alive() != null) UpdateSceneState(value);
        }
    }

    /// <summary>How much he stands, while he gets down to an exercise on the floor. The camera goes along with his head.</summary>
    public float StandingShare
    {
        set
        {
            if (standingShare == value) return;
            standingShare = value;
            UpdateSceneState(trainingShare);
        }
    }

    /// <summary>Lets the camera go to where a time of the program is seen best.</summary>
    public void Direct(float time)
    {
        var next = camera.At(time);
        if (next == null && shot == null) return;
        bool beginsToRest = camera.IsRest(next) && next != shot;
        shot = next;
        UpdateSceneState(trainingShare);
        if (beginsToRest) Settle();
    }

    /// <summary>The program is about to begin.</summary>
    public void Initialize(ProgramLayout layout, LiveSceneView liveSceneView)
    {
        (stage, camera) = (liveSceneView, new(layout, liveSceneView));
        _stringEventNotifier.Initialize(_ => OneshotSeManager.Instance.PlayMakeUpSE().Forget());
        _cheering.Sprite = Resources.Load<Sprite>(UIResourcesPath.CharacterSdLeftGlad(stage.CurrentCharacterId));
        AnnounceNext(layout.Exercises[0].Model);
    }

    /// <summary>Names the exercise that follows on the cover; without one, it says that the program is over.</summary>
    public void AnnounceNext(TrainingModel? model)
    {
        _next.Value = model?.Name ?? "";
        (_blindAtEnd.Active, _blindBetween.Active) = (model == null, model != null);
    }

    /// <summary>A demonstration begins.</summary>
    public void SetTrainingData(TrainingModel model, bool isStretch)
    {
        stage.SetTrainingAnimationId(model.TrainingAnimation.Id);
        UpdateSceneState(isStretch ? 1 : 0);
        Settle();
        if (isStretch) return;
        _bodyParts.Show(TrainingModel.SortBodyParts(model.GetBodyParts()));
        _trainingName.Value = model.Name;
        _trainingDescription.Value = model.Description;
    }

    /// <summary>He has just changed his pose; his hair and clothes must not fly after it.</summary>
    void Settle()
    {
        stage.CurrentCharacterAnimator?.Apply();
        stage.WarmUpCharacter();
    }

    /// <param name="rate">0 for the demonstration, 1 for the training.</param>
    public void UpdateSceneState(float rate)
    {
        // However he was turned to show the exercise: while he rests he stands before the player.
        int exercise = rate >= 1 && camera.IsRest(shot) ? 0 : stage.CurrentTrainingAnimationId;
        var place = LiveCameraState.Lerp(CameraFor(exercise, rate), CameraFor(0, rate), standingShare);
        stage.UpdateCameraState(shot != null && rate >= 1 ? shot.From(place, stage.Narrowness) : place);
        stage.UpdateCharacterState(LiveCharacterState.Lerp(stage.GetCharacterState(LiveSceneType.TrainingDemo, exercise),
            stage.GetCharacterState(LiveSceneType.Training, exercise), rate));
    }

    /// <param name="exercise">0 for everything that is done standing.</param>
    LiveCameraState CameraFor(int exercise, float rate) => LiveCameraState.Lerp(stage.GetCameraState(LiveSceneType.TrainingDemo, exercise),
        stage.GetCameraState(LiveSceneType.Training, exercise), Math.Clamp(rate, 0, 1));

    /// <summary>Called by the movement that counts down.</summary>
    public void OnCountDown(string num) => _countdown.Value = num;
}
