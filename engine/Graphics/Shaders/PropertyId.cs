using System.Collections.Concurrent;

namespace Engine;

/// <summary>
/// The number of a shader property's name, the same for the whole run. A name converts by itself; code that sets a value every frame keeps
/// the number in a static field.
/// </summary>
public readonly record struct PropertyId(int Number)
{
    static readonly ConcurrentDictionary<string, int> Numbers = [];
    static readonly ConcurrentDictionary<int, string> Names = [];
    static int last;

    public string Name => Names.GetValueOrDefault(Number, "");

    public static PropertyId Of(string name) => new(Numbers.GetOrAdd(name, static name =>
    {
        int number = Interlocked.Increment(ref last);
        Names[number] = name;
        return number;
    }));

    public static implicit operator PropertyId(string name) => Of(name);

    public static implicit operator PropertyId(int number) => new(number);

    public static implicit operator int(PropertyId id) => id.Number;

    public override string ToString() => Name;
}
