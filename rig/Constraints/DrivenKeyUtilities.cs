using Engine;

namespace Tavit.DrivenKeyControllerExtensions;

public static class DrivenKeyUtilities
{
    /// <summary>Both bones are there and both channels are named.</summary>
    public static bool IsValid(DrivenKey? key) => key != null
        && key.driver.Alive() != null && key.driverAttribute != DrivenKey.DrivenAttribute.None
        && key.driven.Alive() != null && key.drivenAttribute != DrivenKey.DrivenAttribute.None;
}
