using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>
/// A value on its way. It can be awaited: the wait ends when the tween is complete and also when it is killed, at once when that has
/// happened already.
/// </summary>
public sealed class Tween : INotifyCompletion
{
    static readonly List<Tween> Running = [];
    readonly IMortal? owner;
    readonly Action<float> apply;
    readonly float seconds;
    readonly Ease ease;
    float passed;
    Action? ended;

    Tween(IMortal? owner, float seconds, Ease ease, Action<float> apply) =>
        (this.owner, this.seconds, this.ease, this.apply) = (owner, seconds, ease, apply);

    public bool IsActive { get; private set; } = true;

    /// <summary>Raised when the goal was reached, not when the tween was killed.</summary>
    public event Action? Completed;

    /// <summary>Starts a movement; the first value is applied in the next frame.</summary>
    /// <param name="owner">The tween dies with it.</param>
    /// <param name="apply">Gets the share of the way, 0 to 1 (beyond 1 while overshooting).</param>
    public static Tween Run(IMortal? owner, float seconds, Ease ease, Action<float> apply)
    {
        var tween = new Tween(owner, seconds, ease, apply);
        Running.Add(tween);
        return tween;
    }

    public static Tween Run(IMortal? owner, float from, float to, float seconds, Ease ease, Action<float> apply) =>
        Run(owner, seconds, ease, share => apply(from + (to - from) * share));

    /// <summary>Stops where it is, or at its goal.</summary>
    public void Kill(bool complete = false)
    {
        if (!IsActive) return;
        if (complete) Apply(1);
        End(complete);
    }

    internal static void Advance()
    {
        bool anyEnded = false;
        for (int i = 0, count = Running.Count; i < count; i++)
        {
            Running[i].Move();
            anyEnded |= !Running[i].IsActive;
        }
        if (anyEnded) Running.RemoveAll(static t => !t.IsActive);
    }

    void Move()
    {
        if (!IsActive) return;
        if (owner is { IsAlive: false })
        {
            End(complete: false);
            return;
        }
        passed += Time.Delta;
        bool done = passed >= seconds;
        Apply(done ? 1 : ease.At(passed / seconds));
        if (done && IsActive) End(complete: true);
    }

    void Apply(float share)
    {
        try
        {
            apply(share);
        }
        catch (Exception e)
        {
            Log.Error("A tween failed.", e);
            End(complete: false);
        }
    }

    void End(bool complete)
    {
        if (!IsActive) return;
        IsActive = false;
        if (complete) Completed?.Invoke();
        ended?.Invoke();
    }

    public Tween GetAwaiter() => this;

    public bool IsCompleted => !IsActive;

    public void OnCompleted(Action continuation) => ended += continuation;

    public void GetResult() { }
}
