using System.Collections.Frozen;
using System.Globalization;

namespace Vemlo;

public enum CommandResult
{
    /// <summary>Another row is the current one.</summary>
    Continue = 0,
    /// <summary>Nothing is played now.</summary>
    Abort = 1,
}

/// <remarks>
/// A row with a command steers the talk, one with only a label ("*…") is where jumps lead to, and one with neither is said. Some commands
/// take all rows of the same command that follow each other as one: these are a run.
/// </remarks>
public sealed partial class TalkPlayPresenter
{
    const string HideMessageViewCommand = "HideMessageView";
    const int TutorialHelpPictures = 5;

    /// <summary>What a row can do besides being said.</summary>
    /// <param name="Arguments">How many it takes.</param>
    /// <param name="IsRun">Rows of this command that follow each other are one.</param>
    public sealed record Command(int Arguments, bool IsRun, Func<TalkPlayPresenter, TalkParagraph, Task<CommandResult>> Execute);

    /// <summary>By their names in the scripts.</summary>
    public static readonly FrozenDictionary<string, Command> Commands = new Dictionary<string, Command>
    {
        ["Jump"] = Jump(1, isRun: false, (talk, row) => talk.JumpTo(row.Arg1, 0)),
        ["JumpSelectSameTrainer"] = Jump(2, isRun: false, (talk, row) =>
            talk.JumpTo(Data.StampCardDatas is [.., var before, var last] && before.TrainerId == last.TrainerId ? row.Arg1 : row.Arg2, 0)),
        ["JumpRandom"] = Jump(1, isRun: true, (talk, _) => talk.JumpToOneOfRun(_ => true)),
        ["JumpStampCount"] = Jump(3, isRun: true, (talk, _) => talk.JumpByCount(GameDataUtil.GetStampCount())),
        ["JumpTrainingContinuedCount"] = Jump(3, isRun: true, (talk, _) => talk.JumpByCount(GameDataUtil.GetTrainingContinuedCount(-1, null))),
        ["JumpMuscleLoad"] = Jump(2, isRun: true, (talk, _) => talk.JumpToOneOfRun(other => Number(other.Arg2) == (int)AnswerableLoad)),
        ["Selection"] = new(1, IsRun: true, (talk, _) => talk.Select()),
        ["SetTrainingChartLevel"] = Do(1, (_, row) => Data.TrainingDifficulty = (TrainingDifficulty)(Number(row.Arg1) - 1)),
        ["AddTrainingChartLevel"] = Do(1, (_, row) =>
        {
            Data.TrainingDifficulty = (TrainingDifficulty)Math.Clamp((int)Data.TrainingDifficulty + Number(row.Arg1), 0, 2);
            Data.ExerciseFrequency = Data.TrainingDifficulty == TrainingDifficulty.Easy ? ExerciseFrequency.High : ExerciseFrequency.Middle;
        }),
        ["SetTrainingChartBodyPartsPriority"] = Do(2, (_, row) => SetPriority((TrainingProgramBodyParts)Number(row.Arg1), isOnlyOne: Number(row.Arg2) == 2)),
        ["SetTrainingChartSmallRoomMode"] = Do(1, (_, row) => Data.SmallRoomMode = (TrainingChartSmallRoomMode)Number(row.Arg1)),
        ["SetMuscleLoad"] = Do(1, (_, row) => Data.PrevMuscleLoad = (MuscleLoad)Number(row.Arg1)),
        ["WaitMotion"] = Do(1, (talk, row) => talk.waitForMotion = bool.Parse(row.Arg1!)),
        ["ShowTrainingChart"] = Show(() => DialogPresenter.ShowAndDisposeAsync(TrainingMenuDialogPresenter.LoadAsync(Data))),
        ["ShowTutorialHelpDialog"] = Show(ShowTutorialHelp),
        ["ShowTutorialEndDialog"] = new(2, IsRun: false, async (talk, row) =>
        {
            int answer = await GlobalDialogPresenter.ShowModalAsync(row.Message ?? "", "確認",
                [GlobalDialogButton.No("キャンセル"), GlobalDialogButton.Yes("ホーム画面へ", 2)]);
            return talk.JumpTo(answer == GlobalDialogButton.CloseButtonId ? row.Arg1 : row.Arg2, talk.TalkModel.CurrentCommandIndex);
        }),
        ["FinishLocator"] = new(1, IsRun: false, async (talk, row) =>
        {
            await talk.LeaveFor(PageOf(row.Arg1));
            return CommandResult.Abort;
        }),
        // Such a row is played like a spoken one; only its words aren't shown.
        [HideMessageViewCommand] = new(0, IsRun: false, (_, _) => Task.FromResult(CommandResult.Continue)),
    }.ToFrozenDictionary();

    static GameData Data => GameData.Instance;

    /// <summary>How the last training felt. Where the chart can't go any further that way, nobody offers to change it.</summary>
    static MuscleLoad AnswerableLoad => (Data.PrevMuscleLoad, Data.TrainingDifficulty) is
        (MuscleLoad.Easy, TrainingDifficulty.Hard) or (MuscleLoad.Hard, TrainingDifficulty.Easy) ? MuscleLoad.Normal : Data.PrevMuscleLoad;

    static Command Jump(int arguments, bool isRun, Func<TalkPlayPresenter, TalkParagraph, CommandResult> jump) =>
        new(arguments, isRun, (talk, row) => Task.FromResult(jump(talk, row)));

