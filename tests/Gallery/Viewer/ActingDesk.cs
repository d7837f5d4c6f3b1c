using DALU2.Live;
using DaluFramework;
using Engine;
using R3;
using Tavit;
using Vemlo;
using static Gallery.ViewerDesk;

namespace Gallery;

/// <summary>What he can do: pages with motions, voices, faces, light and his script.</summary>
sealed class ActingDesk
{
    static readonly string[] Pages = ["Motions", "Voices", "Faces", "Light", "Script"];
    static readonly string[] Looks = ["Choice", "Day", "Evening", "Show", "Talk"];
    const float MostLight = 2;
    static readonly string[] Numbers = ["KeyStrength", "RimStrength", "RimOverflow", "BackRim", "HeightGradation"];

    static readonly string Markup = $"""
        <Box fill="0"> <InterfaceLayer />
          <Image at="R336,20 316x710" sprite="sheet">
            <TabRow name="Tabs" at="12,12 {Width}x62" first="動き" second="声" third="顔" fourth="光" fifth="台本" width="58" type="17" />
            <Box name="Motions" fill="0"> {Search("motions", 86, "動きをさがす")} {Stop(150)}
              {List("motionList", 204, 494, Row("motion", Width, 46, Label("motion", "at='16,0 260x46'", 18), "_isMarked='false'"))} </Box>
            <Box name="Voices" active="false" fill="0"> {Stop(86)}
              {List("voiceList", 140, 482, Row("voice", Width, 84, $"{Label("voice", "at='16,6 260x24'", 16)} <Text id='said' at='16,30 262x48' fontSize='15' weight='700' lineHeight='1.4' fit='Lines' paint='ink2' align='0,0' />", "_tooltip='#said' _isMarked='false'"))}
              <Button id="talk" at="12,634 {Width}x62" kind="ice" type="19"> <Talker _label="#talk/Label" /> </Button> </Box>
            <Box name="Faces" active="false" fill="0"> {List("faceList", 86, 520, Chip("face", 144, 62))}
              <Text at="20,620 90x44" text="強さ" fontSize="17" weight="900" paint="ink2" /> <NumberSlider name="Strength" at="84,620 206x44" value="1" /> </Box>
            <Box name="Light" active="false" fill="0"> {List("lookList", 86, 200, Chip("look", 144, 62))}
              {string.Concat(Numbers.Select((number, i) => $"<Text at='20,{300 + i * 74} 276x26' text='{number}' fontSize='16' weight='900' paint='ink2' /> {Dial.Markup(16, 326 + i * 74, 284)}"))} </Box>
            <Box name="Script" active="false" fill="0">
              {List("scriptList", 86, 462, Row("step", Width, 76, $"{Label("step", "at='16,6 232x24'", 15)} <Text id='words' at='16,29 232x42' fontSize='14' weight='700' lineHeight='1.4' fit='Lines' paint='ink2' align='0,0' /> <Image at='R40,24 28x28' sprite='icon.close' paint='off' takesPointer='false' />", "_tooltip='#words'"))}
              <Button name="Add" at="12,560 {Width}x62" kind="ice" text="いまの動きと声を足す" type="18" />
              <Button name="Perform" at="12,632 {Width}x66" kind="blue" icon="play" text="上演" type="22" /> </Box>
          </Image>
        </Box>
        """;

    static string Stop(float top) => $"""
        <Image name="Stop" at="12,{top} {Width}x46" sprite="listRow.odd"> <ActionButton _label="#stop{top}" _selected="#stopped{top}" _isMarked="false" />
          <Image id="stopped{top}" fill="0" sprite="listRow.gold" takesPointer="false" /> <Text id="stop{top}" fill="0" fontSize="18" weight="900" align="0.5,0.5" /> </Image>
        """;

    readonly SceneObject[] pages;
    readonly PlaybackList motions, voices;
    readonly SearchUI motionSearch;
    readonly Slider strength;
    readonly ViewerScript script;
    readonly Dial[] dials;
    ViewerPerson person = null!;
    ViewerActor actor = null!;
    string mood = "";

    public Action Perform = static () => { };

    /// <summary>Told whether his face is what counts now.</summary>
    public Action<bool> ShowFace = static _ => { };

    public SceneObject Object { get; }

