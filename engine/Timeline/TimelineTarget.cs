namespace Engine;

/// <summary>Something that timelines lead for a while. Afterwards it rests: its authored values are again what they were before.</summary>
public abstract class TimelineTarget : Component
{
    AuthoredValues? made;

    /// <summary>What it is like now is what it rests as. This happens by itself when it is created.</summary>
    public void Remember() => made = new(this);

    /// <summary>No timeline leads it any more.</summary>
    public virtual void Rest() => made?.GiveBack();
}
