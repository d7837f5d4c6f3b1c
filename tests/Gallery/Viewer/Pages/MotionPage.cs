/*
 * Lists those motions of the actor's body column whose names match the search. A new actor and a
 * changed search both lead to Find, which fills the list through PlaybackPage; that also handles
 * playing, stopping and marking.
 */
using static Gallery.ViewerDesk;

namespace Gallery;

/// <summary>Gestures and exercises.</summary>
sealed class MotionPage : PlaybackPage
{
    public static readonly string Markup = $"""
        {Search("motions", 86, "動きをさがす")} {StopButton("motion", 150)}
        {List("motionList", 204, 494, Row("motion", Width, 46, Label("motion", "at='16,0 260x46'", 18), "_isMarked='false'"))}
        """;

    readonly SearchUI search;
    ViewerActor? actor;

    public MotionPage(SceneObject page) : base(page)
    {
        search = page.Find<SearchUI>()!;
        search.Changed += Find;
    }

    public override void Show(ViewerPerson person, ViewerActor actor)
    {
        this.actor = actor;
        Find();
    }

    void Find()
    {
        // The search can change before the first actor has come, and then there is nothing to
        // list.
        if (actor != null) Show(actor.Player.Columns.Body, search.IsMatch, actor.Prepare, i => (actor.Body.GetAnimationName(i), ""));
    }
}
