/*
 * Keeps one instructor's script as rows of text that can be extended, cut, performed and saved.
 * The rows are what counts: Steps is read from them anew after a change, and both Save and Perform
 * use their joined text. Every reading raises IsNew, and the constructor and Save lower it again,
 * so it tells whether something is still unsaved. Perform borrows the actor's own body and voice
 * players.
 */
using Content;
using R3;
using Tavit.SimpleScripting;

namespace Gallery;

/// <summary>A little play for one man. Without one of his own it begins with what he says at home.</summary>
sealed class ViewerScript
{
    const int FirstLines = 3;

    /// <summary>
    /// The player finds its parts by the ids given with "#", and Perform looks up the button by the
    /// name "Close", so these must be changed together.
    /// </summary>
    const string Markup = """
        <Box fill="0"> <InterfaceLayer depth="10" />
          <SimpleScriptPlayer>
            <gui _dialogFrame="#frame" _speakerFrame="#speaker" _dialogText="#text" _speakerText="#name" _cursor="#cursor" _end="#end" _endText="#over" />
          </SimpleScriptPlayer>
          <Image id="frame" active="false" at="0,0 10x10" sprite="sheet" /> <Image id="speaker" active="false" at="0,0 10x10" sprite="tape.his" />
          <Text id="text" active="false" at="0,0 10x10" weight="700" fit="Lines" align="0,0" />
          <Text id="name" active="false" at="0,0 10x10" weight="900" paint="white" align="0.5,0.5" />
          <Text id="cursor" active="false" at="0,0 10x10" weight="900" paint="blue" align="0.5,0.5" />
          <Image id="end" active="false" fill="0" sprite="plain" paint="081E6EA0">
            <Text id="over" fill="60" fontSize="32" weight="900" paint="FFEB04" align="0.5,0.5" fit="Lines" />
          </Image>
          <RoundButton name="Close" at="24,24 72x72" icon="close" />
        </Box>
        """;

    /// <summary>
    /// Holds remarks and unreadable rows as well, so that saving gives them back as they were.
    /// </summary>
    readonly List<string> rows = [];
    readonly ViewerPerson person;

    string Text => string.Join('\n', rows);

    /// <summary>
    /// Row is the place in the rows, not among the steps. Without a Command the row couldn't be
    /// read, and Words holds its raw text.
    /// </summary>
    public sealed record Step(int Row, string Title, string Words, ISimpleScriptCommand? Command);

    public IReadOnlyList<Step> Steps { get; private set; } = [];

    public bool IsNew { get; private set; }

    public ViewerScript(ViewerPerson person)
    {
        this.person = person;
        if (Resources.Load<string>($"Texts/Scripts/{person.FileName}") is { } written) rows.AddRange(written.Split('\n'));
        else foreach (var line in person.Lines.Take(FirstLines)) Write(line.Motion!, line);
        Read();
        // Reading has just raised the flag, but a script that was only loaded or made up from his
        // home lines is no change.
        IsNew = false;
    }

    public void Add(ViewerActor actor)
    {
        // Takes what he is doing at the moment. A line that isn't among his own is found as null
        // and adds no row.
        Write(actor.Body.ActiveAnimationName, person.Lines.FirstOrDefault(line => line.AudioPath == actor.Lines.ActiveAudioClipName));
        Read();
    }

    public void Remove(int step)
    {
        // Goes by the step's row, since remarks shift the count: with a remark in row 0, step 0
        // may be row 1. Steps that share a row go together.
        rows.RemoveAt(Steps[step].Row);
        Read();
    }

    /// <returns>Whether there was anything new.</returns>
    public bool Save()
    {
        if (!IsNew) return false;
        string file = Repository.PathOf($"content/words/texts/Scripts/{person.FileName}.txt");
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, Text + "\n");
        IsNew = false;
        return true;
    }

    void Write(string motion, HomeTalk? line)
    {
        // The motion is written before the line, so the script starts it first.
        if (motion != "") rows.Add(Row(PlayAnimationCommand.CommandName, motion));
        if (line != null) rows.Add(Row(ShowDialogCommand.CommandName, line.AudioPath!, line.Message!));

        // Command, instructor and arguments in this order: a motion makes three fields, a line
        // four.
        string Row(string command, params string[] arguments) => new CSVBuilder().Append((string[])[command, person.Info.Id, .. arguments]).ToString();
    }

    void Read()
    {
        // Rows are read one at a time, so a broken one spoils no other and each step knows where
        // it came from.
        Steps = [.. rows.Index().SelectMany(row => Read(row.Index, row.Item))];
        IsNew = true;
    }

    /// <summary>Remarks are no steps; what can't be understood is one all the same, so that it can be taken out.</summary>
    static IEnumerable<Step> Read(int row, string text)
    {
        try
        {
            // The steps are collected inside the try; handed out lazily, they could throw after
            // the catch is left behind.
            return [.. ScriptLoader.LoadScript(text).Select(command => new Step(row, command.Name, command switch
            {
                PlayAnimationCommand play => play.AnimationName,
                ShowDialogCommand dialog => dialog.DialogText,
                WaitForTimeCommand wait => $"{wait.Duration}",
                _ => "",
            }, command))];
        }
        catch (ScriptException)
        {
            return [new(row, "？", text, null)];
        }
    }

    /// <summary>Ends with the button that closes it.</summary>
    public async Task Perform(ViewerActor actor)
    {
        // Motions and lines are loaded before the stage is built, so the play needn't wait for
        // them. Steps without a command match neither case.
        foreach (var step in Steps)
        {
            if (step.Command is PlayAnimationCommand play) await actor.Prepare(play.AnimationName);
            if (step.Command is ShowDialogCommand dialog) await actor.PrepareLine(dialog.VoiceName);
        }
        var stage = new Template(Markup, "script").Instantiate();
        var player = stage.Find<SimpleScriptPlayer>()!;
        player.scriptAsset = Text;
        player.characters = [new() { displayName = person.ShortName, characterRoot = actor.Figure, bodyAnimator = actor.Body, voicePlayer = actor.Lines }];
        stage.GetOrAdd<Palette>().Set("his", $"instructor.{person.Id}");
        var closed = new TaskCompletionSource();
        stage.Transform.Find("Close")!.Object.Get<DaluFramework.ButtonView>()!.OnClickObservable.Subscribe(_ => closed.SetResult());
        // Waits for the button and not for the script's end, so the end picture stays until he is
        // dismissed.
        await closed.Task;
        stage.Destroy();
        // The button may come in the middle of a line or a motion, and both players outlive the
        // stage, so they are stopped here.
        actor.Lines.StopAudio();
        actor.Body.StopAnimation();
    }
}
