namespace DALU2.Live;

/// <summary>A picture that is drawn anew in every frame, for screens that show it.</summary>
public abstract class TextureSource : TimelineTarget
{
    /// <summary>Null while there is none.</summary>
    public abstract Texture? Texture { get; }

    public virtual ScreenBlendMode BlendMode => ScreenBlendMode.Multiply;

    public virtual bool IsEnabled => IsActive;
}
