namespace DALU2.Live;

/// <summary>Lets a motion say how far a prop shines from wherever it is seen, as a mirror does that catches the light.</summary>
[Runs(Late = LateOrder.RendererGroups)]
public sealed class CharacterSpecular : Component
{
    static readonly PropertyId IgnoreAngle = "_SpecularIgnoreAngle";

    /// <summary>The performer's place in the branch, and the prop's among his.</summary>
    [Authored] int _characterIndex, _motionPropIndex = -1;
    /// <summary>Its local x is the value.</summary>
    [Authored] Transform? _ignoreSpecularAngleRate;
    /// <summary>It belongs to a section of the song, otherwise to the whole show.</summary>
    [Authored] bool _isEnabledIfSPPActive;

    protected override void OnLateUpdate()
    {
        if (_ignoreSpecularAngleRate.Alive() is not { } rate || LiveTimelineManager.Instance.CurrentTimelineBranch is not { } branch) return;
        if (_isEnabledIfSPPActive != (branch.Type == TimelineBranch.TypeEnum.SPP)) return;
        if (branch.PropManager.GetPropView(_characterIndex, _motionPropIndex) is not { } prop) return;
        for (int i = 0; i < prop.Renderers.Count; i++)
            for (int slot = 0; slot < prop.Renderers[i].Materials.Length; slot++)
                prop.Renderers[i].SlotValues(slot).Set(IgnoreAngle, rate.LocalPosition.X);
    }
}
