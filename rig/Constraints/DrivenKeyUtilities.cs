using DrivenAttribute = Tavit.DrivenKey.DrivenAttribute;

namespace Tavit.DrivenKeyControllerExtensions;

/// <summary>Reads and writes single channels of bones, and edits a character's keys by posing him.</summary>
public static class DrivenKeyUtilities
{
    /// <summary>Keys nearer to each other are one.</summary>
    const float SameTime = 1e-4f;

    /// <summary>Both bones are there and both channels are named.</summary>
    public static bool IsValid(DrivenKey? key) => key != null
        && key.driver.Alive() != null && key.driverAttribute != DrivenAttribute.None
        && key.driven.Alive() != null && key.drivenAttribute != DrivenAttribute.None;

    public static DrivenKey? FindDrivenKey(this DrivenKeyController controller, Transform driver, DrivenAttribute driverAttribute,
        Transform driven, DrivenAttribute drivenAttribute) =>
        Array.Find(controller.drivenKeys ?? [], key => key.IsMatch(driver, driverAttribute, driven, drivenAttribute));

    /// <summary>Whenever the driver is as now, the driven bone will be as now.</summary>
    public static DrivenKey SetDrivenKey(this DrivenKeyController controller, Transform driver, DrivenAttribute driverAttribute,
        Transform driven, DrivenAttribute drivenAttribute)
    {
        var key = controller.FindDrivenKey(driver, driverAttribute, driven, drivenAttribute);
        if (key == null)
        {
            key = new() { driver = driver, driverAttribute = driverAttribute, driven = driven, drivenAttribute = drivenAttribute };
            controller.drivenKeys = [.. controller.drivenKeys ?? [], key];
        }
        var keys = new List<CurveKey> { new(GetAttributeValue(driver, driverAttribute), GetAttributeValue(driven, drivenAttribute)) };
        foreach (var old in key.animationCurve == null ? [] : key.animationCurve.Keys)
            if (!keys.Exists(other => MathF.Abs(other.Time - old.Time) < SameTime)) keys.Add(old);
        key.animationCurve = new(keys);
        key.Initialize();
        return key;
    }

    public static bool RemoveDrivenKey(this DrivenKeyController controller, Transform driver, DrivenAttribute driverAttribute,
        Transform driven, DrivenAttribute drivenAttribute)
    {
        int before = controller.drivenKeys?.Length ?? 0;
        controller.drivenKeys = [.. (controller.drivenKeys ?? []).Where(key => !key.IsMatch(driver, driverAttribute, driven, drivenAttribute))];
        return controller.drivenKeys.Length < before;
    }

    /// <summary>Angles from −180 to 180.</summary>
    public static float GetAttributeValue(Transform? bone, DrivenAttribute attribute)
    {
        if (bone == null) return 0;
        int channel = Channel(attribute, out int part);
        return channel switch
        {
            0 => bone.LocalPosition[part],
            1 => DrivenKey.ClampDegrees(bone.LocalAngles[part]),
            2 => bone.LocalScale[part],
            _ => 0,
        };
    }

    public static void SetAttributeValue(Transform? bone, DrivenAttribute attribute, float value)
    {
        if (bone == null) return;
        switch (Channel(attribute, out int part))
        {
            case 0: bone.LocalPosition = With(bone.LocalPosition); break;
            case 1: bone.LocalAngles = With(bone.LocalAngles); break;
            case 2: bone.LocalScale = With(bone.LocalScale); break;
        }

        Vector3 With(Vector3 whole)
        {
            whole[part] = value;
            return whole;
        }
    }

    /// <returns>0 for positions, 1 for angles, 2 for scales, else -1.</returns>
    static int Channel(DrivenAttribute attribute, out int part)
    {
        bool isChannel = attribute is > DrivenAttribute.None and < DrivenAttribute.AttributeCount;
        int number = isChannel ? attribute - DrivenAttribute.TranslateX : 0;
        part = number % 3;
        return isChannel ? number / 3 : -1;
    }
}
