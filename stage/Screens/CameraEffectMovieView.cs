namespace DALU2.Live;

/// <summary>Lays a film, a picture or a camera's view over the whole finished picture of the stage, while a layer has one.</summary>
[Runs(Late = LateOrder.Screens)]
public sealed class CameraEffectMovieView : MaterialPropertySetter
{
    static readonly SlotRules Rules = new(SlotCells.AsSet, SlotBlending.Keywords, Premultiplied.ForPma);
    static readonly PropertyId FullScreenUvScale = "_FullScreenUvScale";

    [Authored] Shader _shader = null!;
    [Authored] TextureMovieLayer? _textureMovieLayer;
    [Authored] UvAnimationLayer? _uvAnimationLayer;
    [Authored] CameraScreenLayer? _cameraScreenLayer;
    Material material = null!;
    bool isShown;

    protected override void OnCreated() => material = new(_shader);

    /// <summary>What is shown is made for the widest and for the highest picture at once; each sees its part of it.</summary>
    public static Vector2 ComputeMovieScale()
    {
        const float widest = 2.1666667f, narrowest = 1.3333334f, usual = 1.7777778f;
        float aspect = LiveMainCameraEffect.Instance!.Aspect;
        return aspect > usual ? new(widest / aspect, narrowest) : new(widest / usual, aspect / narrowest);
    }

    protected override void OnLateUpdate()
    {
        IScreenLayer? content = _textureMovieLayer is { HasValue: true } ? _textureMovieLayer : _uvAnimationLayer is { HasValue: true } ? _uvAnimationLayer
            : _cameraScreenLayer is { HasValue: true } ? _cameraScreenLayer : null;
        Show(content != null);
        if (content == null) return;
        ScreenSlot.Number(1).Show(material, content.GetPicture(), in Rules);
        material.Set(FullScreenUvScale, ComputeMovieScale());
    }

    void Show(bool show)
    {
        if (show == isShown) return;
        isShown = show;
        if (show) LiveMainCameraEffect.Instance!.AddCustomPostEffect(Draw);
        else if (LiveMainCameraEffect.HasInstance) LiveMainCameraEffect.Instance!.RemoveCustomPostEffect(Draw);
    }

    void Draw(CommandList commands, RenderTexture picture, RenderTexture scratch) => commands.FullScreen(CommandTexture.None, picture, material);

    protected override void OnDisabled() => Show(false);

    public override void SetProperty(in MaterialPropertyInfo info) => info.WriteTo(material);

    /// <exception cref="NotSupportedException">Always: the effect has one look.</exception>
    public override void SetMaterial(Material? material) => throw new NotSupportedException($"{this} keeps its own material.");

    public override void Clear() { }
}
