namespace Engine;

/// <summary>Something that a timeline says at a time, and that a <see cref="SignalReceiver"/> answers.</summary>
public sealed class Signal(string name = "")
{
    public string Name { get; } = name;

    public override string ToString() => Name;
}

/// <summary>Fires its signals while the timeline plays: never for a jump, and once only when the clock is corrected a little.</summary>
public sealed class SignalTrack : Track<SignalReceiver>
{
    readonly List<(double Time, Signal Signal)> signals = [];

    public override double End => signals.Select(s => s.Time).Append(0).Max();

    public void AddSignal(double time, Signal signal)
    {
        int place = signals.FindIndex(s => s.Time > time);
        signals.Insert(place < 0 ? signals.Count : place, (time, signal));
    }

    internal void Fire(double after, double upTo, SignalReceiver? receiver)
    {
        if (receiver == null) return;
        for (int i = 0; i < signals.Count; i++)
            if (signals[i].Time > after && signals[i].Time <= upTo) receiver.Receive(signals[i].Signal);
    }
}

/// <summary>Answers the signals of the timelines that are bound to it.</summary>
public sealed class SignalReceiver : Component
{
    readonly Dictionary<Signal, Action> reactions = [];

    public void Add(Signal signal, Action reaction) => reactions[signal] = reaction;

    public void Clear() => reactions.Clear();

    internal void Receive(Signal signal)
    {
        if (!reactions.TryGetValue(signal, out var reaction)) return;
        try
        {
            reaction();
        }
        catch (Exception e)
        {
            Log.Error($"{this} failed at the signal \"{signal}\".", e);
        }
    }
}
