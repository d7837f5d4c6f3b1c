namespace Content;

/// <summary>Tells how far a long work has come. A terminal shows one line that counts up; a log gets a line for each quarter.</summary>
public sealed class ProgressLine(string work)
{
    readonly bool isLog = Console.IsOutputRedirected;
    int shown;

    /// <param name="share">What is done, from 0 to 1.</param>
    /// <param name="last">What was finished last.</param>
    public void Show(float share, string last = "")
    {
        int percent = (int)(share * 100), step = isLog ? 25 : 1;
        if (percent / step == shown / step) return;
        shown = percent;
        Console.Write(isLog ? $"{work}: {percent}%\n" : $"\r{work}: {percent}% {last,-40}");
    }

    /// <summary>Makes room for what is said next.</summary>
    public void Clear()
    {
        if (!isLog) Console.Write($"\r{"",70}\r");
    }
}
