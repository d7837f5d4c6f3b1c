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
    /// <summary>A camera's view may be the very picture over which it lies.</summary>
    (bool IsOn, bool IsBelow) shown;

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
        if (content?.GetPicture() is not { } picture)
        {
            Show(false);
            return;
        }
        Show(true, picture.Texture == LiveMainCameraEffect.Instance!.RenderTexture);
        ScreenSlot.Number(1).Show(material, in picture, in Rules);
        material.Set(FullScreenUvScale, ComputeMovieScale());
    }

    void Show(bool show, bool isBelow = false)
    {
        if ((show, isBelow) == shown) return;
        if (shown.IsOn && LiveMainCameraEffect.HasInstance) LiveMainCameraEffect.Instance!.RemoveCustomPostEffect(Draw);
        shown = (show, isBelow);
        if (show) LiveMainCameraEffect.Instance!.AddCustomPostEffect(Draw);
    }

    void Draw(CommandList commands, RenderTexture picture, RenderTexture scratch)
    {
        // Nothing can be read while it is drawn into.
        if (shown.IsBelow) commands.Copy(picture, scratch);
        commands.FullScreen(shown.IsBelow ? scratch : CommandTexture.None, picture, material);
    }

    protected override void OnDisabled() => Show(false);

    public override void SetProperty(in MaterialPropertyInfo info) => info.WriteTo(material);

    /// <exception cref="NotSupportedException">Always: the effect has one look.</exception>
    public override void SetMaterial(Material? material) => throw new NotSupportedException($"{this} keeps its own material.");

    public override void Clear() { }
}
