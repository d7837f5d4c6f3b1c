namespace Tavit;

/// <summary>Places its object after others, every frame, when the animation stands. Springs of the same frame see the result.</summary>
[Runs(Late = LateOrder.Performers)]
public abstract class Follower : Component
{
    protected override void OnLateUpdate() => Apply();

    public abstract void Apply();
}
