namespace Tavit.ConstraintControllerExtensions;

public static class ConstraintUtilities
{
    public static int GetTotalConstraintCount(this ConstraintController? controller) => GetAllConstraints(controller).Count;

    /// <summary>Points, orients, aims; empty places are left out.</summary>
    public static List<ITavitConstraint> GetAllConstraints(this ConstraintController? controller) => controller == null ? [] :
    [
        .. (controller.pointConstraints ?? []).OfType<ITavitConstraint>(),
        .. (controller.orientConstraints ?? []).OfType<ITavitConstraint>(),
        .. (controller.aimConstraints ?? []).OfType<ITavitConstraint>(),
    ];
}
