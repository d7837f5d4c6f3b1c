using System.Globalization;

namespace Tavit;

/// <summary>A number that is written into a field. What can't be read stays there, and the number is what it was.</summary>
public sealed class NumberField<T> where T : IParsable<T>, IFormattable
{
    public delegate bool TryParseFunc(string text, out T value);

    readonly TextField input;
    readonly TryParseFunc parser;
    T numericValue;

    /// <summary>Raised when another number has been written.</summary>
    public event Action<T>? Changed;

    /// <param name="tryParseFunc">None reads numbers as people write them.</param>
    public NumberField(TextField input, T initialValue, TryParseFunc? tryParseFunc = null)
    {
        (this.input, numericValue) = (input, initialValue);
        parser = tryParseFunc ?? ((string text, out T value) => T.TryParse(text, CultureInfo.InvariantCulture, out value!));
        Value = initialValue;
        input.Changed += Read;
        // Whoever was told of it may have made another number of it.
        input.Ended += text =>
        {
            if (parser(text, out _)) Value = numericValue;
        };
    }

    public T Value
    {
        get => numericValue;
        set
        {
            numericValue = value;
            if (!input.IsFocused) input.SetSilently(value.ToString(null, CultureInfo.InvariantCulture));
        }
    }

    void Read(string text)
    {
        if (!parser(text, out var number) || number.Equals(numericValue)) return;
        numericValue = number;
        Changed?.Invoke(number);
    }
}
