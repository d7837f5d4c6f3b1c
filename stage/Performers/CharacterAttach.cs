namespace DALU2.Live.Character;

/// <summary>
/// Takes something along with performers of any size: motions move it for the usual size, and it keeps its place between them.
/// </summary>
[Runs(Late = LateOrder.CameraFollowers)]
public sealed class CharacterAttach : Component
{
    public enum UpdateMethod
    {
        PerFrame = 0,
        /// <summary>For what the animation moves in the same frame.</summary>
        AfterAnimation = 1,
    }

    public sealed class CharacterData
    {
        /// <summary>What his size counts from.</summary>
        [Authored] public Transform BasePosition = null!;
        /// <summary>Its local x is his share.</summary>
        [Authored] public Transform Weight = null!;
        /// <summary>His place in the branch.</summary>
        [Authored] public int CharacterIndex;
    }

    [Authored] List<CharacterData> _characterDatas = [];
    [Authored] Transform _movement = null!;
    [Authored] Transform _target = null!;
    [Authored] UpdateMethod _updateMethod;

    public bool IsEnabled { get; set; }

    protected override void OnUpdate()
    {
        if (_updateMethod == UpdateMethod.PerFrame) Apply();
    }

    protected override void OnLateUpdate()
    {
        if (_updateMethod == UpdateMethod.AfterAnimation) Apply();
    }

    public void Apply()
    {
        if (!IsEnabled || !LiveApplication.Initialized) return;
        var performers = LiveTimelineManager.Instance.CurrentTimelineBranch!.CharacterManager;
        var place = Vector3.Zero;
        foreach (var data in _characterDatas)
        {
            float scale = performers.GetCharacterView(data.CharacterIndex)?.CurrentBodyScale ?? 1;
            place += data.Weight.LocalPosition.X * Vector3.Lerp(data.BasePosition.Position, _movement.Position, scale);
        }
        _target.Position = place;
    }
}
