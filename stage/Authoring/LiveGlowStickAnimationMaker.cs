namespace DALU2.Live;

/// <summary>Keeps the swing that an author is trying out on the stage. Shows have their own: while one plays, this object rests.</summary>
public sealed class LiveGlowStickAnimationMaker : Component
{
    [Authored] public LiveGlowStickAnimation Animation = new();

    protected override void OnStarted() => Object.Active = false;
}
