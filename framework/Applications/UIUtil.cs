namespace DaluFramework;

public static class UIUtil
{
    /// <summary>Lets a task that was started run to its end; its failure goes to the log.</summary>
    public static void ExecuteTaskOnUIEvent(Task task) => task.Forget();

    /// <summary>Keeps words together that belong on one line.</summary>
    public static string ReplaceWhiteSpace(string text) => text.Replace(' ', '\u00A0');
}
