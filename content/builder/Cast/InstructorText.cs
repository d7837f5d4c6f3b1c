/*
 * Fills an Instructor from text by reflection, so the property names of the design records are the
 * vocabulary of the file. Read takes the lines in order: Section picks the object that the first
 * word means, Fill walks the remaining words, and Value converts each one to the type of its
 * property. Mistakes in the words travel up as FormatException, and Read adds file and line to
 * them. With goes the other way and changes one number in the text itself.
 */
using System.Globalization;
using System.Reflection;
using System.Text.RegularExpressions;

namespace Content.Cast;

/// <summary>
/// Reads an instructor's file. Each line begins with what it is about (man, build, face, hair, outfit, kit) and goes on with names and
/// values; a name without a value switches something on. "#" begins a remark.
/// </summary>
static class InstructorText
{
    /// <exception cref="InvalidDataException">Names file and line.</exception>
    public static Instructor Read(string path)
    {
        var man = new Instructor();
        string[] lines = File.ReadAllLines(path);
        for (int i = 0; i < lines.Length; i++)
        {
            // An empty line, or one with only a remark, leaves no words and is skipped, yet still
            // counts for the line number in messages.
            string[] words = lines[i].Split('#')[0].Split([' ', '\t'], StringSplitOptions.RemoveEmptyEntries);
            if (words.Length == 0) continue;
            try
            {
                Fill(Section(man, words[0]), words.AsSpan(1));
            }
            catch (FormatException e)
            {
                throw new InvalidDataException($"{Path.GetFileName(path)}({i + 1}): {e.Message}");
            }
        }
        return man.Kits.Count > 0 ? man : throw new InvalidDataException($"{Path.GetFileName(path)}: an instructor needs at least one kit.");
    }

    /// <summary>Writes a number into the line that it belongs to, and leaves everything else as it is.</summary>
    public static string With(string text, string section, string name, float number)
    {
        string written = string.Create(CultureInfo.InvariantCulture, $"{name} {number:0.###}");
        // The word boundary and the space after the name keep Brow from matching in BrowTilt, or
        // Height in BrowHeight. A line without the name gets it appended. Section and name go into
        // the pattern unescaped, so they must be plain words.
        return Regex.Replace(text, $"^{section} .*", line => Regex.IsMatch(line.Value, $"\\b{name} ")
            ? Regex.Replace(line.Value, $"\\b{name} +\\S+", written) : $"{line.Value.TrimEnd()}  {written}", RegexOptions.Multiline);
    }

    static object Section(Instructor man, string name)
    {
        switch (name)
        {
            case "man": return man;
            case "build": return man.Build;
            case "face": return man.Face;
            case "hair": return man.Hair;
            case "outfit": return man.Outfit;
            case "kit":
                // Each kit line starts a new kit, so their order in the file decides which is the
                // usual one. Lines of other sections may repeat and go on filling the same object.
                man.Kits.Add(new());
                return man.Kits[^1];
            default: throw new FormatException($"a line begins with man, build, face, hair, outfit or kit, not with \"{name}\".");
        }
    }

    static void Fill(object target, ReadOnlySpan<string> words)
    {
        for (int i = 0; i < words.Length; i++)
        {
            var property = target.GetType().GetProperty(words[i], BindingFlags.Public | BindingFlags.Instance | BindingFlags.IgnoreCase);
            // Computed properties such as BodySize have no setter and are refused like unknown
            // names.
            if (property is not { CanWrite: true }) throw new FormatException($"nothing here is called \"{words[i]}\".");
            // A switch takes no value, so the next word is already read as another name.
            if (property.PropertyType == typeof(bool)) property.SetValue(target, true);
            else if (++i < words.Length) property.SetValue(target, Value(property.PropertyType, words[i]));
            else throw new FormatException($"\"{words[^1]}\" needs a value.");
        }
    }

    static object Value(Type type, string word)
    {
        // An optional property such as the Cut of a kit is read as the type beneath it.
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (type == typeof(string)) return word;
        if (type.IsEnum && Enum.TryParse(type, word, true, out object? name)) return name;
        // Every uint counts as a colour in hexadecimal digits without a prefix: 10 means 16, and a
        // leading "#" would begin a remark.
        if (type == typeof(uint) && uint.TryParse(word, NumberStyles.HexNumber, CultureInfo.InvariantCulture, out uint colour)) return colour;
        if (type == typeof(int) && int.TryParse(word, CultureInfo.InvariantCulture, out int whole)) return whole;
        if (type == typeof(float) && float.TryParse(word, CultureInfo.InvariantCulture, out float number)) return number;
        throw new FormatException($"\"{word}\" is no {(type == typeof(uint) ? "colour" : type.IsEnum ? type.Name : "number")}.");
    }
}
