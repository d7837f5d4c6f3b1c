namespace DALU2.Live;

/// <summary>Something on the stage that gives a number.</summary>
public abstract class FloatBehaviour : TimelineTarget
{
    public abstract float Get();
}

/// <summary>A number that timelines set.</summary>
public class FloatState : FloatBehaviour
{
    [Authored] float _value;

    public override float Get() => _value;

    public virtual void Set(float value) => _value = value;
}
