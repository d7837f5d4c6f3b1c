/*
 * Builds a sheet of five tabs from one template and wraps each named box in its own page object. A
 * click on a tab moves the focus, activates that page's object alone and reports whether the page
 * is about the face. Show and Update go to all the pages, hidden ones included, so a page is
 * already up to date when its tab opens. Show has to run again for each new actor, since the pages
 * hold on to the one they were given.
 */
using R3;
using static Gallery.ViewerDesk;

namespace Gallery;

/// <summary>What he can do: pages with motions, voices, faces, light and his script.</summary>
sealed class ActingDesk
{
    static readonly string Markup = $"""
        <Box fill="0"> <InterfaceLayer />
          <Image at="R336,20 316x710" sprite="sheet">
            <TabRow at="12,12 {Width}x62" first="動き" second="声" third="顔" fourth="光" fifth="台本" width="58" type="17" />
            <Box name="Motions" fill="0"> {MotionPage.Markup} </Box>
            <Box name="Voices" active="false" fill="0"> {VoicePage.Markup} </Box>
            <Box name="Faces" active="false" fill="0"> {FacePage.Markup} </Box>
            <Box name="Light" active="false" fill="0"> {LightPage.Markup} </Box>
            <Box name="Script" active="false" fill="0"> {ScriptPage.Markup} </Box>
          </Image>
        </Box>
        """;

    readonly ViewerPage[] pages;

    public SceneObject Object { get; }

    /// <param name="showFace">Told whether his face is what counts now.</param>
    public ActingDesk(Action perform, Action<bool> showFace)
    {
        Object = new Template(Markup, "viewer").Instantiate();
        // The order must follow the tabs in Markup, because the clicked index picks the page: 2 is
        // the third tab and opens FacePage.
        pages =
        [
            new MotionPage(Find("Motions")), new VoicePage(Find("Voices")), new FacePage(Find("Faces")), new LightPage(Find("Light")),
            new ScriptPage(Find("Script"), perform),
        ];
        var tabs = Object.Find<TabBar>()!;
        tabs.Initialize(0);
        tabs.OnClickObservable.Subscribe(chosen =>
        {
            tabs.ChangeFocus(chosen);
            foreach (var page in pages) page.Object.Active = page == pages[chosen];
            showFace(pages[chosen].IsAboutFace);
        });

        SceneObject Find(string page) => Object.Transform.Find($"Image/{page}")!.Object;
    }

    public void Show(ViewerPerson person, ViewerActor actor)
    {
        foreach (var page in pages) page.Show(person, actor);
    }

    public void Update()
    {
        foreach (var page in pages) page.Update();
    }
}
