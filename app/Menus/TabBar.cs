namespace Vemlo;

/// <summary>A strip of tabs. A tap only tells; its owner decides what is shown.</summary>
public sealed class TabBar : Component
{
    /// <summary>Otherwise a tab answers as soon as it is touched.</summary>
    [Authored] bool _useNonAnimationButtonView = true;
    readonly Subject<int> onClickSubject = new();
    /// <summary>Authored here, or given by the owner.</summary>
    [Authored] List<Content> contents = [];

    /// <summary>What belongs to one tab; any of it may be missing.</summary>
    public sealed class Content
    {
        [Authored] public SceneObject? tabBarItemOn;
        /// <summary>Shown while another tab is chosen; it carries the button.</summary>
        [Authored] public SceneObject? tabBarItemOff;
        [Authored] public SceneObject? tabContainer;
    }

    public Observable<int> OnClickObservable => onClickSubject;

    public int CurrentFocus { get; private set; }

    public void Initialize(IReadOnlyList<Content> contents, int initialFocusedIndex)
    {
        this.contents = [.. contents];
        Initialize(initialFocusedIndex);
    }

    public void Initialize(int initialFocusedIndex)
    {
        for (int i = 0; i < contents.Count; i++) SetupButton(contents[i], i);
        ChangeFocus(initialFocusedIndex);
    }

    void SetupButton(Content content, int index)
    {
        if (content.tabBarItemOff == null) return;
        var button = content.tabBarItemOff.Get<ButtonView>() ?? content.tabBarItemOff.Add<NonAnimationButtonView>();
        (_useNonAnimationButtonView ? button.OnClickObservable : button.OnPointerDownObservable).Subscribe(_ => OnClickTabBarItem(index));
    }

    public void OnClickTabBarItem(int index)
    {
        if (index != CurrentFocus) onClickSubject.OnNext(index);
    }

    public void ChangeFocus(int index)
    {
        CurrentFocus = index;
        UpdateView();
    }

    public void UpdateView()
    {
        // Tabs may share a page.
        var page = contents.ElementAtOrDefault(CurrentFocus)?.tabContainer;
        for (int i = 0; i < contents.Count; i++)
        {
            bool isOn = i == CurrentFocus;
            TrySetActive(contents[i].tabBarItemOn, isOn);
            TrySetActive(contents[i].tabBarItemOff, !isOn);
            TrySetActive(contents[i].tabContainer, contents[i].tabContainer == page);
        }
    }

    static void TrySetActive(SceneObject? target, bool active)
    {
        if (target != null) target.Active = active;
    }
}
