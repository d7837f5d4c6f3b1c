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

    public Animator Animator => _animator;

    /// <summary>The program is about to begin.</summary>
    /// <param name="liveSceneView">Its instructor stands there.</param>
    public void Initialize(LiveSceneView liveSceneView)
    {
        _stringEventNotifier.Initialize(_ => OneshotSeManager.Instance.PlayMakeUpSE().Forget());
        _cheering.Sprite = Resources.Load<Sprite>(UIResourcesPath.CharacterSdLeftGlad(liveSceneView.CurrentCharacterId));
    }

    /// <summary>Says what an exercise is and what it works.</summary>
    public void SetTrainingData(TrainingModel model)
    {
        _bodyParts.Show(TrainingModel.SortBodyParts(model.GetBodyParts()));
        _trainingName.Value = model.Name;
        _trainingDescription.Value = model.Description;
    }

    /// <summary>Names the exercise that follows on the cover; without one, it says that the program is over.</summary>
    public void AnnounceNext(TrainingModel? model)
    {
        _next.Value = model?.Name ?? "";
        (_blindAtEnd.Active, _blindBetween.Active) = (model == null, model != null);
    }

    /// <summary>The number that is seen while it counts down to the training.</summary>
    public void OnCountDown(string num) => _countdown.Value = num;
}
