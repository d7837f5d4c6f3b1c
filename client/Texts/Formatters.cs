/*
 * Turns counts, percents and file sizes into text for the player, and adds a typed lookup for
 * dictionaries of mixed values. The number methods build on each other, so a change to Raw,
 * WithDelimiter or ZeroFill also shows in the percents or fractions made from them. Cultures are
 * fixed, so the text doesn't follow the machine's settings.
 */
using System.Globalization;

namespace DALU2;

/// <summary>Numbers as the player reads them.</summary>
public static class NumberFormatter
{
    static readonly CultureInfo Japanese = CultureInfo.GetCultureInfo("ja-JP");

    public static string Raw(long value) => value.ToString(CultureInfo.InvariantCulture);

    /// <summary>12,345</summary>
    public static string WithDelimiter(long value) => value.ToString("#,0", CultureInfo.InvariantCulture);

    /// <summary>
    /// Pads but never cuts: 7 with 2 digits gives "07", 123 stays "123". A minus sign isn't
    /// counted.
    /// </summary>
    public static string ZeroFill(int value, int digit) => value.ToString($"D{digit}", CultureInfo.InvariantCulture);

    /// <summary>1,234/5,678</summary>
    public static string Fraction(long numerator, long denominator) => $"{WithDelimiter(numerator)}/{WithDelimiter(denominator)}";

    /// <summary>03/10</summary>
    public static string FractionZeroFill(int numerator, int denominator, int numeratorDigit, int denominatorDigit) =>
        $"{ZeroFill(numerator, numeratorDigit)}/{ZeroFill(denominator, denominatorDigit)}";

    /// <summary>
    /// Takes whole percents as they are; RateToPercent multiplies a rate by 100 first.
    /// </summary>
    public static string Percent(int percent) => $"{Raw(percent)}%";

    /// <summary>
    /// Expects percents, not a rate: 12.5 gives "12.5%".
    /// </summary>
    public static string FirstDecimalPlacePercent(float percent) => percent.ToString("f1", Japanese) + "%";

    public static string SecondDecimalPlacePercent(float percent) => percent.ToString("f2", Japanese) + "%";

    /// <summary>Whole percents, cut off.</summary>
    public static string RateToPercent(float rate) => Percent((int)(rate * 100));

    /// <summary>Whole percents, rounded.</summary>
    public static string RateToPercent(double rate) => Percent((int)Math.Round(rate * 100));
}

public static class ByteSizeFormatter
{
    /// <summary>
    /// Steps of 1024. ByteWithUnit moves to a larger unit only above its size, so exactly 1,048,576
    /// bytes read "1,024.00KB".
    /// </summary>
    const long Kilo = 1 << 10, Mega = 1 << 20, Giga = 1 << 30;

    /// <summary>In the largest unit that fits: "1.50MB".</summary>
    public static string ByteWithUnit(long byteCount) => byteCount > Giga ? Format(byteCount, Giga, "GB")
        : byteCount > Mega ? Format(byteCount, Mega, "MB") : Format(byteCount, Kilo, "KB");

    public static string ByteWithMB(long byteCount) => Format(byteCount, Mega, "MB");

    /// <summary>
    /// The cast to float keeps the fraction: 1,536 bytes in KB give "1.50KB".
    /// </summary>
    static string Format(long byteCount, long size, string unit) =>
        ((float)byteCount / size).ToString("N2", CultureInfo.InvariantCulture) + unit;
}

public static class DictionaryExtension
{
    /// <summary>Only a value of exactly the wanted type counts.</summary>
    public static bool TryGetValue<TKey, TValue>(this IReadOnlyDictionary<TKey, object?> dictionary, TKey key, out TValue? value)
    {
        // A stored null fails like a missing key, and nothing is converted: an int doesn't count
        // as a long. A type derived from TValue does match.
        if (dictionary.TryGetValue(key, out object? stored) && stored is TValue wanted)
        {
            value = wanted;
            return true;
        }
        // May equal a real value such as 0, so callers must go by the result.
        value = default;
        return false;
    }
}
