/*
 * Spreads one film over several walls, each with its own material, shape and anchor. OnLateUpdate
 * goes through the walls, makes a missing material, and writes film, lamps and stage light into
 * it. Fit works out which part of the film's cell each wall shows.
 */
namespace DALU2.Live;

/// <summary>Flat walls of lamps that share a film. It fills each of them; what is too wide or too high is cut off on the side away from the anchor.</summary>
public sealed class LiveScreenView : LiveScreenViewBase
{
    public enum AnchorType { Center = 0, Left = 1, Right = 2, Top = 3, Bottom = 4 }

    public sealed class ScreenInfo
    {
        [Authored] public Renderer Renderer = null!;
        [Authored] public AnchorType Anchor;
        /// <summary>Lamps across and down.</summary>
        [Authored] public Vector2 GridSize = new(48, 32);
        /// <summary>Width ÷ height.</summary>
        [Authored] public float AspectRatio = 1;
        internal Material? Material;
    }

    [Authored] Shader _shader = null!;
    [Authored] Texture? _gridTexture;
    [Authored] float _minLightmapBlendRate;
    [Authored] List<ScreenInfo> _screenInfos = [];

    protected override void OnLateUpdate()
    {
        foreach (var surface in _screenInfos)
        {
            if (surface.Material == null) surface.Renderer.ShowMaterial(surface.Material = new(_shader));
            // The cast holds because ShowsPictures stays false here, so Show accepts only films or
            // nothing.
            Show(surface.Material, 1, GetPicture() is { } film ? film with { Place = Fit((TextureMovieSetting)Shown!, surface) } : null, in Plain);
            ShowGrid(surface.Material, _gridTexture, new(surface.GridSize, 0, 0));
            // One rate serves as both least and most, so the stage's light is seen equally on
            // bright and dark parts of the film.
            ShowLightMap(surface.Material, _minLightmapBlendRate, _minLightmapBlendRate);
        }
    }

    static Matrix4x4 Fit(TextureMovieSetting film, ScreenInfo surface)
    {
        float cell = LiveTextureMovieUtil.CalcAspectRatio(film.TextureMovieAsset!), scale = film.CellScale.X;
        // The pattern always matches and only names the result. A square wall with a cell twice as
        // wide as high sees .5 × 1 of it; a scale of 2 halves that to .25 × .5.
        var (width, height) = (LayerPlace.Cut(surface.AspectRatio, cell) / scale) is var seen ? (seen.X, seen.Y) : default;
        // With a width of .5 the part seen starts at 0 for Left, .5 for Right and .25 otherwise.
        // Heights count from the bottom, so Top takes the far end.
        float x = surface.Anchor switch { AnchorType.Left => 0, AnchorType.Right => 1 - width, _ => (1 - width) / 2 };
        float y = surface.Anchor switch { AnchorType.Top => 1 - height, AnchorType.Bottom => 0, _ => (1 - height) / 2 };
        return LayerPlace.Scale(width, height) * LayerPlace.Move(new Vector2(x, y) + film.CellOffset / scale);
    }
}
