namespace DALU2.Live.ColorV2;

/// <summary>A colour of the stage's light, which follows every song.</summary>
public enum StageColorKind { Instructor = 0, Show = 1, Second = 2, Lamps = 3 }

static class StageColors
{
    public static Color Now(this StageColorKind kind) => kind switch
    {
        StageColorKind.Show => StageLight.Current.Show,
        StageColorKind.Second => StageLight.Current.Second,
        StageColorKind.Lamps => StageLight.Current.Lamps,
        _ => StageLight.Current.Instructor,
    };
}

/// <summary>Lamps that are multiplied by the instructor's colour stay his in every show.</summary>
public sealed class StageColor : ColorBehaviour
{
    [Authored] StageColorKind _kind;

    public override Color GetGammaColor() => _kind.Now();
}

/// <summary>The same for things with an older colour view.</summary>
public sealed class StageColorView : LiveColorView
{
    [Authored] StageColorKind _kind = StageColorKind.Show;

    public override Color Color
    {
        get => _kind.Now();
        set { }
    }
}