    public ActingDesk(ViewerScript script)
    {
        this.script = script;
        Object = new Template(Markup, "viewer").Instantiate();
        var sheet = Object.Transform.Find("Image")!;
        pages = [.. Pages.Select(page => sheet.Find(page)!.Object)];
        (motions, voices) = (new(pages[0]), new(pages[1]));
        var tabs = Object.Find<TabBar>()!;
        tabs.Initialize(0);
        tabs.OnClickObservable.Subscribe(chosen =>
        {
            tabs.ChangeFocus(chosen);
            foreach (var (i, page) in pages.Index()) page.Active = i == chosen;
            ShowFace(Pages[chosen] is "Voices" or "Faces");
        });
        motionSearch = Object.Find<SearchUI>()!;
        motionSearch.Changed += ShowMotions;
        strength = sheet.Find("Faces/Strength")!.Object.Get<Slider>()!;
        strength.Changed += _ => actor.Show(mood, strength.Value);
        Press(4, "Add", () => script.Add(actor));
        Press(4, "Perform", () => Perform());
        script.Changed += ShowScript;
        dials = [.. Numbers.Select((number, i) =>
        {
            var member = AuthoredMember.Find(typeof(StageLook), number)!;
            return new Dial(pages[3], i, () => (float)member.Get(StageLooks.Instance.Current!)!, wanted =>
            {
                member.Set(StageLooks.Instance.Current!, wanted);
                StageLooks.Instance.Renew();
            }, MostLight);
        })];
        Choose(pages[3], Looks, static () => StageLooks.Instance.Current!.Name.Split('/')[^1], ShowLook, static name => name);
    }

    void ShowLook(string name)
    {
        StageLooks.Instance.Show(LookOf(name));
        foreach (var dial in dials) dial.Show();
    }

    static StageLook LookOf(string name) => Resources.Load<StageLook>($"Live/Looks/{name}")!;

    /// <returns>Whether there was anything new.</returns>
    public static bool SaveLight() => Looks.Count(look => LookText.Save(look, LookOf(look), Numbers)) > 0;

    void Press(int page, string button, Action action) =>
        pages[page].Transform.Find(button)!.Object.Get<ButtonView>()!.OnClickObservable.Subscribe(_ => action());

    public void Show(ViewerPerson person, ViewerActor actor)
    {
        (this.person, this.actor) = (person, actor);
        if (mood != "") actor.Show(mood, strength.Value);
        pages[1].Find<Talker>(inactive: true)!.soundSource = actor.Voice;
        ShowMotions();
        ShowVoices();
        ShowFaces();
        ShowScript();
    }

    public void Update()
    {
        motions.Update();
        voices.Update();
    }

    void ShowMotions()
    {
        if (actor.Player.Columns.Body is { } column)
            motions.Show(column, [.. Enumerable.Range(0, column.Count()).Where(i => motionSearch.IsMatch(column.GetName(i)))], actor.Prepare, i => (column.GetName(i), ""));
    }

    void ShowVoices()
    {
        if (actor.Player.Columns.Voice is { } column)
            voices.Show(column, [.. Enumerable.Range(0, column.Count())], actor.PrepareLine, i => (person.Lines[i].Motion!, person.Lines[i].Message!));
    }

    void ShowFaces() => Choose(pages[2], ["", .. actor.Moods], () => mood, chosen => actor.Show(mood = chosen, strength.Value), name => name == "" ? "動きのまま" : name);

    /// <summary>One of several things is always chosen.</summary>
    static void Choose(SceneObject page, string[] names, Func<string> current, Action<string> choose, Func<string, string> label)
    {
        var list = page.Find<RowList>(inactive: true)!;
        list.Show(names.Length, (row, i) =>
        {
            var button = row.Get<ActionButton>()!;
            button.Show(label(names[i]), names[i] == current());
            button.OnPress = () =>
            {
                choose(names[i]);
                list.Refill();
            };
        });
    }

    void ShowScript() => pages[4].Find<RowList>(inactive: true)!.Show(script.Steps.Count, (row, i) =>
    {
        var button = row.Get<ActionButton>()!;
        button.Show(script.Steps[i].Title, false, script.Steps[i].Words);
        button.OnPress = () => script.Remove(i);
    });
}
