/*
 * Defines the text form of single values for MarkupReader and MarkupWriter. Read goes by the
 * wanted type: first the table of readers, then enumerations, lists item by item, and at last
 * styles and assets by name. Write goes by the value's own type and must be changed together with
 * Read. Numbers use the invariant culture, because a decimal comma would look like the separator
 * of vector parts.
 */
using System.Globalization;

namespace Engine;

/// <summary>Turns an attribute's text into a value and back. Parts of vectors stand between commas; a name stands for an asset or enumeration.</summary>
static class MarkupValue
{
    /// <summary>
    /// Keyed by exact type. Write also looks here to see which numbers it may write, so a number
    /// type added here becomes writable as well.
    /// </summary>
    static readonly Dictionary<Type, Func<string, object>> Readers = new()
    {
        [typeof(string)] = text => text.Replace("\\n", "\n"),
        [typeof(bool)] = text => bool.Parse(text),
        [typeof(int)] = text => int.Parse(text, CultureInfo.InvariantCulture),
        [typeof(long)] = text => long.Parse(text, CultureInfo.InvariantCulture),
        [typeof(float)] = text => Number(text),
        [typeof(double)] = text => double.Parse(text, CultureInfo.InvariantCulture),
        [typeof(Vector2)] = text => Numbers(text, 2) is var n ? new Vector2(n[0], n[1]) : default,
        [typeof(Vector3)] = text => Numbers(text, 3) is var n ? new Vector3(n[0], n[1], n[2]) : default,
        [typeof(Vector4)] = text => Vector(text),
        // People write a turn as angles in degrees, and a colour by its digits; four numbers are exact.
        [typeof(Quaternion)] = text => text.Count(c => c == ',') == 3 ? Vector(text).AsQuaternion()
            : Numbers(text, 3) is var n ? Turn.FromAngles(n[0], n[1], n[2]) : default,
        [typeof(Color)] = text => text.Contains(',') ? Color.FromVector(Vector(text)) : Color.Parse(text),
        // A culling mask names its layers.
        [typeof(uint)] = text => text == "All" ? Layers.All : Layers.Mask([.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries)
            .Select(name => Layers.IndexOf(name) ?? throw new FormatException($"There is no layer \"{name}\"."))]),
    };

    public static object? Read(string text, Type type, IAssetSource assets)
    {
        // An optional value is read as the type within, since the table knows only that.
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (Readers.TryGetValue(type, out var reader)) return reader(text);
        // Combined flags stand between blanks, and Enum.Parse wants commas: "Left Top" is parsed
        // as "Left,Top". Write turns it back.
        if (type.IsEnum) return Enum.Parse(type, text.Replace(' ', ','), ignoreCase: false);
        if (ItemType(type) is { } item)
        {
            // Blanks part the items and commas the numbers within one: "1,2 3,4" makes two
            // Vector2. Empty text makes an empty list.
            object?[] parts = [.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(part => Read(part, item, assets))];
            // The list's constructor needs an array of the real item type, not of objects; CopyTo
            // unboxes each part into it.
            var array = Array.CreateInstance(item, parts.Length);
            parts.CopyTo(array, 0);
            // Because the variable is typed Array, it is passed as one argument and not spread
            // over several.
            return type.IsArray ? array : Activator.CreateInstance(type, array);
        }
        // A look of the current style hides a sprite asset with the same name.
        if (type == typeof(Sprite) && StyleSheet.Current.Look(text) is { } look) return look;
        // Empty text means no asset, which is also how Write puts null. Strings are handled by the
        // table above, so an empty string stays one.
        return text == "" ? null : assets.Load(text, type) ?? throw new FileNotFoundException($"There is no such {type.Name}.");
    }

    /// <summary>What <see cref="Read"/> makes the same value of; null for what no attribute can hold.</summary>
    public static string? Write(object? value) => value switch
    {
        null => "",
        string text => text.Replace("\n", "\\n"),
        bool yes => yes ? "true" : "false",
        Enum names => names.ToString().Replace(", ", " "),
        Vector2 v => Join(v.X, v.Y),
        Vector3 v => Join(v.X, v.Y, v.Z),
        Vector4 v => Join(v.X, v.Y, v.Z, v.W),
        Quaternion q => Join(q.X, q.Y, q.Z, q.W),
        Color color => Write(color.Vector),
        uint layers => layers == Layers.All ? "All" : string.Join(' ', Enumerable.Range(0, 32).Where(layer => (layers >> layer & 1) != 0)),
        DataAsset { Name: not "" } asset => asset.Name,
        Texture { Name: not "" } texture => texture.Name,
        AnimationClip { Path: not "" } clip => clip.Path,
        IFormattable number when Readers.ContainsKey(number.GetType()) => number.ToString(null, CultureInfo.InvariantCulture),
        _ => null,
    };

    static string Join(params ReadOnlySpan<float> parts)
    {
        string text = "";
        foreach (float part in parts) text += (text == "" ? "" : ",") + part.ToString(CultureInfo.InvariantCulture);
        return text;
    }

    /// <summary>What an array or list holds; null for everything else.</summary>
    public static Type? ItemType(Type type) => type.IsArray ? type.GetElementType()
        : type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>) ? type.GetGenericArguments()[0] : null;

    /// <summary>
    /// The short form "inf" must match exactly; everything else is left to the parser, which takes
    /// exponents but no thousands separators.
    /// </summary>
    static float Number(string text) => text == "inf" ? float.PositiveInfinity
        : float.Parse(text, NumberStyles.Float, CultureInfo.InvariantCulture);

    static Vector4 Vector(string text) => Numbers(text, 4) is var n ? new(n[0], n[1], n[2], n[3]) : default;

    static float[] Numbers(string text, int count)
    {
        // Trimming lets "1, inf" work, as " inf" would miss the comparison in Number. Within a
        // list such a blank would part two items instead.
        float[] numbers = [.. text.Split(',').Select(part => Number(part.Trim()))];
        // The exact count is what lets the readers index the array without checks: "1,2" for a
        // Vector3 ends here.
        return numbers.Length == count ? numbers : throw new FormatException($"{count} numbers are needed.");
    }
}
