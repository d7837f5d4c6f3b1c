using DALU2.Live.ColorV2;

namespace DALU2.Live;

/// <summary>One of several pictures that lie over each other on a screen.</summary>
public interface IScreenLayer
{
    /// <summary>A layer that is switched off is empty.</summary>
    bool HasValue { get; }

    /// <summary>Only while it <see cref="HasValue"/>.</summary>
    LayerPicture GetPicture();
}

/// <summary>What a layer shows in this frame, in a form that every screen understands.</summary>
/// <param name="Light">Linear, and not yet multiplied by its alpha.</param>
/// <param name="Place">From a place on the screen, 0 to 1, to one in the picture.</param>
public readonly record struct LayerPicture(Texture? Texture, Color Light, ScreenBlendMode BlendMode, UvSource UvSource, Matrix4x4 Place)
{
    /// <summary>The part of the texture that is seen, and what follows it in a film: left, bottom, width and height.</summary>
    public Vector4 Cell { get; init; } = new(0, 0, 1, 1);
    public Vector4 NextCell { get; init; } = new(0, 0, 1, 1);
    public float MixRate { get; init; }
    /// <summary>None unless it is a film.</summary>
    public TextureMovieSetting? Film { get; init; }
}

/// <summary>
/// A layer with a setting of its own, into which timelines write. It can show another one's setting instead, and lend its own to others.
/// </summary>
public abstract class ScreenLayer<T> : SettingBehaviour<T>, IScreenLayer where T : LayerSetting, new()
{
    [Authored] SettingBehaviour<T>? _replaceSetting;
    [Authored] ColorObject? _multiplyColor;
    [Authored] T _setting = new();

    /// <summary>What is shown.</summary>
    public T? Setting => _replaceSetting == null ? _setting : _replaceSetting.GetSetting();

    public bool HasValue => IsActive && Setting is { HasContent: true };

    /// <summary>The layer's own, also while another one's is shown.</summary>
    public sealed override T GetSetting() => _setting;

    public void Set(T setting) => _setting = setting;

    public virtual LayerPicture GetPicture() => Setting!.GetPicture(GetLinearColor());

    public Color GetLinearColor()
    {
        var (color, light) = (Setting!.Color, Setting.Lightness);
        return new Color(color.R * light, color.G * light, color.B * light, color.A).Times(_multiplyColor).ToLinear();
    }
}

public sealed class TextureMovieLayer : ScreenLayer<TextureMovieSetting>;

public sealed class UvAnimationLayer : ScreenLayer<UvAnimationSetting>;

/// <summary>Shows what some other part of the stage draws.</summary>
public sealed class TextureLayer : Component, IScreenLayer
{
    [Authored] TextureSource? _textureSource;
    [Authored] ColorBehaviour? _color;

    public TextureSource? TextureSource => _textureSource.Alive();

    public bool HasValue => IsActive && TextureSource is { IsEnabled: true };

    public Color GetLinearColor() => _color == null ? Color.Black : _color.GetLinearColor();

    public LayerPicture GetPicture() => new(TextureSource!.Texture, GetLinearColor(), TextureSource.BlendMode, UvSource.UV1, Matrix4x4.Identity);
}
