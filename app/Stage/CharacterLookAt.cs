using DALU2.Live.Character;
using Engine;

namespace Vemlo;

/// <summary>Lets tall instructors lower their head a little to the camera, and small ones lift it.</summary>
public sealed class CharacterLookAt : Component, ICharacterLookAt
{
    /// <summary>At this size he looks straight ahead.</summary>
    public float TargetScale { get; set; } = 1;

    /// <summary>Degrees for each tenth of difference.</summary>
    public float HeadAngleIfSmaller { get; set; } = 15;

    public float HeadAngleIfLarger { get; set; } = 10;

    public bool IsEnabled { get; set; }

    public void Apply()
    {
        if (!IsEnabled || LiveCharacterManager.Instance.GetCharacterView(0) is not { } view) return;
        view.LookAtSolver.Resolve(CharacterLookAtSolver.AngleBySize(view.CurrentBodyScale, TargetScale, HeadAngleIfLarger, HeadAngleIfSmaller));
    }

    public void Reset() => LiveCharacterManager.Instance.GetCharacterView(0)?.LookAtSolver.ResetJoints();

    protected override void OnEnabled() => LiveCharacterManager.Instance.CharacterLookAts.Add(this);

    protected override void OnDisabled()
    {
        if (LiveCharacterManager.HasInstance) LiveCharacterManager.Instance.CharacterLookAts.Remove(this);
    }
}
