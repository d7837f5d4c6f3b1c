/*
 * Writes two pictures with their colours, blending and projection into the materials of several
 * renderer groups. In each late update the emission and light map colours go out first; then each
 * of the two slots picks one layer out of four, tints its picture and hands it to every group. A
 * nested class holds the shader names of a slot, so both slots run through the same code. A slot
 * without content is still written, with a black picture that is added, which takes away what it
 * showed before.
 */
using DALU2.Live.ColorV2;

namespace DALU2.Live;

/// <summary>Throws up to two pictures on things of the stage, which keep their own shape and shading.</summary>
public sealed class StageObjectScreenView : ScreenViewBase
{
    /// <summary>One of the two, as shaders name it.</summary>
    sealed class Screen(string property, string keyword)
    {
        /// <summary>
        /// Names are put together once from the slot's prefix: "_Screen2" gives "_Screen2Tex", and
        /// the keyword prefix "_SCREEN2_" gives "_SCREEN2_BLEND_ADD".
        /// </summary>
        readonly PropertyId tex = property + "Tex", cameraV = property + "ProjectionCameraV", cameraVPT = property + "ProjectionCameraVPT",
            postProjection = property + "PostProjection", cellUV = property + "CellUV", color = property + "Color";
        readonly string isThrown = keyword + "PROJECTION_PERSPECTIVE";
        readonly (ScreenBlendMode Mode, string Keyword)[] blendings =
        [
            (ScreenBlendMode.Add, keyword + "BLEND_ADD"), (ScreenBlendMode.Multiply, keyword + "BLEND_MUL"),
            (ScreenBlendMode.Alpha, keyword + "BLEND_ALPHA"), (ScreenBlendMode.Pma, keyword + "BLEND_PMA"),
        ];

        public void Show(ScreenTarget target, in LayerPicture picture, Color light, Camera? projector)
        {
            target.Set(tex, picture.Texture);
            target.Set(color, light.Vector);
            target.Set(cellUV, picture.Cell);
            target.Switch(isThrown, projector != null);
            // Without a projector the matrices are written all the same, so that none of an
            // earlier projector remains.
            target.Set(cameraV, projector?.View ?? Matrix4x4.Identity);
            // A point goes through the camera's view and projection, then from -1..1 to 0..1, then
            // to the picture's place. FromProjector works before the division by w: its shift of
            // .5 is multiplied by w, so x = w gives .5w + .5w = w, which is 1 after the division.
            target.Set(cameraVPT, projector == null ? picture.Place : projector.View * projector.Projection * FromProjector * picture.Place);
            target.Set(postProjection, picture.Place);
            if (picture.BlendMode == ScreenBlendMode.Opaque) return;
            // All four keywords are written, so that the one of the former mode goes off: with
            // Multiply only "BLEND_MUL" is on.
            foreach (var (mode, keyword) in blendings) target.Switch(keyword, mode == picture.BlendMode);
        }
    }

    /// <summary>What a camera sees reaches from -1 to 1, screens from 0 to 1.</summary>
    static readonly Matrix4x4 FromProjector = LayerPlace.Scale(.5f, .5f) * LayerPlace.Move(new(.5f));
    static readonly PropertyId EmissionColor = "_EmissionColor", LightMapColor = "_LightMapColor", LightMapBrightness = "_LightMapBrightness";
    static readonly Screen First = new("_Screen", "_SCREEN_"), Second = new("_Screen2", "_SCREEN2_");
    /// <summary>Adds nothing.</summary>
    static readonly LayerPicture Nothing = new(null, Color.Black, ScreenBlendMode.Add, UvSource.Projection, Matrix4x4.Identity);

    [Authored] List<InstancedMaterialRendererGroup> _rendererGroups = [];
    [Authored] ColorObject? _emissionColor, _lightMapColor;
    /// <summary>Over both pictures.</summary>
    [Authored] ColorObject? _color;
    [Authored] TextureMovieLayer? _textureMovieLayer, _textureMovieLayer2;
    [Authored] UvAnimationLayer? _uvAnimationLayer, _uvAnimationLayer2;
    [Authored] CameraScreenLayer? _cameraScreenLayer, _cameraScreenLayer2;
    [Authored] TextureLayer? _textureLayer, _textureLayer2;
    /// <summary>Without one a picture lies along the things' own coordinates.</summary>
    [Authored] Camera? _screenProjectionCamera, _screenProjectionCamera2;

    protected override void OnLateUpdate() => UpdateView();

    public void UpdateView()
    {
        foreach (var group in _rendererGroups)
        {
            // A colour that isn't assigned is not written, which leaves the group's own value; a
            // missing light map colour skips just the two light map values.
            if (_emissionColor != null) group.SetVector(EmissionColor, _emissionColor.GetLinearColor().Vector);
            if (_lightMapColor == null) continue;
            group.SetVector(LightMapColor, _lightMapColor.GetLinearColor().Vector);
            group.SetFloat(LightMapBrightness, _lightMapColor.GetLinearColorMultiplier());
        }
        Show(First, _screenProjectionCamera, _textureMovieLayer, _uvAnimationLayer, _cameraScreenLayer, _textureLayer);
        Show(Second, _screenProjectionCamera2, _textureMovieLayer2, _uvAnimationLayer2, _cameraScreenLayer2, _textureLayer2);
    }

    void Show(Screen screen, Camera? projector, TextureMovieLayer? film, UvAnimationLayer? picture, CameraScreenLayer? camera, TextureLayer? source)
    {
        // A film counts only once its asset has a texture. Until then the slot falls through to
        // the picture, the camera and at last the plain texture.
        IScreenLayer? content = film is { HasValue: true, Setting.TextureMovieAsset.Texture: not null } ? film : picture is { HasValue: true } ? picture
            : camera is { HasValue: true } ? camera : source is { HasValue: true } ? source : null;
        var shown = content?.GetPicture() ?? Nothing;
        // The tint multiplies the picture's light, so the black of an empty slot stays black
        // whatever the tint is.
        var light = _color == null ? shown.Light : shown.Light.Times(_color.GetLinearColor());
        // The "or" belongs to the type pattern, so Pma is required of films and pictures alike;
        // cameras and plain textures never count as premultiplied.
        bool isPremultiplied = shown.BlendMode == ScreenBlendMode.Pma && content is TextureMovieLayer or UvAnimationLayer;
        foreach (var group in _rendererGroups)
            screen.Show(group, in shown, ScreenSlot.Premultiply(light, isPremultiplied), content == null ? null : projector.Alive());
    }
}
