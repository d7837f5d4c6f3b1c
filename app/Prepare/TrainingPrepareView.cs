using System.Globalization;

namespace Vemlo;

[TemplatePath("UI/Templates/TrainingPrepareView")]
public sealed class TrainingPrepareView : TrainingRootNavigatedView
{
    const string AppearAnimation = "TrainingPrepareView_appear";

    /// <summary>Hidden until the page moves in.</summary>
    [Authored] SceneObject _content = null!;
    [Authored] Text _playerName = null!;
    [Authored] Text _date = null!;
    [Authored] Text _timeText = null!;
    [Authored] ButtonView _trainingButton = null!;
    [Authored] ButtonView _trainingChartEditButton = null!;
    [Authored] ButtonView _trainingAllInstructorSettingButton = null!;
    [Authored] ButtonView _homeButton = null!;
    [Authored] Toggle _handsFreeModeToggle = null!;
    [Authored] ScrollArea _list = null!;
    /// <summary>Holds the first item, from which the others are copied.</summary>
    [Authored] RectTransform _listRoot = null!;
    [Authored] TrainingProgramListItemView _itemTemplate = null!;
    [Authored] Animator _animator = null!;
    [Authored] StringEventNotifier _stringEventNotifier = null!;
    readonly List<TrainingProgramListItemView> items = [];
    readonly Subject<Music> playMusicSubject = new();
    readonly Subject<int> musicSubject = new(), instructorSubject = new();
    readonly Subject<bool> handsFreeModeSubject = new();
    DateTime day;

    public Observable<Unit> TrainingEvent => _trainingButton.OnClickObservable;
    public Observable<Unit> TrainingChartEditEvent => _trainingChartEditButton.OnClickObservable;
    public Observable<Unit> TrainingAllInstructorSettingEvent => _trainingAllInstructorSettingButton.OnClickObservable;
    public Observable<Unit> HomeEvent => _homeButton.OnClickObservable;

    /// <summary>The program whose song the player wants to change, counted from 0.</summary>
    public Observable<int> MusicEvent => musicSubject;

    /// <summary>The program whose instructor the player wants to change, counted from 0.</summary>
    public Observable<int> InstructorEvent => instructorSubject;

    public Observable<Music> PlayMusicEvent => playMusicSubject;
    public Observable<bool> HandsFreeModeObservable => handsFreeModeSubject;

    public static async Task<TrainingPrepareView> LoadAsync() =>
        await InstantiateWithTemplateAsync<TrainingPrepareView>() ?? throw new AssetLoadFailedException("The page of the day's menu has no view.");

    public static void RequireAssets(IAssetRequestHandler handler, IReadOnlyList<TrainingProgram> programs)
    {
        foreach (var program in programs) TrainingProgramListItemView.RequireAssets(handler, program);
    }

    public void Initialize(string playerName, bool isHandsFreeMode)
    {
        Initialize();
        _stringEventNotifier.Initialize(_ => OneshotSeManager.Instance.PlayDropSmallSE().Forget());
        _content.Active = false;
        _itemTemplate.Object.Active = false;
        _playerName.Value = playerName;
        _handsFreeModeToggle.SetSilently(isHandsFreeMode);
        _handsFreeModeToggle.Changed += handsFreeModeSubject.OnNext;
    }

    /// <summary>The page may stand there over night.</summary>
    protected override void OnUpdate()
    {
        if (day == WallClock.Now.Date) return;
        day = WallClock.Now.Date;
        _date.Value = string.Create(CultureInfo.InvariantCulture, $"{day.Month}月{day.Day}日");
    }

    public void UpdateTrainingProgramList(IReadOnlyList<TrainingProgram> programs, IAssetMap pictures)
    {
        foreach (var item in items) item.Object.Destroy();
        items.Clear();
        for (int i = 0; i < programs.Count; i++)
        {
            int index = i;
            var program = programs[i];
            var item = _itemTemplate.Object.Copy(_listRoot).Get<TrainingProgramListItemView>()!;
            item.Object.Active = true;
            item.Set(i + 1, program, pictures);
            item.SetArrowActive(i < programs.Count - 1);
            item.MusicEvent.Subscribe(_ => musicSubject.OnNext(index));
            item.InstructorEvent.Subscribe(_ => instructorSubject.OnNext(index));
            item.PlayMusicEvent.Subscribe(_ => playMusicSubject.OnNext(program.Music));
            items.Add(item);
        }
        var total = TimeSpan.FromSeconds(programs.Sum(program => program.Music.Length));
        _timeText.Value = string.Create(CultureInfo.InvariantCulture, $"{(int)total.TotalMinutes:00}分{total.Seconds:00}秒");
    }

    public Task PlayAppearAnimationAsync()
    {
        _list.Position = default;
        _content.Active = true;
        return AnimatorExitNotifier.PlayAsync(_animator, AppearAnimation);
    }
}

/// <summary>One program of the day: its instructor, its song, and what it works.</summary>
public sealed class TrainingProgramListItemView : View
{
    [Authored] Text _programNumText = null!;
    [Authored] BodyPartsIcons _bodyParts = null!;
    [Authored] ButtonView _musicButton = null!;
    /// <summary>Tells that the song can be changed.</summary>
    [Authored] SceneObject _musicChangeImage = null!;
    [Authored] Text _musicNameText = null!;
    [Authored] Image _jacketImage = null!;
    [Authored] PreviewButtonView _playMusicButton = null!;
    [Authored] ButtonView _instructorButton = null!;
    [Authored] Text _instructorNameText = null!;
    [Authored] Image _instructorImage = null!;
    /// <summary>Leads to the next program.</summary>
    [Authored] SceneObject _arrow = null!;

    public Observable<Unit> MusicEvent => _musicButton.OnClickObservable;
    public Observable<Unit> InstructorEvent => _instructorButton.OnClickObservable;
    public Observable<Unit> PlayMusicEvent => _playMusicButton.OnClickObservable;

    public static void RequireAssets(IAssetRequestHandler handler, TrainingProgram program) =>
        handler.RequireAsset<Sprite>(LiveSelectPath.Square1(program.MusicId));

    public void Set(int no, TrainingProgram program, IAssetMap pictures)
    {
        Object.PaintFor(program.CharacterId);
        _programNumText.Value = no.ToString("00", CultureInfo.InvariantCulture);
        _bodyParts.Show(program.GetTrainingProgramBodyPartsForIcon());
        _musicNameText.Value = program.GetMusicTitle();
        _jacketImage.Sprite = pictures.GetAsset<Sprite>(LiveSelectPath.Square1(program.MusicId));
        _instructorNameText.Value = program.GetCharacterName();
        _instructorImage.Sprite = Resources.Load<Sprite>(UIResourcesPath.CharacterSdLeftGuts(program.CharacterId));
        _musicChangeImage.Active = _playMusicButton.Object.Active = !program.Music.IsStretch;
        _playMusicButton.MusicId = program.MusicId;
    }

    public void SetArrowActive(bool active) => _arrow.Active = active;
}
