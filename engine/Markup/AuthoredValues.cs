using System.Collections;

namespace Engine;

/// <summary>What the authored members of something said at one moment, and those of the plain data that belongs to it.</summary>
sealed class AuthoredValues
{
    readonly object owner;
    readonly (AuthoredMember Member, object? Value)[] members;
    readonly List<AuthoredValues> parts = [];
    readonly List<(IList List, object?[] Items)> lists = [];

    public AuthoredValues(object owner)
    {
        this.owner = owner;
        // Whether a component is switched on belongs to its scene.
        members = [.. AuthoredMember.Of(owner.GetType())
            .Where(member => member.Name != nameof(Component.Enabled)).Select(member => (member, member.Get(owner)))];
        foreach (var (_, value) in members)
        {
            if (value is IList list) lists.Add((list, [.. list.Cast<object?>()]));
            else if (value is not (null or string or ValueType or IMortal or DataAsset) && AuthoredMember.Of(value.GetType()).Length > 0) parts.Add(new(value));
        }
    }

    public void GiveBack()
    {
        foreach (var (list, items) in lists) Fill(list, items);
        foreach (var part in parts) part.GiveBack();
        foreach (var (member, value) in members) member.Set(owner, value);
    }

    static void Fill(IList list, object?[] items)
    {
        if (!list.IsFixedSize) list.Clear();
        for (int i = 0; i < items.Length; i++)
            if (list.IsFixedSize) list[i] = items[i];
            else list.Add(items[i]);
    }
}
