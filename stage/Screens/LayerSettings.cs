using DALU2.Live.Character;

namespace DALU2.Live;

/// <summary>How a picture is laid over what is there.</summary>
public enum ScreenBlendMode { Opaque = 0, Alpha = 1, Pma = 2, Add = 3, Multiply = 4 }

/// <summary>Where a picture lies: along one of the mesh's texture coordinates, or thrown on by a projector.</summary>
public enum UvSource { UV1 = 0, UV2 = 1, UV3 = 2, UV4 = 3, Projection = 10 }

/// <summary>With a table, red and green of a picture are places in it. So one drawing takes the colours of many songs.</summary>
public enum LutMode { None = 0, XYtoUV = 1 }

/// <summary>What all layers of screens have in common.</summary>
public abstract class LayerSetting
{
    [Authored] public ScreenBlendMode BlendMode = ScreenBlendMode.Alpha;
    /// <summary>As on screen; alpha is the layer's opacity.</summary>
    [Authored] public Color Color = Color.White;
    [Authored] public float Lightness = 1;
    [Authored] public UvSource UvSource;

    /// <summary>Enough is there to show something.</summary>
    public abstract bool HasContent { get; }

    /// <summary>A clip shows it.</summary>
    /// <param name="time">Seconds since the clip began.</param>
    /// <param name="rate">How much of the clip is over.</param>
    public virtual void Play(float time, float rate) { }

    /// <summary>What it asks for and such a layer can't do; 0 when it can do all.</summary>
    public abstract Enum FindUnheeded(in SlotRules layer);

    /// <summary>It lies over what is below in another way than usual.</summary>
    protected bool IsBlended(ScreenBlendMode usual = ScreenBlendMode.Alpha) => BlendMode != usual && BlendMode != ScreenBlendMode.Opaque;

    /// <summary>Only while it <see cref="HasContent"/>.</summary>
    /// <param name="light">See <see cref="LayerPicture"/>.</param>
    public abstract LayerPicture GetPicture(Color light);
}

/// <summary>A flip-book: which, at which moment, and how it lies on the screen.</summary>
public sealed class TextureMovieSetting : LayerSetting
{
    [Authored] public LiveTextureMovieAsset? TextureMovieAsset;
    /// <summary>The film is stretched over its clip, of which <see cref="TimeRate"/> is over; otherwise it runs freely.</summary>
    [Authored] public bool AdjustToClip;
    [Authored] public float TimeRate, Time, Speed = 1;
    [Authored] public int FrameOffset;
    /// <summary>Each cell melts into the next.</summary>
    [Authored] public bool Mix2Frames;
    [Authored] public Vector2 CellScale = Vector2.One, CellOffset;
    [Authored] public float CellRotation;
    /// <summary>The picture is repeated beyond its edges.</summary>
    [Authored] public bool CellLoop;
    /// <summary>On walls of many cells: after how many it begins again, from where on, and by how many every other row (above 0) or column is moved.</summary>
    [Authored] public Vector2 LoopPeriod = Vector2.One, LoopOffset;
    [Authored] public int LoopShift;
    [Authored] public LutMode LutMode;
    [Authored] public Texture? LutTexture;
    /// <summary>What a clip says goes before the authored moment, which stays as it is.</summary>
    (float Time, float Rate)? played;

    public override bool HasContent => TextureMovieAsset is { IsEmpty: false };

    public override void Play(float time, float rate) => played = (MathF.Max(time, 0), MathF.Max(rate, 0));

    public override Enum FindUnheeded(in SlotRules layer) => ~layer.FilmCaps &
        ((IsBlended() ? TextureMovieCaps.BlendMode : 0) | (UvSource != 0 ? TextureMovieCaps.UvSource : 0) | (CellLoop ? TextureMovieCaps.CellLoop : 0)
            | (CellScale != Vector2.One || CellOffset != default || CellRotation != 0 ? TextureMovieCaps.CellTransform : 0)
            | (LoopPeriod != Vector2.One || LoopOffset != default || LoopShift != 0 ? TextureMovieCaps.IntegralLoop : 0));

    public (int Index, float MixRate) GetCellIndexAndMixRate()
    {
        var film = TextureMovieAsset!;
        var (time, rate) = played ?? (Time, TimeRate);
        return AdjustToClip ? (LiveTextureMovieUtil.CalcCellIndex(film, rate), LiveTextureMovieUtil.CalcMixRate(film, rate))
            : (LiveTextureMovieUtil.CalcCellIndex(film, time, Speed, FrameOffset), LiveTextureMovieUtil.CalcMixRate(film, time, Speed));
    }

    public Matrix4x4 GetCellTransformMatrix() => LayerPlace.Of(CellOffset, CellRotation, CellScale, Vector2.Zero);

    public override LayerPicture GetPicture(Color light)
    {
        var film = TextureMovieAsset!;
        var (index, mixRate) = GetCellIndexAndMixRate();
        return new(film.Texture, light, BlendMode, UvSource, GetCellTransformMatrix())
        {
            Cell = LiveTextureMovieUtil.CalcCellUV(film, index), NextCell = LiveTextureMovieUtil.CalcCellUV(film, index + 1),
            MixRate = Mix2Frames ? mixRate : 0, Film = this,
        };
    }
}

