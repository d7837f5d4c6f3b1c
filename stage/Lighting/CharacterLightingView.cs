namespace DALU2.Live.Character;

/// <summary>
/// The light on performers and their props, which no lamp of the stage reaches. Looks and clips set the values; they
/// reach all performers in the same frame.
/// </summary>
[Runs(Late = LateOrder.StageLighting)]
public sealed class CharacterLightingView : LightingView
{
    /// <summary>Performers and props that are lit otherwise. Later ones go on from what earlier ones left.</summary>
    [Authored] List<PersonalLightingView> _personalLightingViews = [];
    /// <summary>What has a colour on the lights' own objects takes over theirs, for all that nothing lights by itself.</summary>
    ColorSource? keyLight, rimLight;
    /// <summary>As the scene's markup has it: the first look comes before any show.</summary>
    FigureLight? own;

    public static bool HasInstance => Sole<CharacterLightingView>.Exists;

    public static CharacterLightingView Instance => Sole<CharacterLightingView>.Instance;

    public IReadOnlyList<PersonalLightingView> PersonalLightingViews => _personalLightingViews;

    /// <summary>Without a branch, the performers of the main one count.</summary>
    public static int GetCharactersCount(TimelineBranch? branch) =>
        branch?.CharacterManager.CharactersCount ?? LiveCharacterManager.Instance.MvCharactersCount;

    public static CharacterView? GetCharacterView(TimelineBranch? branch, int index) =>
        branch == null ? LiveCharacterManager.Instance.GetCharacterView(index) : branch.CharacterManager.GetCharacterView(index);

    public static int GetAllPropsCount(TimelineBranch? branch) => branch?.PropManager.AllPropsCount ?? 0;

    public static int GetPropsCount(TimelineBranch? branch, int characterIndex) => branch?.PropManager.GetPropsCount(characterIndex) ?? 0;

    /// <summary>All are lit alike until a clip wants it otherwise.</summary>
    public void ResetPersonalLighting()
    {
        foreach (var personal in _personalLightingViews) personal.ResetEnabled();
    }

    /// <summary>Nothing stays of what a show has changed.</summary>
    public void Wear(StageLook look) => Light = look.Dress(own ??= Light);

    protected override void OnCreated() => Sole<CharacterLightingView>.Instance = this;

    protected override void OnStarted() =>
        (keyLight, rimLight) = (KeyLight == null ? null : new(KeyLight.Object), RimLight == null ? null : new(RimLight.Object));

    protected override void OnLateUpdate()
    {
        var light = GetLight();
        Shine(keyLight, light.KeyLightColor);
        Shine(rimLight, light.RimLightColor);
        var branch = LiveTimelineManager.Instance.CurrentTimelineBranch;
        var stage = LiveStageObjectManager.Instance;
        for (int i = 0; i < GetCharactersCount(branch); i++)
            if (GetCharacterView(branch, i) is { } view) Apply(light, view.CharaLighting, stage.GetFloorHeight(i));
        for (int i = 0; i < GetAllPropsCount(branch); i++)
            if (branch!.PropManager.GetPropViewFromAll(i) is { } prop) Apply(light, prop.PropLighting, stage.GetFloorHeight(prop.Model.CharacterIndex));
        foreach (var personal in _personalLightingViews)
            if (personal.IsAlive) Apply(personal, branch);
    }

    static void Shine(ColorSource? light, Color color)
    {
        light?.SetColor(color);
        light?.SetIntensity(1);
    }

    static void Apply(in FigureLight light, ToonLighting lighting, float floorHeight) =>
        (lighting.Light, lighting.heightGradationBaseHeight) = (light, floorHeight);

    static void Apply(PersonalLightingView personal, TimelineBranch? branch)
    {
        if (personal.TargetType == PersonalLightingView.TargetTypeEnum.Prop)
        {
            Apply(personal, branch?.PropManager.GetPropViewFromAll(personal.PropIndex));
            return;
        }
        int index = personal.CharacterIndex;
        if (index < 0 || index >= GetCharactersCount(branch) || GetCharacterView(branch, index) is not { } view) return;
        personal.ApplyLighting(view.CharaLighting);
        for (int i = 0; i < GetPropsCount(branch, index); i++) Apply(personal, branch!.PropManager.GetPropView(index, i));
    }

    static void Apply(PersonalLightingView personal, PropView? prop)
    {
        if (prop != null) personal.ApplyLighting(prop.PropLighting);
    }
}
