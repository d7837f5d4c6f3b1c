/*
 * Changes single attributes by text replacement rather than through an XML writer, which would
 * touch the layout. Save reads a look's file, lets Write put in the numbers and stores only a
 * changed text.
 */
using System.Globalization;
using System.Text.RegularExpressions;
using DALU2.Live;

namespace Content.Stage;

/// <summary>Writes numbers of looks into their texts, and leaves everything else there as it is.</summary>
static class LookText
{
    static readonly StageLook Usual = new();

    /// <returns>Whether there was anything new.</returns>
    public static bool Save(string name, StageLook look, IEnumerable<string> numbers)
    {
        string file = Repository.PathOf($"content/views/Live/Looks/{name}.xml"), before = File.ReadAllText(file), text = Write(before, look, numbers);
        if (text == before) return false;
        File.WriteAllText(file, text);
        return true;
    }

    public static string Write(string text, StageLook look, IEnumerable<string> numbers)
    {
        foreach (string name in numbers)
        {
            // Each name must be a float member of StageLook, or this throws.
            var member = AuthoredMember.Find(typeof(StageLook), name)!;
            float number = (float)member.Get(look)!;
            string written = string.Create(CultureInfo.InvariantCulture, $"{name}=\"{number:0.###}\"");
            var known = new Regex($"\\b{name}=\"[^\"]*\"");
            // A number already in the text is replaced even by its usual value; a missing one is
            // added only if it differs from that.
            if (known.IsMatch(text)) text = known.Replace(text, written);
            else if (number != (float)member.Get(Usual)!) text = text.Replace("<StageLook", $"<StageLook {written}");
        }
        return text;
    }
}
