using System.Globalization;

namespace Engine;

/// <summary>Turns an attribute's text into a value. Parts of vectors stand between commas; a name stands for an asset or enumeration.</summary>
static class MarkupValue
{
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
        [typeof(Vector4)] = text => Numbers(text, 4) is var n ? new Vector4(n[0], n[1], n[2], n[3]) : default,
        // A turn is written as angles in degrees.
        [typeof(Quaternion)] = text => Numbers(text, 3) is var n ? Turn.FromAngles(n[0], n[1], n[2]) : default,
        [typeof(Color)] = text => Color.Parse(text),
        // A culling mask names its layers.
        [typeof(uint)] = text => text == "All" ? Layers.All : Layers.Mask([.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries)
            .Select(name => Layers.IndexOf(name) ?? throw new FormatException($"There is no layer \"{name}\"."))]),
    };

    public static object? Read(string text, Type type, IAssetSource assets)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (Readers.TryGetValue(type, out var reader)) return reader(text);
        if (type.IsEnum) return Enum.Parse(type, text.Replace(' ', ','), ignoreCase: false);
        if (ItemType(type) is { } item)
        {
            object?[] parts = [.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(part => Read(part, item, assets))];
            var array = Array.CreateInstance(item, parts.Length);
            parts.CopyTo(array, 0);
            return type.IsArray ? array : Activator.CreateInstance(type, array);
        }
        if (type == typeof(Sprite) && StyleSheet.Current.Look(text) is { } look) return look;
        return text == "" ? null : assets.Load(text, type) ?? throw new FileNotFoundException($"There is no such {type.Name}.");
    }

    /// <summary>What an array or list holds; null for everything else.</summary>
    public static Type? ItemType(Type type) => type.IsArray ? type.GetElementType()
        : type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>) ? type.GetGenericArguments()[0] : null;

    static float Number(string text) => text == "inf" ? float.PositiveInfinity
        : float.Parse(text, NumberStyles.Float, CultureInfo.InvariantCulture);

    static float[] Numbers(string text, int count)
    {
        float[] numbers = [.. text.Split(',').Select(part => Number(part.Trim()))];
        return numbers.Length == count ? numbers : throw new FormatException($"{count} numbers are needed.");
    }
}
