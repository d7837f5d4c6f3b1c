namespace DALU2.Live;

/// <summary>
/// A small blurred copy of the stage without its performers. Talks show it instead of the sharp stage; elsewhere it calms the picture
/// behind the interface's columns.
/// </summary>
public sealed class SoftStage : Component
{
    static readonly PropertyId First = "_SoftStage", Second = "_SoftStageBack", Step = "_BlurStep";
    static readonly float[] Shares = [.07f, .18f, .43f, 1];

    readonly Material material = new(Shader.Find("Stage/SoftStage"));
    readonly Material[] across = new Material[Shares.Length], down = new Material[Shares.Length];

    float aspect = 1;

    /// <summary>A share of the picture's height.</summary>
    [Authored] public float Radius { get; set; } = .04f;

    protected override void OnCreated()
    {
        for (int i = 0; i < Shares.Length; i++) (across[i], down[i]) = (new(material), new(material));
    }

    public void BuildCommands(CommandList commands, RenderTexture picture)
    {
        if (!IsActive) return;
        int width = picture.Width / 4, height = picture.Height / 4;
        commands.RentTexture(First, width, height);
        commands.RentTexture(Second, width, height);
        commands.FullScreen(picture, First, material);
        for (int i = 0; i < Shares.Length; i++)
        {
            commands.FullScreen(First, Second, across[i], 1);
            commands.FullScreen(Second, First, down[i], 1);
        }
        aspect = (float)width / height;
    }

    protected override void OnEnabled() => LiveMainCameraEffect.Instance?.UpdateCommandBuffers();

    protected override void OnDisabled() => LiveMainCameraEffect.Instance?.UpdateCommandBuffers();

    protected override void OnLateUpdate()
    {
        for (int i = 0; i < Shares.Length; i++)
        {
            across[i].Set(Step, new Vector2(Radius * Shares[i] / aspect, 0));
            down[i].Set(Step, new Vector2(0, Radius * Shares[i]));
        }
    }
}
