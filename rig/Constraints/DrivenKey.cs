namespace Tavit;

/// <summary>One channel of a bone follows a channel of another through a curve.</summary>
public sealed class DrivenKey
{
    /// <summary>Local positions, angles in degrees, scales. The numbers stand in files.</summary>
    public enum DrivenAttribute
    {
        None, TranslateX, TranslateY, TranslateZ, RotateX, RotateY, RotateZ, ScaleX, ScaleY, ScaleZ,
        AttributeCount,
    }

    [Authored] public Transform? driver;
    [Authored] public DrivenAttribute driverAttribute;
    [Authored] public Transform? driven;
    [Authored] public DrivenAttribute drivenAttribute;
    /// <summary>Time is the driver's value.</summary>
    [Authored] public Curve? animationCurve;

    float curveStart, curveEnd;

    public bool IsInitialized { get; private set; }

    /// <summary>Call it again after changing anything.</summary>
    public void Initialize()
    {
        if (animationCurve is { Keys.Length: > 0 } curve) (curveStart, curveEnd) = (curve.Keys[0].Time, curve.Keys[^1].Time);
        Check(driverAttribute, nameof(driverAttribute));
        Check(drivenAttribute, nameof(drivenAttribute));
        IsInitialized = true;

        static void Check(DrivenAttribute attribute, string side)
        {
            if (attribute is < DrivenAttribute.None or >= DrivenAttribute.AttributeCount) Log.Error($"{side}が無効です: {attribute}");
        }
    }

    public void Apply()
    {
        if (!IsInitialized || animationCurve == null) return;
        float value = Math.Clamp(DrivenKeyUtilities.GetAttributeValue(driver, driverAttribute), curveStart, curveEnd);
        DrivenKeyUtilities.SetAttributeValue(driven, drivenAttribute, animationCurve.Evaluate(value));
    }

    /// <summary>From −180 to 180.</summary>
    public static float ClampDegrees(float degrees)
    {
        while (degrees > 180) degrees -= 360;
        while (degrees < -180) degrees += 360;
        return degrees;
    }

    public static List<DrivenAttribute> GetEffectiveAttributes() =>
        [.. Enum.GetValues<DrivenAttribute>().Where(a => a is not (DrivenAttribute.None or DrivenAttribute.AttributeCount))];

    /// <summary>Letter case doesn't count; no match gives None and false.</summary>
    public static bool TryParseAttribute(string? sourceString, out DrivenAttribute attribute)
    {
        int index = Array.FindIndex(Enum.GetNames<DrivenAttribute>(), name => name.Equals(sourceString, StringComparison.OrdinalIgnoreCase));
        bool isFound = index is >= 0 and < (int)DrivenAttribute.AttributeCount;
        attribute = isFound ? (DrivenAttribute)index : DrivenAttribute.None;
        return isFound;
    }

    public bool IsMatch(Transform? otherDriver, DrivenAttribute otherDriverAttribute, Transform? otherDriven, DrivenAttribute otherDrivenAttribute) =>
        driver == otherDriver && driverAttribute == otherDriverAttribute && driven == otherDriven && drivenAttribute == otherDrivenAttribute;

    public bool IsMatch(DrivenKey otherKey) => IsMatch(otherKey.driver, otherKey.driverAttribute, otherKey.driven, otherKey.drivenAttribute);

    public override string ToString() => $"Driver: {driver} {driverAttribute} Driven: {driven} {drivenAttribute}";
}

/// <summary>A character's driven keys. They run in their order: one that reads what a later key writes is a frame behind.</summary>
public sealed class DrivenKeyController : Component
{
    [Authored] public DrivenKey[]? drivenKeys;

    protected override void OnStarted() => InitializeKeys();

    public void InitializeKeys()
    {
        foreach (var key in drivenKeys ?? []) key.Initialize();
    }

    public void Apply()
    {
        foreach (var key in drivenKeys ?? []) key.Apply();
    }
}
