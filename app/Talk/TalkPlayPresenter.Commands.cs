using System.Globalization;
using DaluFramework;
using Engine;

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

    async Task<CommandResult> Execute(TalkParagraph row)
    {
        var data = GameData.Instance;
        switch (row.Command)
        {
            case "Jump": return JumpTo(row.Arg1, 0);
            case "JumpSelectSameTrainer":
                return JumpTo(data.StampCardDatas is [.., var before, var last] && before.TrainerId == last.TrainerId ? row.Arg1 : row.Arg2, 0);
            case "JumpRandom": return JumpToOneOfRun(_ => true);
            case "JumpStampCount":
                int stamps = GameDataUtil.GetStampCount();
                return JumpToOneOfRun(other => Number(other.Arg2) <= stamps && stamps <= Number(other.Arg3));
            case "JumpTrainingContinuedCount":
                int days = GameDataUtil.GetTrainingContinuedCount(-1, null);
                return JumpToOneOfRun(other => Number(other.Arg2) <= days && days <= Number(other.Arg3));
            case "JumpMuscleLoad": return JumpToOneOfRun(other => Number(other.Arg2) == (int)data.PrevMuscleLoad);
            case "Selection": return await Select();
            case "SetTrainingChartLevel":
                data.TrainingDifficulty = (TrainingDifficulty)(Number(row.Arg1) - 1);
                return Next();
            case "AddTrainingChartLevel":
                data.TrainingDifficulty = (TrainingDifficulty)Math.Clamp((int)data.TrainingDifficulty + Number(row.Arg1), 0, 2);
                data.ExerciseFrequency = data.TrainingDifficulty == TrainingDifficulty.Easy ? ExerciseFrequency.High : ExerciseFrequency.Middle;
                return Next();
            case "SetTrainingChartBodyPartsPriority":
                SetPriority(data, (TrainingProgramBodyParts)Number(row.Arg1), isOnlyOne: Number(row.Arg2) == 2);
                return Next();
            case "SetTrainingChartSmallRoomMode":
                data.SmallRoomMode = (TrainingChartSmallRoomMode)Number(row.Arg1);
                return Next();
            case "SetMuscleLoad":
                data.PrevMuscleLoad = (MuscleLoad)Number(row.Arg1);
                return Next();
            case "WaitMotion":
                waitForMotion = bool.Parse(row.Arg1!);
                return Next();
            case "ShowTrainingChart":
                await DialogPresenter.ShowAndDisposeAsync(TrainingMenuDialogPresenter.LoadAsync(data));
                return Next();
            case "ShowTutorialHelpDialog":
                await ShowTutorialHelp();
                return Next();
            case "ShowTutorialEndDialog":
                int answer = await GlobalDialogPresenter.ShowModalAsync(row.Message ?? "", "確認",
                    [GlobalDialogButton.No("キャンセル"), GlobalDialogButton.Yes("ホーム画面へ", 2)]);
                return JumpTo(answer == GlobalDialogButton.CloseButtonId ? row.Arg1 : row.Arg2, TalkModel.CurrentCommandIndex);
            case "FinishLocator":
                await LeaveFor(PageOf(row.Arg1));
                return CommandResult.Abort;
            case var _ when row.Label?.StartsWith('*') == true: return Next();
            default:
                Log.Error($"存在しないコマンド {row.Command} が指定されました");
                return CommandResult.Abort;
        }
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
    static void SetPriority(GameData data, TrainingProgramBodyParts part, bool isOnlyOne)
    {
        data.SetBodyPartsDifficulty(part, TrainingPartDifficulty.Hard);
        var parts = Enum.GetValues<TrainingProgramBodyParts>().Where(p => p is >= TrainingProgramBodyParts.Arm and <= TrainingProgramBodyParts.Trunk);
        TrainingProgramBodyParts[] others = [.. parts.Where(p => data.GetBodyPartsDifficulty(p) != TrainingPartDifficulty.Hard)];
        if (!isOnlyOne || others.Length != 4) return;
        foreach (var other in others) data.SetBodyPartsDifficulty(other, TrainingPartDifficulty.Easy);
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
