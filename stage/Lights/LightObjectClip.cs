/*
 * Hands the clip itself to the animated target, whose groups call ApplyLightObject back for each
 * lamp with its number, the count and its mirroring.
 */
namespace DALU2.Live.LightObject;

public abstract class LightObjectTrack(string clipName) : Track<LightObjectAnimationTarget>(clipName);

/// <summary>Runs through values for each lamp.</summary>
public abstract class LightObjectClip : AnimatedClip<LightObjectAnimationTarget>, ILightObjectApplicable
{
    protected sealed override void Animate(LightObjectAnimationTarget target) => target.Apply(this);

    public abstract void ApplyLightObject(LightObjectView view, int index, int count, bool flip);
}
