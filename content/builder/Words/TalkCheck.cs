using Vemlo;

namespace Content.Words;

/// <summary>Walks every way through every talk: each jump must find its label, each line must be reached, each way must end.</summary>
public sealed class TalkCheck
{
    readonly List<TalkLine> lines;
    readonly Faults faults;
    readonly HashSet<int> reached = [];
    readonly Stack<int> ahead = new([0]);
    bool ends;

    TalkCheck(List<TalkLine> lines, Faults faults) => (this.lines, this.faults) = (lines, faults);

    public static void Check(IEnumerable<ScriptedTalk> talks, Faults faults)
    {
        foreach (var talk in talks)
        {
            CheckPage(talk.Finish, talk.Place, faults);
            var check = new TalkCheck(talk.Lines, faults);
            check.Walk();
            faults.Unless(check.ends, talk.Place, "this talk never ends");
            for (int i = 0; i < talk.Lines.Count; i++)
            {
                bool isClosingLabel = i == talk.Lines.Count - 1 && talk.Lines[i].Label.Length > 0;
                faults.Unless(check.reached.Contains(i) || isClosingLabel, talk.Lines[i].Place, "no way leads to this line");
            }
        }
    }

    static void CheckPage(string page, Place place, Faults faults) =>
        faults.Unless(TalkPlayPresenter.Pages.ContainsKey(page), place, $"there is no page \"{page}\"");

    void Walk()
    {
        while (ahead.TryPop(out int i))
        {
            if (i >= lines.Count) ends = true;
            else if (reached.Add(i)) Follow(i);
        }
    }

    void Follow(int i)
    {
        var line = lines[i];
        if (line.Label.Length > 0) ahead.Push(i + 1);
        else if (line.Command.Length == 0 || line.IsHidden) FollowPlayed(i);
        else if (!TalkPlayPresenter.Commands.TryGetValue(line.Command, out var command)) faults.Add(line.Place, $"there is no command \"{line.Command}\"");
        else if (command.Arguments != line.Arguments.Length) faults.Add(line.Place, $"{line.Command} takes {command.Arguments} arguments");
        else if (command.IsRun) FollowRun(i);
        else FollowCommand(i);
    }

    void FollowPlayed(int i)
    {
        var line = lines[i];
        faults.Unless(line.IsHidden || TextFit.CountLines(line.Text, 22) <= 3, line.Place, "longer than 3 lines of 22 characters");
        if (line.Function.Length == 0) ahead.Push(i + 1);
        else if (!TalkPlayPresenter.Functions.TryGetValue(line.Function, out var function)) faults.Add(line.Place, $"there is no function \"{line.Function}\"");
        else if (function.EndsTalk) ends = true;
        else ahead.Push(i + 1);
        // The row after the stamp is played and passed over at once.
        if (line.Function == "training_result_stamp")
            faults.Unless(lines.ElementAtOrDefault(i + 1)?.IsHidden == true, line.Place, "/HideMessageView must follow the stamp");
        if (line.Function != "training_result_continue_question") return;
        faults.Unless(line.Arguments.Length == 2, line.Place, "the question needs a label for yes and one for no");
        foreach (string label in line.Arguments) Jump(label, 0, line);
    }

    void FollowRun(int first)
    {
        int end = first;
        while (end < lines.Count && lines[end].Command == lines[first].Command) reached.Add(end++);
        var run = lines[first..end];
        if (run.Find(line => line.Arguments.Length != run[0].Arguments.Length) is { } odd)
        {
            faults.Add(odd.Place, $"{odd.Command} takes {run[0].Arguments.Length} arguments");
            return;
        }
        faults.Unless(end < lines.Count, lines[end - 1].Place, $"{run[0].Command} must not be the last line of a talk");
        foreach (var line in run) Jump(line.Arguments[0], end, line);
        string? gap = run[0].Command switch
        {
            "JumpStampCount" or "JumpTrainingContinuedCount" => Gap(0, 10, (line, n) => Number(line, 1) <= n && n <= Number(line, 2)),
            "JumpMuscleLoad" => Gap(0, 3, (line, n) => Number(line, 1) == n),
            _ => null,
        };
        if (gap != null) faults.Add(run[0].Place, $"no {run[0].Command} stands for {gap}");
        if (run[0].Command != "Selection") return;
        faults.Unless(run.Count <= 4, run[0].Place, "more than 4 answers");
        foreach (var line in run) faults.Unless(TextFit.CountLines(line.Text, 14) == 1, line.Place, "an answer has up to 14 characters");

        string? Gap(int from, int to, Func<TalkLine, int, bool> covers) =>
            Enumerable.Range(from, to - from + 1).Where(n => !run.Any(line => covers(line, n))).Select(n => n.ToString()).FirstOrDefault();
    }

    void FollowCommand(int i)
    {
        var line = lines[i];
        switch (line.Command)
        {
            case "Jump" or "JumpSelectSameTrainer":
                foreach (string label in line.Arguments) Jump(label, 0, line);
                break;
            case "ShowTutorialEndDialog":
                foreach (string label in line.Arguments) Jump(label, i, line);
                break;
            case "FinishLocator":
                CheckPage(line.Arguments[0], line.Place, faults);
                ends = true;
                break;
            case "WaitMotion":
                faults.Unless(bool.TryParse(line.Arguments[0], out _), line.Place, "WaitMotion takes True or False");
                ahead.Push(i + 1);
                break;
            default:
                for (int n = 0; n < line.Arguments.Length; n++) Number(line, n);
                ahead.Push(i + 1);
                break;
        }
    }

    /// <summary>The player looks for a label from a certain line on.</summary>
    void Jump(string label, int from, TalkLine line)
    {
        int target = lines.FindIndex(from, l => l.Label == label);
        if (target >= 0) ahead.Push(target);
        else faults.Add(line.Place, $"there is no label \"{label}\"{(from > 0 ? " behind this line" : "")}");
    }

    int Number(TalkLine line, int argument)
    {
        if (int.TryParse(line.Arguments[argument], out int number)) return number;
        faults.Add(line.Place, $"\"{line.Arguments[argument]}\" is no number");
        return 0;
    }
}
