using DALU2.Live;

namespace Vemlo;

/// <summary>The pages' one way to the stage: the instructor, what he does, and from where he is seen.</summary>
/// <remarks>A page shows an instructor so: load him, wait one frame, set the scene type, update the scene, warm him up.</remarks>
public sealed partial class LiveSceneView : View
{
    [Authored] LiveSceneManager _liveSceneManager = null!;
    [Authored] VemloLipSyncher _lipSyncher = null!;
    [Authored] LiveCameraAnimationUpdater _cameraAnimationUpdater = null!;

    readonly LiveResourceHandler characters = new(), trainingProps = new(), talkAnimations = new();

    /// <summary>0 while the stage is empty.</summary>
    public int CurrentCharacterId { get; private set; }

    /// <summary>Moves the whole instructor; timelines may take it over.</summary>
    public Animator? CurrentCharacterAnimator { get; private set; }

    /// <summary>Give it the player of a voice, and his mouth follows.</summary>
    public VemloLipSyncher LipSyncher => _lipSyncher;

    /// <summary>The finished picture of the stage.</summary>
    public RenderTexture RenderTexture => Picture.RenderTexture;

    /// <summary>Where in the picture the instructor is.</summary>
    public Texture? CharacterMaskTexture => _liveSceneManager.CharacterMaskTexture;

    static LiveMainCameraEffect Picture => LiveMainCameraEffect.Instance!;

    static PictureWatch Watch => Picture.Object.Find<PictureWatch>()!;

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
        // His motion comes first, so that he is never seen without one.
        await Task.WhenAll(characters.LoadAsync(), LoadTalkAnimation(initialMotion));
        _lipSyncher.Enabled = false;
        _liveSceneManager.LoadCharacter(characters.GetCharacterModel(character.Id)!);
        CurrentCharacterAnimator = _liveSceneManager.GetCharacterAnimator();
        CurrentCharacterId = character.Id;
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

    /// <summary>The stage moves to a song, whose time the page has to say, until the result is disposed.</summary>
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

    public void ResetCameraAnimationUpdater() => _cameraAnimationUpdater.Reset();

    /// <summary>The spot light of the show throws his shadow on the floor.</summary>
    public void SwitchCharacterSpotLightShadow(bool isEnabled) => _liveSceneManager.SwitchCharacterSpotLightShadow(isEnabled);

    /// <summary>Draws the mask, with or without the stage behind the instructor.</summary>
    public void SwitchCharacterMaskMode(bool isEnabled, bool activateBackground) =>
        _liveSceneManager.SwitchCharacterMaskMode(isEnabled, activateBackground);

    /// <inheritdoc cref="PictureWatch.ShowFinely"/>
    public Task ShowFinely(Func<Task> keep) => Watch.ShowFinely(keep);

    /// <summary>His head's place in the picture, from (0, 0) at the lower left to (1, 1).</summary>
    public Vector2 GetCharacterViewportPosition() => _liveSceneManager.GetCharacterViewportPosition();

    protected override void OnDestroyed()
    {
        characters.Dispose();
        trainingProps.Dispose();
        talkAnimations.Dispose();
    }

    static void SwitchCameras(bool isEnabled) => (Picture.OpaqueCamera.Enabled, Picture.TransparentCamera.Enabled) = (isEnabled, isEnabled);
}
