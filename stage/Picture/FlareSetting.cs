namespace DALU2.Live;

/// <summary>A soft shape of colour in the picture, lying between two depths of the stage.</summary>
public sealed class FlareSetting
{
    /// <summary>Metres from the camera at which it begins, and over which it grows.</summary>
    [Authored] public float Depth, Range;
    /// <summary>Its middle; 0 to 1 across a picture of 16:9, from the lower left.</summary>
    [Authored] public float PositionX = .5f, PositionY = .5f;
    [Authored] public float DistortionX, DistortionY;
    /// <summary>Degrees.</summary>
    [Authored] public float Rotation;
    [Authored] public float Scale = 1, BlendRate = 1;
    [Authored] public bool UseSecondColor;
    [Authored] public Color Color1 = Color.White, Color2 = Color.White;

    public FlareSetting Copy() => (FlareSetting)MemberwiseClone();
}

/// <summary>Haze that grows thicker in one direction, perhaps only between some walls.</summary>
public sealed class HeightFogSettingType
{
    /// <summary>Turns about y (× 180°) and x (× 90°); straight up when (0, -1).</summary>
    [Authored] public Vector2 Direction = new(0, -1);
    [Authored] public Vector3 Origin;
    [Authored] public float Spread = .5f, Intensity = 1, BlendRate = 1;
    [Authored] public Color Color = Color.White;
    [Authored] public bool Boundary1Enabled, Boundary2Enabled;
    [Authored] public HeightFogBoundary Boundary1 = new() { Axis = AxisType.Z }, Boundary2 = new() { Axis = AxisType.X };

    public int BoundaryCount => (Boundary1Enabled ? 1 : 0) + (Boundary2Enabled ? 1 : 0);
}

public enum AxisType { X = 0, Y = 1, Z = 2 }

/// <summary>Two parallel walls that hold the haze.</summary>
public sealed class HeightFogBoundary
{
    [Authored] public AxisType Axis;
    [Authored] public Vector2 Direction;
    [Authored] public float Min = -5, Max = 5;
}
