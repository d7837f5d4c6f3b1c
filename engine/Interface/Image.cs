namespace Engine;

/// <summary>How a texture meets a rectangle of another shape.</summary>
public enum TextureFit
{
    Stretch,
    /// <summary>All of it is seen; some of the rectangle stays empty.</summary>
    Inside,
    /// <summary>The rectangle is full; some of the texture is cut off.</summary>
    Cover,
}

/// <summary>Shows a sprite, or a texture that others draw into.</summary>
public class Image : Graphic
{
    [Authored] Sprite? sprite;
    [Authored] Texture? texture;
    [Authored] TextureFit fit;
    float? textureAspect;
    [Authored] float fillAmount = 1;
    /// <summary>Round corners, for pictures that have none.</summary>
    [Authored] float radius;
    /// <summary>Left, top, right and bottom edges of a picture, in its own pixels, that keep their shape when the middle is stretched.</summary>
    [Authored] Vector4 slices;
    Texture? mask;
    Matrix4x4 maskTransform = Matrix4x4.Identity;

    /// <summary>None shows nothing.</summary>
    public Sprite? Sprite
    {
        get => sprite;
        set => Set(ref sprite, value);
    }

    /// <summary>Goes before the sprite: a picture that others draw, such as the stage.</summary>
    public Texture? Texture
    {
        get => texture;
        set => Set(ref texture, value);
    }

    public TextureFit Fit
    {
        get => fit;
        set => Set(ref fit, value);
    }

    /// <summary>Width ÷ height as the texture is meant to be seen; its pixels' own when not set.</summary>
    public float? TextureAspect
    {
        get => textureAspect;
        set => Set(ref textureAspect, value);
    }

    /// <summary>How full a gauge is, 0 to 1; what isn't a number counts as full.</summary>
    public float FillAmount
    {
        get => fillAmount;
        set => Set(ref fillAmount, float.IsNaN(value) ? 1 : Math.Clamp(value, 0, 1));
    }

    /// <summary>The texture is seen where this one is light.</summary>
    public Texture? Mask
    {
        get => mask;
        set => Set(ref mask, value);
    }

    /// <summary>From the texture's coordinates to the mask's.</summary>
    public Matrix4x4 MaskTransform
    {
        get => maskTransform;
        set => Set(ref maskTransform, value);
    }

    /// <summary>
    /// Gets pictures ready that this image, or copies of it, will show: a page that opens and a list that scrolls then need not wait for them.
    /// </summary>
    public Task PrepareAsync(IEnumerable<Sprite?> sprites) => Interface.PrepareAsync(
        sprites.OfType<Picture>().Distinct().Select(picture => picture.DrawingFor(Rectangle.Size, radius, slices)));

    internal override float Fading => texture == null && sprite is Look { HasLayers: true } ? Color.A : 1;

    protected override void Draw(Brush brush)
    {
        var area = new Rect(0, 0, brush.Size.X, brush.Size.Y);
        if (texture != null) brush.Picture(new(texture) { Mask = mask, MaskTransform = maskTransform }, area, Color, fit, textureAspect);
        else sprite?.Draw(brush, area, new(Fading < 1 ? Color.WithAlpha(1) : Color, fillAmount, radius, slices));
    }

    void Set<T>(ref T member, T value)
    {
        if (EqualityComparer<T>.Default.Equals(member, value)) return;
        member = value;
        Redraw();
    }
}
