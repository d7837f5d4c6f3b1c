using Engine;

namespace DALU2.Live.Character;

/// <summary>
/// Owns the performers. Before each animation step heads go back to rest; after it everybody gets his size and place, then the props,
/// then heads turn.
/// </summary>
[Runs(Update = UpdateOrder.PerformersEarly, Late = LateOrder.Performers)]
public sealed class LiveCharacterManager : StageSingleton<LiveCharacterManager>
{
    [Authored] Transform? _charactersRoot;

    readonly List<CharacterView> views = [];

    public IReadOnlyList<CharacterView> Characters => views;

    public List<ICharacterLookAt> CharacterLookAts { get; } = [];

    public PropManager Props { get; } = new();

    /// <summary>See <see cref="CharacterView.Place"/>.</summary>
    public Vector3? Pivot { get; set; }

    Transform Root => _charactersRoot ?? Transform;

    public CharacterView? GetCharacterView(int index) => index >= 0 && index < views.Count ? views[index].Alive() : null;

    /// <summary>Puts these performers on the stage in place of those before, whose props go too.</summary>
    public void Initialize(IReadOnlyList<ILiveCharacterModelData> liveCharacters)
    {
        Props.Clear();
        foreach (var old in views) old.Object.Destroy();
        views.Clear();
        foreach (var character in liveCharacters)
            if (CharacterView.Create(views.Count, character, Root) is { } view) views.Add(view);
        Place();
    }

    public void CreateProps(IReadOnlyList<ILiveMotionPropModelData> props)
    {
        Props.Create(props, views, Root);
        Place();
    }

    /// <summary>Hair and clothes stand still in the middle of their swing.</summary>
    public void Pause(bool isPaused)
    {
        foreach (var view in views) view.Rig.IsPaused = isPaused;
        foreach (var prop in Props.Views) prop.Rig.IsPaused = isPaused;
    }

    public void WarmUpSpring(int steps)
    {
        foreach (var view in views) view.Rig.WarmUp(steps);
        foreach (var prop in Props.Views) prop.Rig.WarmUp(steps);
    }

    protected override void OnUpdate()
    {
        foreach (var lookAt in CharacterLookAts) lookAt.Reset();
    }

    protected override void OnLateUpdate()
    {
        Place();
        foreach (var lookAt in CharacterLookAts) lookAt.Apply();
    }

    void Place()
    {
        float floor = LiveStageObjectManager.HasInstance ? LiveStageObjectManager.Instance.FloorHeight : 0;
        foreach (var view in views) view.Place(floor, Pivot);
        Props.Place();
    }
}
