/*
 * Lists the instructors that match a search, with chips below for the costumes of the chosen one.
 * A press changes nothing here by itself: it calls Chosen, and the owner answers with Mark, which
 * highlights the person and builds his chips. Update, called once a frame, refills the list when
 * the number of people with unsaved changes differs from the last one.
 */
using static Gallery.ViewerDesk;

namespace Gallery;

/// <summary>Who there is, and what he can wear.</summary>
sealed class PeopleDesk
{
    const float ChipHeight = 62;

    static readonly string Markup = $"""
        <Box fill="0"> <InterfaceLayer />
          <Image at="20,20 316x710" sprite="sheet">
            {Search("people", 14, "名前・グループ・服")}
            {List("list", 80, 508, Row("man", Width, 58, $"""
                <Image id="face" at="6,4 50x50" radius="25" takesPointer="false" /> {Label("man", "at='66,7 218x28'", 19)}
                <Text id="why" at="66,33 218x20" fontSize="14" weight="700" paint="ink2" />
                """, "_tooltip='#why' _icon='#face'"))}
            <Text at="20,598 276x24" text="衣装" fontSize="17" weight="900" paint="ink2" />
            <Box name="Costumes" at="12,626 {Width}x{ChipHeight}"> {Chip("costume", 100, ChipHeight, "_isMarked='false'")} </Box>
          </Image>
        </Box>
        """;

    readonly ViewerPerson[] everyone;
    readonly SearchUI search;
    readonly RowList list;
    readonly Transform costumes;
    ViewerPerson[] found = [];
    ViewerPerson? chosen;
    int newsCount;

    /// <summary>
    /// Read only at the moment of a press, so the owner can set it after the constructor has filled
    /// the list.
    /// </summary>
    public Action<ViewerPerson, string> Chosen = static (_, _) => { };

    public SceneObject Object { get; }

    public PeopleDesk(ViewerPerson[] people)
    {
        everyone = people;
        Object = new Template(Markup, "viewer").Instantiate();
        (search, list, costumes) = (Object.Find<SearchUI>()!, Object.Find<RowList>()!, Object.Transform.Find("Image/Costumes")!);
        // The first chip is a hidden pattern. Mark copies it for each costume and must never
        // destroy it, hence the loop there that stops at one child.
        costumes.Children[0].Object.Active = false;
        search.Changed += Find;
        Find();
    }

    /// <summary>Instructors with something that isn't saved stand out.</summary>
    public void Update()
    {
        int count = everyone.Count(person => person.HasNews);
        if (count != newsCount) list.Refill();
        newsCount = count;
    }

    public void Mark(ViewerPerson person)
    {
        bool isFirst = chosen == null;
        chosen = person;
        list.Refill();
        // Only the first choice scrolls the list; later ones usually come from a press on a
        // visible row, and a jump would disturb.
        if (isFirst) list.Reveal(Array.IndexOf(found, person));
        while (costumes.Children.Count > 1) costumes.Children[^1].Object.DestroyNow();
        // The chips share the row's width equally, so more costumes make each one narrower.
        float width = GUIUtilities.GetAutoElementSize(Width, GUIUtilities.UISpacing, person.Costumes.Length);
        var places = GUIUtilities.GetRowElementRects(new(0, 0, Width, ChipHeight), GUIUtilities.UISpacing, person.Costumes.Select(_ => width), 0);
        foreach (var (name, place) in person.Costumes.Zip(places))
        {
            var chip = costumes.Children[0].Object.Copy(costumes);
            // The pattern is inactive, so its copy has to be switched on.
            chip.Active = true;
            var rectangle = (RectTransform)chip.Transform;
            rectangle.Resize(place.Size);
            // The offset is added to the position copied from the pattern, which keeps its place
            // in the box.
            rectangle.AnchoredPosition += new Vector2(place.X, 0);
            var button = chip.Get<ActionButton>()!;
            button.Show(Words[name], name == person.Costume);
            button.OnPress = () => Chosen(person, name);
        }
    }

    void Find()
    {
        found = [.. everyone.Where(person => person.Info.TryToMatchToken(search.FilterText, StringComparison.CurrentCultureIgnoreCase))];
        list.Show(found.Length, (row, i) =>
        {
            var person = found[i];
            var button = row.Get<ActionButton>()!;
            // Unsaved changes come before all else; then an empty search shows the unit, and any
            // other the token that matched, which explains why he is listed.
            string why = person.HasNews ? "● 保存していません" : search.FilterText == "" ? person.Info.Unit : person.Info.LastMatchingToken;
            button.Show(person.Info.DisplayName, person == chosen, why, person.Portrait);
            // Choosing a person keeps the costume he last had.
            button.OnPress = () => Chosen(person, person.Costume);
        });
    }
}
