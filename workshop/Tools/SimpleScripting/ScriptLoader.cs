namespace Tavit.SimpleScripting;

public sealed class ScriptException(string message) : Exception(message);

/// <summary>
/// Reads scripts. Each line is a command and what it needs, between tabs or commas; texts with commas stand in quotes, remarks begin with "#":
/// <code>
/// Wait,0.5
/// PlayAnimation,Emeric,wave_51
/// Dialog,Emeric,v_51_0127f6e980cb,"Good morning, friend."
/// HideDialog
/// StopAnimation,Emeric
/// </code>
/// </summary>
public static class ScriptLoader
{
    static readonly Dictionary<string, Func<TextRecordParsing.Record, ISimpleScriptCommand>> Commands = new()
    {
        [WaitForTimeCommand.CommandName] = record => new WaitForTimeCommand(Number(record, 1)),
        [PlayAnimationCommand.CommandName] = record => new PlayAnimationCommand(Item(record, 1), Item(record, 2)),
        [StopAnimationCommand.CommandName] = record => new StopAnimationCommand(Item(record, 1)),
        [ShowDialogCommand.CommandName] = record => new ShowDialogCommand(Item(record, 1), Item(record, 2), Item(record, 3)),
        [HideDialogCommand.CommandName] = _ => new HideDialogCommand(),
    };

    /// <exception cref="ScriptException">A line isn't understood; the log names it, too.</exception>
    public static List<ISimpleScriptCommand> LoadScript(string scriptText) => [.. TextRecordParsing.ParseRecordsFromText(scriptText)
        .Where(record => record.Items.Any(item => item != "")).Select(Build)];

    static ISimpleScriptCommand Build(TextRecordParsing.Record record)
    {
        string name = record.GetString(0);
        try
        {
            if (name == "") throw new ScriptException($"Command name is empty! <b>{name}</b>\n{record}");
            return Commands.TryGetValue(name, out var create) ? create(record) : throw new ScriptException($"Unknown command name: <b>{name}</b>\n{record}");
        }
        catch (ScriptException e)
        {
            Log.Error($"Error trying to parse command: <b>{name}</b>\n{record}\n\n{e.Message}");
            throw;
        }
    }

    static string Item(TextRecordParsing.Record record, int index) =>
        index < record.Count ? record.GetString(index) : throw new ScriptException($"{record.GetString(0)} needs more than \"{record}\".");

    static float Number(TextRecordParsing.Record record, int index) => TextRecordParsing.TryParse(Item(record, index), out float number)
        ? number : throw new ScriptException($"\"{record.GetString(index)}\" is no number.");
}