/// <summary>A still picture that may lie anywhere on the screen.</summary>
public class UvAnimationSetting : LayerSetting
{
    [Authored] public Texture? Texture;
    [Authored] public Vector2 Position;
    [Authored] public float Rotation;
    /// <summary>Of the picture, in widths and heights of the screen.</summary>
    [Authored] public Vector2 Scale = Vector2.One;
    [Authored] public Vector2 Pivot;
    /// <summary>In a second.</summary>
    [Authored] public Vector2 Velocity;
    [Authored] public float AngularVelocity;
    /// <summary>It moves in so many steps a second; 0 is smooth.</summary>
    [Authored] public float Quantization;
    float time;

    public override bool HasContent => Texture != null;

    public override void Play(float time, float rate) => this.time = Quantization > 0 ? MathF.Floor(Quantization * time) / Quantization : time;

    public override Enum FindUnheeded(in SlotRules layer) => ~layer.PictureCaps &
        ((IsBlended() ? UvAnimationCaps.BlendMode : 0) | (UvSource != 0 ? UvAnimationCaps.UvSource : 0));

    public Vector2 CurrentPosition => Position + Velocity * time;

    public float CurrentRotation => Rotation + AngularVelocity * time;

    public Matrix4x4 GetTransformMatrix() => LayerPlace.Of(CurrentPosition, CurrentRotation, Scale, Pivot);

    public override LayerPicture GetPicture(Color light) => new(Texture, light, BlendMode, UvSource, GetTransformMatrix());
}

/// <summary>What a camera of the stage sees.</summary>
public sealed class CameraScreenSetting : LayerSetting
{
    public CameraScreenSetting() => BlendMode = ScreenBlendMode.Pma;

    /// <summary>0 is the stage's own camera, others are its sub cameras; -1 none.</summary>
    [Authored] public int CameraIndex = -1;
    [Authored] public Vector2 Position;
    [Authored] public float Rotation, Scale = 1;
    /// <summary>Width ÷ height of the screen that shows it.</summary>
    [Authored] public float TargetAspectRatio = 1;
    /// <summary>The picture of the stage's own camera is cut so that it follows a performer.</summary>
    [Authored] public bool IsTrackingEnabled = true;
    [Authored] public CameraScreenTrackingTarget TrackingTarget = CameraScreenTrackingTarget.Default;
    [Authored] public bool IsTracking2Enabled;
    [Authored] public CameraScreenTrackingTarget TrackingTarget2 = CameraScreenTrackingTarget.Default;
    /// <summary>How far place and size go along.</summary>
    [Authored] public float TrackingPositionBlendRate = 1, TrackingScaleBlendRate = 1;
    /// <summary>Where on the screen the performer is kept: (0, 0) is its middle, (0, 1) its upper edge.</summary>
    [Authored] public Vector2 TrackingTargetPosition;
    [Authored] public float TrackingTargetScale = .5f;

    /// <summary>The same picture by another camera, for a screen of another shape; this one stays as it is.</summary>
    public CameraScreenSetting With(int camera, float aspect)
    {
        var copy = (CameraScreenSetting)MemberwiseClone();
        (copy.CameraIndex, copy.TargetAspectRatio) = (camera, aspect);
        return copy;
    }

    public override bool HasContent => CameraIndex >= 0 && LiveCameraManager.HasInstance && CameraIndex <= LiveCameraManager.Instance.SubCameraCount;

    public override Enum FindUnheeded(in SlotRules layer) => ~layer.CameraCaps &
        ((IsBlended(ScreenBlendMode.Pma) ? CameraScreenCaps.BlendMode : 0) | (UvSource != 0 ? CameraScreenCaps.UvSource : 0));

    /// <summary>The whole picture of the stage's own camera; layers know more.</summary>
    public override LayerPicture GetPicture(Color light) =>
        new(LiveCameraManager.Instance.MainCameraEffect?.RenderTexture, light, BlendMode, UvSource, Matrix4x4.Identity);
}

/// <summary>A part of a performer's body that is followed, and how much it counts among several.</summary>
public sealed class CameraScreenTrackingTarget
{
    [Authored] public int CharacterIndex;
    [Authored] public CharacterBodyType BodyType;
    [Authored] public float Weight = 1;

    public static CameraScreenTrackingTarget Default => new();
}

static class LayerPlace
{
    /// <summary>From a place on the screen to one in the picture, which was sized, turned about a pivot and moved.</summary>
    public static Matrix4x4 Of(Vector2 position, float degrees, Vector2 scale, Vector2 pivot)
    {
        var (sin, cos) = MathF.SinCos(degrees * MathF.PI / 180);
        var turned = Matrix4x4.Identity;
        (turned.M11, turned.M21) = (cos / scale.X, sin / scale.X);
        (turned.M12, turned.M22) = (-sin / scale.Y, cos / scale.Y);
        return Move(-pivot - position) * turned * Move(pivot / scale);
    }

    /// <summary>How much of a picture's width and height is seen when it fills a screen; both shapes are width ÷ height.</summary>
    public static Vector2 Cut(float screen, float picture) => new(MathF.Min(screen / picture, 1), MathF.Min(picture / screen, 1));

    public static Matrix4x4 Move(Vector2 way) => Matrix4x4.CreateTranslation(way.X, way.Y, 0);

    public static Matrix4x4 Scale(float x, float y) => Matrix4x4.CreateScale(x, y, 1);

    /// <summary>From 0 to 1 across a cell to its place in the texture.</summary>
    public static Matrix4x4 OfCell(Vector4 cell) => Scale(cell.Z, cell.W) * Move(new(cell.X, cell.Y));
}
