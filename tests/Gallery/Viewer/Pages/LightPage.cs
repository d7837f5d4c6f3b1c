/*
 * Lists the looks of the stage and puts a dial under them for each entry of Numbers. Choosing a
 * look shows it on the stage and makes the dials read it again. Turning a dial changes the current
 * look in memory, renews the stage and raises HasNews; Save then writes the numbers of all the
 * looks through LookText.
 */
using Content.Stage;
using static Gallery.ViewerDesk;

namespace Gallery;

/// <summary>The looks of the stage, and how each of them lights him.</summary>
sealed class LightPage : ViewerPage
{
    const float Most = 2;
    static readonly string[] Looks = ["Choice", "Day", "Evening", "Show", "Talk"];
    static readonly string[] Numbers = ["KeyStrength", "RimStrength", "RimOverflow", "BackRim", "HeightGradation"];

    /// <summary>
    /// Each number takes 74 units: the first has its name at 300 and its dial at 326, the second at
    /// 374 and 400.
    /// </summary>
    public static readonly string Markup = List("lookList", 86, 200, Chip("look", 144, 62)) + string.Concat(Numbers.Select((number, i) =>
        $"<Text at='20,{300 + i * 74} 276x26' text='{number}' fontSize='16' weight='900' paint='ink2' /> {Dial.Markup(36, 326 + i * 74, 264)}"));

    readonly Dial[] dials;

    public LightPage(SceneObject page) : base(page)
    {
        dials = [.. Numbers.Select((number, i) => Connect(i, AuthoredMember.Find(typeof(StageLook), number)!))];
        Choose(Looks, static () => Current.Name.Split('/')[^1], Light, static name => name);
    }

    static StageLook Current => StageLooks.Instance.Current!;

    static StageLook LookOf(string name) => Resources.Load<StageLook>($"Live/Looks/{name}")!;

    Dial Connect(int index, AuthoredMember number)
    {
        return new(Object, index, () => (float)number.Get(Current)!, Turn, Most);

        void Turn(float wanted)
        {
            number.Set(Current, wanted);
            HasNews = true;
            StageLooks.Instance.Renew();
        }
    }

    void Light(string look)
    {
        StageLooks.Instance.Show(LookOf(look));
        // The dials read Current, so they can follow only after the new look is shown.
        foreach (var dial in dials) dial.Show();
    }

    /// <summary>
    /// The looks belong to the stage, so a change of instructor leaves this page alone.
    /// </summary>
    public override void Show(ViewerPerson person, ViewerActor actor) { }

    public static bool HasNews { get; private set; }

    /// <returns>Whether there was anything new.</returns>
    public static bool Save()
    {
        HasNews = false;
        // Count visits every look, where Any would stop at the first one written and leave the
        // rest unsaved.
        return Looks.Count(look => LookText.Save(look, LookOf(look), Numbers)) > 0;
    }
}