    /// <summary>Changes something and goes on.</summary>
    static Command Do(int arguments, Action<TalkPlayPresenter, TalkParagraph> change) => new(arguments, IsRun: false, (talk, row) =>
    {
        change(talk, row);
        return Task.FromResult(talk.Next());
    });

    static Command Show(Func<Task> dialog) => new(0, IsRun: false, async (talk, _) =>
    {
        await dialog();
        return talk.Next();
    });

    /// <summary>Follows labels and commands to the next row to play.</summary>
    public async Task<CommandResult> ExecuteCommandAsync()
    {
        while (true)
        {
            var row = TalkModel.PlayingParagraph!;
            if (string.IsNullOrEmpty(row.Label) && string.IsNullOrEmpty(row.Command)) return CommandResult.Continue;
            if (row.Command == HideMessageViewCommand) return CommandResult.Continue;
            if (await Execute(row) == CommandResult.Abort) return CommandResult.Abort;
        }
    }

    Task<CommandResult> Execute(TalkParagraph row)
    {
        if (Commands.TryGetValue(row.Command ?? "", out var command)) return command.Execute(this, row);
        if (row.Label?.StartsWith('*') == true) return Task.FromResult(Next());
        Log.Error($"存在しないコマンド {row.Command} が指定されました");
        return Task.FromResult(CommandResult.Abort);
    }

    static int Number(string? text) => int.Parse(text!, CultureInfo.InvariantCulture);

    CommandResult Next()
    {
        TalkModel.NextCurrentCommandIndex();
        if (!TalkModel.IsFinished) return CommandResult.Continue;
        ExecuteTaskLater(OnFinish);
        return CommandResult.Abort;
    }

    /// <summary>To the first row with that label, from a certain row on.</summary>
    CommandResult JumpTo(string? label, int from)
    {
        if (IndexOf(label, from) is not { } index) return CommandResult.Abort;
        TalkModel.SetCurrentCommandIndex(index);
        return CommandResult.Continue;
    }

    int? IndexOf(string? label, int from)
    {
        var rows = TalkModel.TalkParagraphs;
        for (int i = from; i < rows.Count; i++)
            if (rows[i].Label == label) return i;
        Log.Error($"talk_paragraphsに{label}ラベルが見つかりませんでした");
        return null;
    }

    /// <returns>Empty, with a word in the log, when nothing follows the run: there is nowhere to go.</returns>
    TalkParagraph[] Run()
    {
        var rows = TalkModel.TalkParagraphs;
        string? command = TalkModel.PlayingParagraph!.Command;
        TalkParagraph[] run = [.. rows.Skip(TalkModel.CurrentCommandIndex).TakeWhile(row => row.Command == command)];
        if (TalkModel.CurrentCommandIndex + run.Length < rows.Count) return run;
        Log.Error($"talk_paragraphsの末尾がcommand={command}で終了しています");
        return [];
    }

    /// <summary>Each row of the run says from where to where its number counts.</summary>
    CommandResult JumpByCount(int count) => JumpToOneOfRun(other => Number(other.Arg2) <= count && count <= Number(other.Arg3));

    /// <summary>To the target of one of the run's rows that fit, by chance.</summary>
    CommandResult JumpToOneOfRun(Func<TalkParagraph, bool> fits)
    {
        var run = Run();
        TalkParagraph[] candidates = [.. run.Where(fits)];
        return candidates.Length == 0 ? CommandResult.Abort
            : JumpTo(candidates[Chance.Between(0, candidates.Length - 1)].Arg1, TalkModel.CurrentCommandIndex + run.Length);
    }

    async Task<CommandResult> Select()
    {
        var run = Run();
        if (run.Length == 0) return CommandResult.Abort;
        using var dialog = await TalkSelectionDialogPresenter.LoadAsync([.. run.Select(row => row.Message ?? "")]);
        await dialog.ShowModalAsync();
        Log.Info($"{dialog.Selection}を選択しました！");
        return JumpTo(run.First(row => (row.Message ?? "") == dialog.Selection).Arg1, TalkModel.CurrentCommandIndex + run.Length);
    }

    /// <param name="isOnlyOne">When no other part has the same weight, all others become light.</param>
    static void SetPriority(TrainingProgramBodyParts part, bool isOnlyOne)
    {
        Data.SetBodyPartsDifficulty(part, TrainingPartDifficulty.Hard);
        var parts = Enum.GetValues<TrainingProgramBodyParts>().Where(p => p is >= TrainingProgramBodyParts.Arm and <= TrainingProgramBodyParts.Trunk);
        TrainingProgramBodyParts[] others = [.. parts.Where(p => Data.GetBodyPartsDifficulty(p) != TrainingPartDifficulty.Hard)];
        if (!isOnlyOne || others.Length != 4) return;
        foreach (var other in others) Data.SetBodyPartsDifficulty(other, TrainingPartDifficulty.Easy);
    }

    static async Task ShowTutorialHelp()
    {
        var pictures = new List<Sprite>();
        for (int i = 1; i <= TutorialHelpPictures; i++)
            if (await Application.Instance.ResourceLoader.LoadAsync<Sprite>($"tutorial/dialog_tutorial{i}") is { } picture) pictures.Add(picture);
        DALU2.CommonSeManager.Instance.PlayOpenEffect();
        await DialogPresenter.ShowAndDisposeAsync(SliderDialogPresenter.LoadAsync(pictures));
    }
}
