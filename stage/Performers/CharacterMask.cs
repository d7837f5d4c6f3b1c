using Engine;

namespace DALU2.Live.Character;

/// <summary>While it is enabled, a picture of the stage's shape that is white where performers are seen and black elsewhere.</summary>
public sealed class CharacterMask : Component
{
    readonly Material material = new(Shader.Find("Stage/Mask"));

    /// <summary>Null while the component is switched off.</summary>
    public RenderTexture? Texture { get; private set; }

    protected override void OnEnabled() => LiveMainCameraEffect.Instance!.AddCustomOpaqueCommand(Draw);

    protected override void OnDisabled()
    {
        LiveMainCameraEffect.Instance?.RemoveCustomOpaqueCommand(Draw);
        Texture?.Dispose();
        Texture = null;
    }

    void Draw(CommandList commands, RenderTexture picture)
    {
        if (Texture == null || (Texture.Width, Texture.Height) != (picture.Width, picture.Height))
        {
            Texture?.Dispose();
            Texture = new(picture.Width, picture.Height, TextureFormat.R8) { Name = "Character mask" };
        }
        commands.FullScreen(picture, Texture, material);
    }
}
