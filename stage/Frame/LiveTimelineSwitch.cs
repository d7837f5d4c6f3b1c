namespace DALU2;

/// <summary>Says to which branch of the show an object belongs.</summary>
public sealed class LiveTimelineSwitch : Component
{
    [Authored] public string targetTimelineBranchName = "";
}
