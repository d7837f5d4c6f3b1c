using Engine;

namespace DALU2.Live;

/// <summary>Strips of lamps that run through the stage. Each layer lies along one of their texture coordinates, or is thrown on.</summary>
public sealed class LineScreenView : LayeredScreenView
{
    static readonly SlotRules Ground = new(SlotCells.Repeated, SlotBlending.Number, Premultiplied.Never) { HasUvSource = true },
        Over = new(SlotCells.Repeated, SlotBlending.Number, Premultiplied.Always) { HasUvSource = true };

    [Authored] InstancedMaterialRendererGroup _rendererGroup = null!;
    /// <summary>One for each layer.</summary>
    [Authored] Camera? _projectionCamera1, _projectionCamera2, _projectionCamera3;

    protected override void OnLateUpdate()
    {
        Show(_rendererGroup, 1, in Ground, _projectionCamera1);
        Show(_rendererGroup, 2, in Over, _projectionCamera2);
        Show(_rendererGroup, 3, in Over, _projectionCamera3);
        ShowColor(_rendererGroup);
    }
}
