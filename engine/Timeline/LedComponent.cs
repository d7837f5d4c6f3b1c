namespace Engine;

/// <summary>
/// Something that timelines lead for a while. Afterwards it rests: its authored values are again what they were before, except whether it is
/// switched on.
/// </summary>
public abstract class LedComponent : Component
{
    (AuthoredMember Member, object? Value)[] made = [];

    /// <summary>What it is like now is what it rests as. This happens by itself when it is created.</summary>
    public void Remember() => made =
        [.. AuthoredMember.Of(GetType()).Where(member => member.Name != nameof(Enabled)).Select(member => (member, ObjectCopier.Copy(member.Get(this))))];

    /// <summary>No timeline leads it any more.</summary>
    public virtual void Rest()
    {
        foreach (var (member, value) in made) member.Set(this, ObjectCopier.Copy(value));
    }
}
