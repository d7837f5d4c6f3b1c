namespace Vemlo;

[TemplatePath("UI/Templates/Tutorial/TutorialDialogView")]
public sealed class TutorialDialogView : AnimatedDialogView
{
    const int NameLimit = 10;

    [Authored] TextField _nameInputField = null!;
    [Authored] SceneObject _inputNameRoot = null!;
    [Authored] SceneObject _trainingChartRoot = null!;
    [Authored] ButtonView _okButton = null!;
    /// <summary>Moves the footer with the button, which waits out of sight.</summary>
    [Authored] Animator _animator = null!;
    /// <summary>One for each overall difficulty.</summary>
    [Authored] SceneObject[] _trainingLevels = [];
    /// <summary>Arms, legs, belly, back and trunk.</summary>
    [Authored] TrainingLevelIconView[] _trainingLevelIconViews = [];
    [Authored] Text _smallRoomModeText = null!;
    [Authored] Text _headText = null!;
    readonly Subject<string> nameInputFieldSubject = new();

    public Observable<string> NameChangedEvent => nameInputFieldSubject;

    public Observable<Unit> OkEvent => _okButton.OnClickObservable;

    protected override string AppearState => "TutorialDialogView_chart_appear";

    protected override string DisappearState => "TutorialDialogView_disappear";

    public void ChangeEnterNameMode()
    {
        (_inputNameRoot.Active, _trainingChartRoot.Active) = (true, false);
        _nameInputField.Limit = NameLimit;
        _nameInputField.Changed += text => nameInputFieldSubject.OnNext(_nameInputField.KeepPlain(text));
    }

    public void ChangeTrainingChartMode(GameData gameData)
    {
        (_inputNameRoot.Active, _trainingChartRoot.Active) = (false, true);
        _headText.Value = $"{gameData.Name}のトレーニングカルテ";
        for (int i = 0; i < _trainingLevels.Length; i++) _trainingLevels[i].Active = i == (int)gameData.TrainingDifficulty;
        for (int i = 0; i < _trainingLevelIconViews.Length; i++)
        {
            var part = TrainingProgramBodyParts.Arm + i;
            _trainingLevelIconViews[i].SetImage(part, gameData.GetBodyPartsDifficulty(part));
        }
        _smallRoomModeText.Value = gameData.SmallRoomMode == TrainingChartSmallRoomMode.On ? "ON" : "OFF";
    }

    public override async Task AppearAsync()
    {
        await base.AppearAsync();
        if (_trainingChartRoot.Active) await ShowFooterAsync(true);
    }

    public Task ShowFooterAsync(bool isShown) =>
        AnimatorExitNotifier.PlayAsync(_animator, isShown ? "TutorialDialogView_footer_appear" : "TutorialDialogView_footer_disappear");
}
