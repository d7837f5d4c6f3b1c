using Engine;
using Tavit;

namespace Gallery;

/// <summary>Who there is and what he can wear.</summary>
sealed class ViewerDesk
{
    const string Markup = """
        <Box fill="0"> <InterfaceLayer />
          <Image at="20,20 316x710" sprite="sheet">
            <Image at="16,16 284x56" sprite="field">
              <SearchUI _field="#wanted" _clearButton="#clear" />
              <Box fill="18,6,50,6"> <Clip /> <TextField id="wanted" fill="0" placeholder="名前・グループ・服" fontSize="19" weight="700" /> </Box>
              <Image id="clear" at="R44,12 32x32" sprite="icon.close" paint="ink2" />
            </Image>
            <Image at="12,84 292x500" sprite="clearArea"> <Clip /> <ScrollArea content="#people" />
              <Box id="people" at="0,0 292x0"> <RowList spacing="4,4" />
                <Image at="0,0 292x58" sprite="listRow.odd">
                  <ActionButton _label="#name" _tooltip="#why" _icon="#face" _selected="#chosen" />
                  <Image id="chosen" fill="0" sprite="listRow.gold" takesPointer="false" />
                  <Image id="face" at="6,4 50x50" radius="25" takesPointer="false" />
                  <Text id="name" at="66,7 218x28" fontSize="19" weight="900" /> <Text id="why" at="66,33 218x20" fontSize="14" weight="700" paint="ink2" />
                </Image>
              </Box>
            </Image>
            <Text at="20,596 276x24" text="衣装" fontSize="17" weight="900" paint="ink2" />
            <Box name="Costumes" at="12,624 292x66">
              <Image name="Costume" active="false" at="0,0 100x66" sprite="listRow.odd">
                <ActionButton _label="#costume" _selected="#worn" />
                <Image id="worn" fill="0" sprite="listRow.gold" takesPointer="false" />
                <Text id="costume" fill="8,0,8,0" fontSize="18" weight="900" align="0.5,0.5" />
              </Image>
            </Box>
          </Image>
        </Box>
        """;

    readonly ViewerPerson[] everyone;
    readonly SearchUI search;
    readonly RowList list;
    readonly Transform costumes;
    ViewerPerson[] found = [];
    ViewerPerson? chosen;

    public Action<ViewerPerson, string> Chosen = static (_, _) => { };

    public ViewerDesk(ViewerPerson[] people)
    {
        everyone = people;
        var desk = new Template(Markup, "viewer").Instantiate();
        (search, list, costumes) = (desk.Find<SearchUI>()!, desk.Find<RowList>()!, desk.Transform.Find("Image/Costumes")!);
        search.Changed += Find;
        Find();
    }

    public void Mark(ViewerPerson person, string costume)
    {
        chosen = person;
        list.Refill();
        while (costumes.Children.Count > 1) costumes.Children[^1].Object.DestroyNow();
        float width = GUIUtilities.GetAutoElementSize(292, GUIUtilities.UISpacing, person.Costumes.Length);
        var places = GUIUtilities.GetRowElementRects(new(0, 0, 292, 66), GUIUtilities.UISpacing, person.Costumes.Select(_ => width), 0);
        foreach (var (name, place) in person.Costumes.Zip(places))
        {
            var button = costumes.Children[0].Object.Copy(costumes);
            button.Active = true;
            var rectangle = (RectTransform)button.Transform;
            rectangle.Resize(place.Size);
            rectangle.AnchoredPosition += new Vector2(place.X, 0);
            button.Get<ActionButton>()!.Show(name, name == costume);
            button.Get<ActionButton>()!.OnPress = () => Chosen(person, name);
        }
    }

    void Find()
    {
        found = [.. everyone.Where(person => person.Info.TryToMatchToken(search.FilterText, StringComparison.CurrentCultureIgnoreCase))];
        list.Show(found.Length, (row, i) =>
        {
            var person = found[i];
            var button = row.Get<ActionButton>()!;
            button.Show(person.Info.DisplayName, person == chosen, search.FilterText == "" ? person.Info.Unit : person.Info.LastMatchingToken, person.Portrait);
            button.OnPress = () => Chosen(person, person.Costumes[0]);
        });
    }
}
