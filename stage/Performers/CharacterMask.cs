using Engine;

namespace DALU2.Live.Character;

/// <summary>While it is enabled, a picture of the stage's shape that is white where performers are seen and black elsewhere.</summary>
public sealed class CharacterMask : TextureSource
{
    readonly Material material = new(Shader.Find("Stage/Mask"));

    RenderTexture? mask;

    public override Texture? Texture => mask;

    protected override void OnEnabled() => LiveMainCameraEffect.Instance!.AddCustomOpaqueCommand(Draw);

    protected override void OnDisabled()
    {
        LiveMainCameraEffect.Instance?.RemoveCustomOpaqueCommand(Draw);
        mask?.Dispose();
        mask = null;
    }

    void Draw(CommandList commands, RenderTexture picture)
    {
        if (mask == null || (mask.Width, mask.Height) != (picture.Width, picture.Height))
        {
            mask?.Dispose();
            mask = new(picture.Width, picture.Height, TextureFormat.R8) { Name = "Character mask" };
        }
        commands.FullScreen(picture, mask, material);
    }
}
