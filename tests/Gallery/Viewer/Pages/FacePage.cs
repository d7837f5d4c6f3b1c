/*
 * Offers the actor's moods as chips and a slider for their strength. Choosing a chip or moving the
 * slider sends both values to the actor. The mood and the strength belong to the page, not to the
 * actor, so they outlast a change of instructor or clothes.
 */
using static Gallery.ViewerDesk;

namespace Gallery;

/// <summary>Expressions over those of his motion.</summary>
sealed class FacePage : ViewerPage
{
    public static readonly string Markup = $"""
        {List("faceList", 86, 520, Chip("face", 144, 62))}
        <Text at="20,620 90x44" text="強さ" fontSize="17" weight="900" paint="ink2" /> <NumberSlider at="90,620 186x44" value="1" />
        """;

    readonly Slider strength;
    ViewerActor? actor;
    /// <summary>Empty leaves his face to the motion.</summary>
    string mood = "";

    public FacePage(SceneObject page) : base(page)
    {
        strength = page.Find<Slider>(inactive: true)!;
        strength.Changed += _ => actor?.Show(mood, strength.Value);
    }

    public override bool IsAboutFace => true;

    public override void Show(ViewerPerson person, ViewerActor actor)
    {
        this.actor = actor;
        // A new actor knows nothing of the mood chosen before, so it is handed on.
        if (mood != "") actor.Show(mood, strength.Value);
        Choose(["", .. actor.Moods], () => mood, chosen => actor.Show(mood = chosen, strength.Value), static name => name == "" ? "動きのまま" : Words[name]);
    }
}
