using System.Globalization;

namespace Vemlo;

/// <summary>One line of the developer's scene: a text, a field for numbers, and what happens when its button is pressed.</summary>
/// <param name="Text">What it does, and which numbers it takes.</param>
/// <param name="Numbers">What the field holds until something else was typed; none when there is nothing to type.</param>
/// <param name="Run">Answers with what there is to read.</param>
public sealed record DebugRow(string Text, string? Numbers, Func<int[], Task<string>> Run)
{
    public DebugRow(string text, string? numbers, Func<int[], string> run) : this(text, numbers, typed => Task.FromResult(run(typed))) { }

    /// <exception cref="FormatException">That aren't the numbers that it takes.</exception>
    public Task<string> RunWith(string typed)
    {
        int expected = Numbers?.Split(' ').Length ?? 0;
        int[] numbers = expected == 0 ? [] : [.. typed.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(word =>
            int.TryParse(word, CultureInfo.InvariantCulture, out int number) ? number : throw new FormatException($"\"{word}\" is no whole number."))];
        return numbers.Length == expected ? Run(numbers) : throw new FormatException($"It takes {expected} numbers, as in \"{Numbers}\".");
    }
}

/// <summary>Everything that the developer's scene can do.</summary>
static class DebugRows
{
    public static DebugRow[] All => [.. DebugPages.Rows, .. DebugRecord.Rows, .. DebugDialogs.Rows];

    /// <summary>Opens another screen. Until it stands there is nothing to say.</summary>
    public static async Task<string> Open(PresenterLocator screen)
    {
        // Most pages change the record.
        if (screen.Type != typeof(TitlePresenter)) RecordAside.Touch();
        VemloApplication.SetAllLoadingIconsEnabled(true);
        await Application.Instance.SwitchPresenterAsync(screen, RootTransitionType.Default, clearHistory: false);
        return "";
    }
}
