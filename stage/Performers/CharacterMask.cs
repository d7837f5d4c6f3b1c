/*
 * Draws the recorder's picture into its record with one full-screen pass of a mask material.
 */
namespace DALU2.Live.Character;

/// <summary>White where performers are seen and black elsewhere.</summary>
public sealed class CharacterMask : PictureRecorder
{
    readonly Material material = new(Shader.Find("Stage/Mask"));

    /// <summary>
    /// One 8-bit channel is enough, as the mask carries no colour.
    /// </summary>
    protected override TextureFormat Format => TextureFormat.R8;

    protected override void Record(CommandList commands, RenderTexture picture, RenderTexture record) => commands.FullScreen(picture, record, material);
}
