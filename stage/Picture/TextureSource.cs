using Engine;

namespace DALU2.Live;

/// <summary>How a picture is laid over what is there.</summary>
public enum ScreenBlendMode { Opaque = 0, Alpha = 1, Pma = 2, Add = 3, Multiply = 4 }

/// <summary>A picture that is drawn anew in every frame, for whoever wants to show it.</summary>
public abstract class TextureSource : Component
{
    /// <summary>Null while there is none.</summary>
    public abstract Texture? Texture { get; }

    public virtual ScreenBlendMode BlendMode => ScreenBlendMode.Multiply;

    public virtual bool IsEnabled => IsActive;
}
