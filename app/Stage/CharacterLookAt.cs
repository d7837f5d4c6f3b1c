using DALU2.Live.Character;

namespace Vemlo;

/// <summary>Lets tall instructors lower their head a little to the camera, and small ones lift it.</summary>
public sealed class CharacterLookAt : Component, ICharacterLookAt
{
    [Authored] int _characterIndex;

    /// <summary>At this size he looks straight ahead.</summary>
    public float TargetScale { get; set; } = 1;

    /// <summary>Degrees for each tenth of difference.</summary>
    public float HeadAngleIfSmaller { get; set; } = 15;

    public float HeadAngleIfLarger { get; set; } = 10;

    /// <summary>The share of the angle by which the head really turns.</summary>
    public float Weight { get; set; } = 1;

    public bool IsEnabled { get; set; }

    CharacterView? View => LiveTimelineManager.Instance.CurrentTimelineBranch?.CharacterManager.GetCharacterView(_characterIndex);

    public void Apply()
    {
        if (!IsEnabled || View is not { } view) return;
        float angle = CharacterLookAtSolver.AngleBySize(view.CurrentBodyScale, TargetScale, HeadAngleIfLarger, HeadAngleIfSmaller);
        view.LookAtSolver.Resolve(angle * Math.Clamp(Weight, 0, 1));
    }

    public void Reset() => View?.LookAtSolver.ResetJoints();

    protected override void OnEnabled() => LiveCharacterManager.Instance.CharacterLookAts.Add(this);

    protected override void OnDisabled()
    {
        if (LiveCharacterManager.HasInstance) LiveCharacterManager.Instance.CharacterLookAts.Remove(this);
    }
}
