namespace DALU2.Live;

/// <summary>While it is enabled, keeps something of the solid picture in a texture of the same size.</summary>
public abstract class PictureRecorder : TextureSource
{
    RenderTexture? record;

    public override Texture? Texture => record;

    protected virtual TextureFormat Format => TextureFormat.Rgba16F;

    protected abstract void Record(CommandList commands, RenderTexture picture, RenderTexture record);

    protected override void OnEnabled() => LiveMainCameraEffect.Instance!.AddCustomOpaqueCommand(Draw);

    protected override void OnDisabled()
    {
        LiveMainCameraEffect.Instance?.RemoveCustomOpaqueCommand(Draw);
        record?.Dispose();
        record = null;
    }

    void Draw(CommandList commands, RenderTexture picture)
    {
        record ??= new(picture.Width, picture.Height, Format) { Name = GetType().Name };
        record.Resize(picture.Width, picture.Height);
        Record(commands, picture, record);
    }
}

/// <summary>The solid picture as it is.</summary>
public sealed class OpaqueRecorder : PictureRecorder
{
    protected override void Record(CommandList commands, RenderTexture picture, RenderTexture record) => commands.Copy(picture, record);
}

/// <summary>How far away everything is: 0 at the near plane, 1 at the far one.</summary>
public sealed class DepthNormalRecorder : PictureRecorder
{
    static readonly PropertyId Near = "_MainCameraNearClipPlane", Far = "_MainCameraFarClipPlane";

    [Authored] Material _copyDepthMaterial = new(Shader.Find("Stage/CopyDepth"));

    protected override TextureFormat Format => TextureFormat.R32F;

    protected override void Record(CommandList commands, RenderTexture picture, RenderTexture record) =>
        commands.FullScreen(picture, record, _copyDepthMaterial);

    protected override void OnLateUpdate()
    {
        var camera = LiveApplication.Instance.MainCamera;
        _copyDepthMaterial.Set(Near, camera.Near);
        _copyDepthMaterial.Set(Far, camera.Far);
    }
}

/// <summary>Takes the solid things out of the picture, so that the transparent ones are recorded alone.</summary>
public sealed class TransparentRecorder : Component
{
    protected override void OnEnabled() => LiveMainCameraEffect.Instance!.AddCustomOpaqueCommand(Clear);

    protected override void OnDisabled() => LiveMainCameraEffect.Instance?.RemoveCustomOpaqueCommand(Clear);

    static void Clear(CommandList commands, RenderTexture picture)
    {
        commands.SetTarget(picture);
        commands.ClearTarget(Color.Clear, depth: false);
    }
}
