namespace DALU2.Live;

/// <summary>
/// Mixes its layers into a texture, for screens that can show only one. It is drawn before the cameras that see them, and only while there
/// is something to mix.
/// </summary>
public sealed class ScreenCompositeView : LayeredScreenView
{
    static readonly SlotRules Ground = new(SlotCells.AsSet, SlotBlending.None, Premultiplied.Always) { Idle = ScreenBlendMode.Pma },
        ClearGround = new(SlotCells.AsSet, SlotBlending.Keywords, Premultiplied.ForPma),
        Over = new(SlotCells.AsSet, SlotBlending.Keywords, Premultiplied.ForPma);

    static readonly SlotRules[] Solid = [Ground, Over, Over], Clear = [ClearGround, Over, Over];

    [Authored] Shader _shader = null!;
    [Authored] Vector2 textureSize = new(256);
    [Authored] TextureWrap _textureWrapMode;
    [Authored] bool _HDR;
    /// <summary>The first that shows it; without one it is ready for all.</summary>
    [Authored] Camera? _camera;

    CameraCallback callback = null!;
    Material material = null!;
    RenderTexture texture = null!;

    public Texture Texture => texture;

    /// <summary>The stage can be seen through the lowest layer.</summary>
    public bool IsTransparent { private get; set; }

    /// <summary>How many layers show something, and the last of them.</summary>
    public (int Count, IScreenLayer? Last) GetActiveLayers()
    {
        var (count, last) = (0, (IScreenLayer?)null);
        for (int i = 1; i <= 3; i++)
            if (Content(i) is { } content) (count, last) = (count + 1, content);
        return (count, last);
    }

    protected override void OnCreated()
    {
        material = new(_shader);
        texture = new((int)textureSize.X, (int)textureSize.Y, _HDR ? TextureFormat.Rgba16F : TextureFormat.Color)
            { Name = Object.Name, Wrap = _textureWrapMode };
        callback = new(Draw, _camera?.Depth ?? float.NegativeInfinity, Object.Name);
    }

    protected override void OnEnabled()
    {
        UpdateView();
        CameraCallbackManager.Instance.Add(callback);
    }

    protected override void OnLateUpdate() => UpdateView();

    protected override SlotRules[] Slots => IsTransparent ? Clear : Solid;

    public void UpdateView() => ShowLayers(material);

    void Draw() => Drawing.FullScreen(null, texture, material);

    protected override void OnDisabled()
    {
        if (CameraCallbackManager.HasInstance) CameraCallbackManager.Instance.Remove(callback);
    }

    protected override void OnDestroyed() => texture.Dispose();
}

/// <summary>Shows one layer by itself, and several through a texture into which they are mixed.</summary>
public abstract class SingleLayerScreenView : ColoredScreenView
{
    [Authored] protected ScreenCompositeView _screenCompositeView = null!;

    /// <returns>What to show now; none when no layer has anything.</returns>
    protected LayerPicture? Choose(bool forceMixture = false)
    {
        var (count, last) = _screenCompositeView.GetActiveLayers();
        bool isMixed = count > 1 || forceMixture;
        _screenCompositeView.Enabled = isMixed;
        return isMixed ? new(_screenCompositeView.Texture, Color.White, ScreenBlendMode.Pma, UvSource.UV1, Matrix4x4.Identity) : last?.GetPicture();
    }

    public abstract void UpdateView();

    protected override void OnLateUpdate() => UpdateView();
}

/// <summary>A solid screen on renderers that have copies of a material.</summary>
public sealed class OpaqueScreenView : SingleLayerScreenView
{
    static readonly SlotRules Rules = new(SlotCells.AsSet, SlotBlending.None, Premultiplied.Always);

    [Authored] InstancedMaterialRendererGroup _rendererGroup = null!;

    public override void UpdateView()
    {
        if (Choose() is { } picture) ScreenSlot.Number(1).Show(_rendererGroup, in picture, in Rules);
        else ScreenSlot.Number(1).Clear(_rendererGroup, in Rules);
        Colors.WriteTo(_rendererGroup);
    }
}

/// <summary>The same, and the stage can be seen through it.</summary>
public sealed class StageTransparentScreenView : SingleLayerScreenView
{
    static readonly SlotRules Rules = new(SlotCells.AsSet, SlotBlending.Keywords, Premultiplied.ForPma);

    [Authored] InstancedMaterialRendererGroup _rendererGroup = null!;

    protected override ScreenColors Colors => base.Colors.OnGlass;

    protected override void OnCreated() => _screenCompositeView.IsTransparent = true;

    public override void UpdateView()
    {
        if (Choose() is { } picture) ScreenSlot.Number(1).Show(_rendererGroup, in picture, in Rules);
        else ScreenSlot.Number(1).Clear(_rendererGroup, in Rules);
        Colors.WriteTo(_rendererGroup);
    }
}

/// <summary>Hands only the texture on, to any material that knows what to do with one.</summary>
public sealed class TextureScreenView : SingleLayerScreenView
{
    [Authored] string _textureName = "_MainTex";
    [Authored] bool _forceUseScreenCompositeView;
    [Authored] MaterialPropertySetter _materialPropertySetter = null!;
    PropertyId textureId;

    protected override void OnEnabled() => textureId = _textureName;

    public override void UpdateView()
    {
        if (Choose(_forceUseScreenCompositeView) is { } picture) _materialPropertySetter.SetTexture(textureId, picture.Texture);
    }
}
