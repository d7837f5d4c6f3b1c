namespace DaluFramework;

/// <summary>Shows a small effect wherever the player touches the screen, while it is switched on.</summary>
public sealed class TouchEffector : Component
{
    public const string TouchEffectorTemplatePath = "Templates/Common/TouchEffector";

    [Authored] float _effectLifeTimeBySecond = 1.5f;
    [Authored] SceneObject _tapEffectTemplate = null!;

    static TouchEffector? instance;
    int switchings;

    /// <summary>Made on first use; it is off until it is switched on.</summary>
    public static TouchEffector Instance
    {
        get
        {
            Initialize();
            return instance!;
        }
    }

    public static void Initialize()
    {
        if (instance.Alive() != null) return;
        var template = Resources.Load<Template>(TouchEffectorTemplatePath) ?? throw new AssetLoadFailedException("The touch effect has no template.");
        var made = template.Instantiate();
        made.Keep();
        instance = made.Get<TouchEffector>();
        made.Active = false;
    }

    public void SetActive(bool active) => SetActiveAsync(active).Forget();

    /// <summary>Effects that have begun run to their end before it goes off.</summary>
    public async Task SetActiveAsync(bool active)
    {
        int own = ++switchings;
        if (!active) await Frames.Delay(_effectLifeTimeBySecond + .1f);
        // Meanwhile it may have been switched on again.
        if (IsAlive && own == switchings) Object.Active = active;
    }

    protected override void OnUpdate()
    {
        if (Input.WasPressed) Spawn(Canvas.FromPixels(Input.Pointer)).Forget();
    }

    async Task Spawn(Vector2 place)
    {
        var effect = _tapEffectTemplate.Copy(Transform);
        effect.Active = true;
        effect.Transform.Position = new(place, 0);
        await Frames.Delay(_effectLifeTimeBySecond);
        effect.Alive()?.Destroy();
    }
}
