using System.Globalization;

namespace Engine;

/// <summary>How a stretch of text looks where it differs from the rest.</summary>
/// <param name="Size">In units; 0 for the text's own.</param>
/// <param name="Weight">100 to 900; 0 for the text's own.</param>
readonly record struct TextStyle(string? Paint = null, float Size = 0, int Weight = 0);

/// <summary>
/// Separates a text from its tags: &lt;color=coral&gt;, &lt;size=18&gt;, &lt;weight=900&gt;, each closed by its name with "/". Texts appear
/// character by character, so they may end anywhere: in a tag, before its closing one, in the middle of a surrogate pair.
/// </summary>
sealed class TextMarkup
{
    static readonly string[] Names = ["color", "size", "weight"];
    readonly List<(string Name, TextStyle Before)> open = [];

    /// <summary>What is shown, without tags and without halves of characters.</summary>
    public readonly List<char> Characters = [];

    /// <summary>For each shown character its place in the text as it was given.</summary>
    public readonly List<int> Places = [];

    public readonly List<TextStyle> Styles = [];

    public void Read(string text, bool hasTags)
    {
        Characters.Clear();
        Places.Clear();
        Styles.Clear();
        open.Clear();
        var style = default(TextStyle);
        for (int i = 0; i < text.Length; i++)
        {
            char c = text[i];
            if (hasTags && c == '<' && ReadTag(text, i, ref style) is > 0 and var length)
            {
                i += length - 1;
                continue;
            }
            if (c == '\r') continue;
            if (char.IsSurrogate(c))
            {
                if (!char.IsHighSurrogate(c) || i + 1 == text.Length || !char.IsLowSurrogate(text[i + 1])) continue;
                Add(c, i++, style);
                c = text[i];
            }
            Add(c, i, style);
        }
    }

    void Add(char c, int place, TextStyle style)
    {
        Characters.Add(c);
        Places.Add(place);
        Styles.Add(style);
    }

    /// <returns>The tag's length; 0 when the "&lt;" is only a character.</returns>
    int ReadTag(string text, int start, ref TextStyle style)
    {
        int end = text.IndexOf('>', start);
        var inside = end < 0 ? text.AsSpan(start + 1) : text.AsSpan(start + 1, end - start - 1);
        bool closes = inside.StartsWith("/");
        if (closes) inside = inside[1..];
        int equals = inside.IndexOf('=');
        var name = equals < 0 ? inside : inside[..equals];
        foreach (string known in Names)
        {
            if (end < 0)
            {
                // The text was cut within the tag: nothing of it is shown yet.
                if (equals < 0 ? known.AsSpan().StartsWith(name) : name.SequenceEqual(known)) return text.Length - start;
            }
            else if (name.SequenceEqual(known) && closes == equals < 0)
            {
                if (closes) Close(known, ref style); else if (!Open(known, inside[(equals + 1)..], ref style)) return 0;
                return end - start + 1;
            }
        }
        return 0;
    }

    bool Open(string name, ReadOnlySpan<char> value, ref TextStyle style)
    {
        var next = style;
        if (name == "color") next = style with { Paint = value.ToString() };
        else if (!float.TryParse(value, NumberStyles.Float, CultureInfo.InvariantCulture, out float number)) return false;
        else next = name == "size" ? style with { Size = number } : style with { Weight = (int)number };
        open.Add((name, style));
        style = next;
        return true;
    }

    void Close(string name, ref TextStyle style)
    {
        int last = open.FindLastIndex(o => o.Name == name);
        if (last < 0) return;
        style = open[last].Before;
        open.RemoveRange(last, open.Count - last);
    }
}
