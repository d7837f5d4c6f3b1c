using System.Runtime.CompilerServices;

namespace Tests.Framework.Save;

/// <summary>A record whose parts must fit each other, and a process that saves it until it is killed.</summary>
public sealed class Tally : SaveData<Tally>
{
    [Saved] public int Number;
    [Saved] public string Text = "";

    public static string TextFor(int number) => new((char)('a' + number % 26), 20_000 + number % 7 * 1000);

    /// <summary>The test program itself plays the writer when it is started with this variable.</summary>
    public const string Role = "VEMLO_TEST_WRITER";

    [ModuleInitializer]
    internal static void PlayTheWriter()
    {
        if (Environment.GetEnvironmentVariable(Role) == null) return;
        while (true)
        {
            Instance.Text = TextFor(++Instance.Number);
            Instance.Save();
            Preferences.Set("unsaved", Instance.Number);
            Console.WriteLine(Instance.Number);
        }
    }
}
