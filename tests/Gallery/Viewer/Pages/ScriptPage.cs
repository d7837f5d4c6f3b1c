using Engine;
using Tavit;
using static Gallery.ViewerDesk;

namespace Gallery;

/// <summary>The lines of his script. More come from what he does and says at the moment.</summary>
sealed class ScriptPage : ViewerPage
{
    public static readonly string Markup = $"""
        {List("scriptList", 86, 462, Row("step", Width, 76, $"""
            {Label("step", "at='16,6 232x24'", 15)}
            <Text id="words" at="16,29 232x42" fontSize="14" weight="700" lineHeight="1.4" fit="Lines" paint="ink2" align="0,0" />
            <Image at="R40,24 28x28" sprite="icon.close" paint="off" takesPointer="false" />
            """, "_tooltip='#words'"))}
        <Button name="Add" at="12,560 {Width}x62" kind="ice" text="いまの動きと声を足す" type="18" />
        <Button name="Perform" at="12,632 {Width}x66" kind="blue" icon="play" text="上演" type="22" />
        """;

    readonly ViewerScript script;
    ViewerActor actor = null!;

    public ScriptPage(SceneObject page, ViewerScript script, Action perform) : base(page)
    {
        this.script = script;
        script.Changed += ShowSteps;
        Press("Add", () => script.Add(actor));
        Press("Perform", perform);
    }

    public override void Show(ViewerPerson person, ViewerActor actor) => this.actor = actor;

    void ShowSteps() => List.Show(script.Steps.Count, (row, i) =>
    {
        var button = row.Get<ActionButton>()!;
        button.Show(script.Steps[i].Title, false, script.Steps[i].Words);
        button.OnPress = () => script.Remove(i);
    });
}
