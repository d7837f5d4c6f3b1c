namespace Tavit;

/// <summary>A character's constraints as a document.</summary>
public sealed class ConstraintControllerSerializer() : RigDocument(IdentifierToken, SupportedVersion)
{
    public const string IdentifierToken = "HM_Constraints";
    public const int SupportedVersion = 1;

    [Authored] public TavitPointConstraint?[] pointConstraints = [];
    [Authored] public TavitOrientConstraint?[] orientConstraints = [];
    [Authored] public TavitAimConstraint?[] aimConstraints = [];

    public static ConstraintControllerSerializer CreateFromController(ConstraintController controller) => new()
    {
        pointConstraints = controller.pointConstraints ?? [], orientConstraints = controller.orientConstraints ?? [],
        aimConstraints = controller.aimConstraints ?? [],
    };

    /// <summary>For a character who may have had none.</summary>
    public ConstraintController? BuildController(SceneObject rootObject)
    {
        var controller = rootObject.GetOrAdd<ConstraintController>();
        if (!RebuildController(controller)) return null;
        rootObject.Get<CharaAnimator>()?.CacheComponents();
        return controller;
    }

    /// <summary>Takes the place of the character's constraints. One that lacks a bone is reported and left out.</summary>
    /// <returns>False when all of them lack bones: then nothing changes.</returns>
    public bool RebuildController(ConstraintController controller)
    {
        ITavitConstraint?[] all = [.. pointConstraints, .. orientConstraints, .. aimConstraints];
        if (all.Length > 0 && !all.Any(constraint => constraint is { IsValid: true })) return false;
        (controller.pointConstraints, controller.orientConstraints, controller.aimConstraints) = (pointConstraints, orientConstraints, aimConstraints);
        controller.InitializeConstraints(forceReinitialize: true);
        return true;
    }
}
