namespace DaluFramework;

/// <summary>Gives an interface layer its place in the order of <see cref="LayerDepth"/>.</summary>
public sealed class UICamera : Component
{
    [Authored] LayerDepth _depth = LayerDepth.UIContentsMain;

    public InterfaceLayer Layer => Object.GetOrAdd<InterfaceLayer>();

    public LayerDepth Depth
    {
        get => _depth;
        set
        {
            _depth = value;
            Layer.Depth = (int)value * .1f;
        }
    }

    protected override void OnCreated() => Depth = _depth;
}
