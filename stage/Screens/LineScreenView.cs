namespace DALU2.Live;

/// <summary>Strips of lamps that run through the stage. Each layer lies along one of their texture coordinates, or is thrown on.</summary>
public sealed class LineScreenView : LayeredScreenView
{
    static readonly SlotRules Ground = new(SlotCells.Repeated, SlotBlending.Number, Premultiplied.ForPma) { HasUvSource = true },
        Over = new(SlotCells.Repeated, SlotBlending.Number, Premultiplied.Always) { HasUvSource = true };

    [Authored] InstancedMaterialRendererGroup _rendererGroup = null!;
    /// <summary>One for each layer.</summary>
    [Authored] Camera? _projectionCamera1, _projectionCamera2, _projectionCamera3;

    Camera?[] projectors = [];

    protected override SlotRules[] Slots { get; } = [Ground, Over, Over];

    protected override ScreenColors Colors => base.Colors.OnGlass;

    protected override void OnCreated() => projectors = [_projectionCamera1, _projectionCamera2, _projectionCamera3];

    protected override void OnLateUpdate()
    {
        ShowLayers(_rendererGroup, projectors);
        Colors.WriteTo(_rendererGroup);
    }
}
