/*
 * Edits the XML of a look as plain text, so that comments and layout survive. Save puts each named
 * float member of the look into the text and writes the file only if the text has changed.
 */
using System.Globalization;
using System.Text.RegularExpressions;
using Content;
using DALU2.Live;
using Engine;

namespace Gallery;

/// <summary>Writes numbers of looks into their texts, and leaves everything else there as it is.</summary>
static class LookText
{
    static string FileOf(string name) => Repository.PathOf($"content/views/Live/Looks/{name}.xml");

    /// <returns>Whether there was anything new.</returns>
    public static bool Save(string name, StageLook look, IEnumerable<string> numbers)
    {
        string before = File.ReadAllText(FileOf(name)), text = before;
        foreach (string number in numbers)
        {
            var member = AuthoredMember.Find(typeof(StageLook), number)!;
            string value = ((float)member.Get(look)!).ToString("0.###", CultureInfo.InvariantCulture);
            // The word boundary keeps a name from matching the tail of a longer one, as Strength
            // would in KeyStrength.
            var written = Regex.Match(text, $"\\b{number}=\"([^\"]*)\"");
            if (written.Success) text = text.Remove(written.Groups[1].Index, written.Groups[1].Length).Insert(written.Groups[1].Index, value);
            else if ((float)member.Get(look)! != (float)member.Get(Usual)!) text = text.Replace("<StageLook", $"<StageLook {number}=\"{value}\"");
        }
        if (text == before) return false;
        File.WriteAllText(FileOf(name), text);
        return true;
    }

    static readonly StageLook Usual = new();
}
