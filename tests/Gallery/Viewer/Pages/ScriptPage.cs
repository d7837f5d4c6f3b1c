/*
 * Shows the steps of the current person's script as rows, each with a button to try it and a
 * smaller one to drop it. The script itself belongs to the person; this page only reads it, adds
 * to it and removes from it, and calls ShowSteps after each change. Show must have set the actor
 * before any button is pressed. Performing the whole script is left to the action given to the
 * constructor.
 */
using Tavit.SimpleScripting;
using static Gallery.ViewerDesk;

namespace Gallery;

/// <summary>The lines of his script. He does or says whichever is pressed; more come from what he does and says at the moment.</summary>
sealed class ScriptPage : ViewerPage
{
    public static readonly string Markup = $"""
        {List("scriptList", 86, 462, Row("step", Width, 76, $"""
            {Label("step", "at='16,6 232x24'", 15)}
            <Text id="words" at="16,29 232x42" fontSize="14" weight="700" lineHeight="1.4" fit="Lines" paint="ink2" align="0,0" />
            <Image at="R52,12 52x52" sprite="clearArea"> <ActionButton _label="#drop" /> <Text id="drop" fill="0" fontSize="26" weight="900" paint="off" align="0.5,0.5" /> </Image>
            """, "_tooltip='#words'"))}
        <Button name="Add" at="12,560 {Width}x62" kind="ice" text="いまの動きと声を足す" type="18" />
        <Button name="Perform" at="12,632 {Width}x66" kind="blue" icon="play" text="上演" type="22" />
        """;

    ViewerActor actor = null!;

    public ScriptPage(SceneObject page, Action perform) : base(page)
    {
        Press("Add", () =>
        {
            actor.Person.Script.Add(actor);
            // The new step is revealed at the end of the list.
            ShowSteps(actor.Person.Script.Steps.Count - 1);
        });
        Press("Perform", perform);
    }

    public override void Show(ViewerPerson person, ViewerActor actor)
    {
        this.actor = actor;
        ShowSteps(0);
    }

    void ShowSteps(int seen)
    {
        var script = actor.Person.Script;
        List.Show(script.Steps.Count, (row, i) =>
        {
            var step = script.Steps[i];
            // Index 1 is the drop button, as the row's own button comes first; another
            // ActionButton ahead of it in the markup would shift it.
            var (button, drop) = (row.Get<ActionButton>()!, row.FindAll<ActionButton>(inactive: true)[1]);
            button.Show(step.Title, isSelected: false, step.Words);
            button.OnPress = () => Try(step.Command).Forget();
            drop.Show("×", isSelected: false);
            drop.OnPress = () =>
            {
                script.Remove(i);
                // Later steps move up by one, so the rows are built again: dropping index 1 of 4
                // leaves 3 and reveals the step that was at 2.
                ShowSteps(i);
            };
        });
        List.Reveal(seen);
    }

    async Task Try(ISimpleScriptCommand? command)
    {
        // Only animations and dialogs can be tried; a command of another kind, or none, does
        // nothing. Each is prepared before it plays.
        if (command is PlayAnimationCommand play)
        {
            await actor.Prepare(play.AnimationName);
            actor.Restart(play.AnimationName);
        }
        if (command is ShowDialogCommand dialog)
        {
            await actor.PrepareLine(dialog.VoiceName);
            actor.Lines.PlayAudio(dialog.VoiceName);
        }
    }
}
