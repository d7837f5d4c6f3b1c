/*
 * Sends taps, drags and wheel turns through the input queue and checks which objects hear of them,
 * and in what order. PointerLog writes what reaches it into the static list Heard, and Take
 * returns those notes and empties the list. A test therefore calls Take between steps to judge
 * only what happened since the last one. The list is shared by the tests of this class, so the
 * constructor clears it.
 */
namespace Tests.Engine.Interface;

public sealed class PointerTests : InterfaceTest
{
    /// <summary>
    /// Static because markup creates the PointerLog components, which have no reference to the
    /// running test.
    /// </summary>
    static readonly List<string> Heard = [];

    public PointerTests() => Heard.Clear();

    /// <summary>Notes everything that the pointer does to it.</summary>
    sealed class PointerLog : Component, IPointerDown, IPointerUp, IPointerClick, IPointerEnter, IPointerExit
    {
        public void OnPointerDown(PointerEvent e) => Heard.Add($"{Object.Name} down");
        public void OnPointerUp(PointerEvent e) => Heard.Add($"{Object.Name} up");
        public void OnPointerClick(PointerEvent e) => Heard.Add($"{Object.Name} click");
        public void OnPointerEnter(PointerEvent e) => Heard.Add($"{Object.Name} enter");
        public void OnPointerExit(PointerEvent e) => Heard.Add($"{Object.Name} exit");
    }

    /// <summary>
    /// Joins the notes in the order they came; when nothing was heard the result is an empty
    /// string.
    /// </summary>
    static string Take()
    {
        string heard = string.Join(", ", Heard);
        Heard.Clear();
        return heard;
    }

    /// <summary>
    /// A has a smaller image on top that listens to nothing, so a press at (50, 50) meets the child
    /// first and must still be heard by A.
    /// </summary>
    const string TwoButtons = """
        <Image name="A" at="0,0 100x100" sprite="box"> <PointerLog /> <Image at="20,20 60x60" sprite="box" /> </Image>
        <Image name="B" at="200,0 100x100" sprite="box"> <PointerLog /> </Image>
        """;

    [Fact]
    public void A_tap_is_down_up_click()
    {
        Show(TwoButtons);
        Click(50, 50);
        // The press alone brings the pointer there, so "enter" comes first without any move. No
        // "exit" follows, as the pointer stays where it was.
        Assert.Equal("A enter, A down, A up, A click", Take());
    }

    /// <summary>What the first half opens has its own buttons, and one of them may lie under the pointer.</summary>
    [Fact]
    public void The_second_half_of_a_double_click_reaches_only_what_the_first_has_met()
    {
        Show(TwoButtons);
        Click(50, 50);
        ClickAgain();
        Assert.Equal("A enter, A down, A up, A click, A down, A up, A click", Take());
        // The new image lies on a higher layer right under the pointer, as a dialog opened by the
        // first click would.
        Show("""<Image name="Yes" at="0,0 100x100" sprite="box"> <PointerLog /> </Image>""", depth: 1);
        ClickAgain();
        // Take is asked only for "down" because the pointer may well enter the new image. That
        // also uses up its "enter", so the plain click below begins with "down".
        Assert.DoesNotContain("down", Take());
        Click(50, 50);
        Assert.Equal("Yes down, Yes up, Yes click", Take());

        static void ClickAgain()
        {
            // IsRepeat marks the press as the second half of a double click; Press sends it
            // without that mark.
            Input.Add(new(InputKind.PointerDown, new(50, 50), 1, IsRepeat: true));
            Loop.Step();
            Release(50, 50);
        }
    }

    [Fact]
    public void While_a_press_lasts_only_its_owner_hears_of_coming_and_going()
    {
        Show(TwoButtons);
        Press(50, 50);
        Take();
        Move(250, 50);
        Assert.Equal("A exit", Take());
        Move(60, 60);
        Assert.Equal("A enter", Take());
        Move(250, 50);
        Release(250, 50);
        // Released over B, A still gets its "up" but no click, and B hears of the pointer only now
        // that the press is over.
        Assert.Equal("A exit, A up, B enter", Take());
    }

    [Fact]
    public void The_higher_layer_is_pressed_and_what_is_cut_off_or_let_through_is_not()
    {
        Show("""<Image name="Above" at="0,0 100x100" sprite="box"> <PointerLog /> </Image>""", depth: 2);
        Show("""
            <Image name="Below" at="0,0 300x100" sprite="box"> <PointerLog /> </Image>
            <Box at="150,0 20x100"> <Clip /> <Image name="Cut" at="0,0 100x100" sprite="box"> <PointerLog /> </Image> </Box>
            <Image name="Ghost" at="250,0 50x100" sprite="box"> <Group takesPointer="false" /> <PointerLog /> </Image>
            """, depth: 1);
        // At 120 only Below is there. Cut spans 150 to 250 but is clipped to 150 to 170, so it is
        // met at 160 and not at 200. Ghost covers 270 but takes no pointer, so the press falls
        // through to Below.
        foreach (var (x, expected) in new[] { (50, "Above"), (120, "Below"), (160, "Cut"), (200, "Below"), (270, "Below") })
        {
            Press(x, 50);
            Assert.Contains($"{expected} down", Take());
            Release(x, 50);
        }
    }

    [Fact]
    public void The_world_is_met_only_where_the_interface_is_empty()
    {
        Show("""<Image at="0,0 100x100" sprite="box" /> <Text at="100,0 100x100" text="words" />""");
        var eye = new SceneObject("Eye") { Transform = { Position = new(0, 0, -5) } };
        eye.Add<Camera>();
        // Glass is nearest to the eye but its layer isn't in the mask, so the ray passes it. Of
        // the two characters the nearer, Statue, is met, and Behind hears nothing.
        eye.Add<PointerRaycaster>().EventMask = Layers.Mask(Layers.Character);
        foreach (var (name, layer, distance) in new[] { ("Glass", Layers.Default, 1), ("Statue", Layers.Character, 2), ("Behind", Layers.Character, 4) })
        {
            var thing = new SceneObject(name) { Layer = layer, Transform = { Position = eye.Transform.Position + Vector3.UnitZ * distance } };
            // The boxes are wide enough to fill the view at these distances, so the place of the
            // click decides nothing but whether the interface is in the way.
            thing.Add<BoxCollider>().Size = new(20, 20, 1);
            thing.Add(new PointerLog());
        }
        Click(50, 50);
        Assert.Equal("", Take());
        // Words don't stand in the way.
        Click(150, 50);
        Assert.Equal("Statue enter, Statue down, Statue up, Statue click", Take());
    }

    [Fact]
    public void Dragging_a_list_lets_go_of_the_row_without_a_click()
    {
        var view = Show("""
            <Image name="View" at="0,0 200x300" sprite="box">
              <Clip /> <ScrollArea content="#content" />
              <Image id="content" at="0,0 200x900" sprite="box"> <PointerLog /> </Image>
            </Image>
            """);
        var content = view.Transform.Find("View/content")!;
        float before = content.LocalPosition.Y;
        Press(100, 200);
        // The wheel turns while the button is held, and the move of 5 units is too short for a
        // drag, so the content must stay where it is.
        Input.Add(new(InputKind.Wheel, new(0, -1)));
        Move(100, 195);
        Take();
        // A trembling hand is no drag, and the wheel takes nothing away that is pressed.
        Assert.Equal(before, content.LocalPosition.Y);
        Move(100, 150);
        Move(100, 100);
        // When the drag begins the row gets its "up" early, while the button is still held. That
        // is why the later release can't become a click.
        Assert.Equal("content up", Take());
        Release(100, 100);
        Assert.DoesNotContain("click", Take());
        float released = content.LocalPosition.Y;
        // The pointer went 100 units in all; the range leaves room for what is lost before the
        // drag begins.
        Assert.InRange(released - before, 50, 100);
        // It glides on, and stops within its bounds however hard it was pushed.
        Loop.Step();
        Assert.True(content.LocalPosition.Y > released);
        Input.Add(new(InputKind.Wheel, new(0, -50)));
        for (int i = 0; i < 300; i++) Loop.Step();
        // The content is 900 high and the view 300, so 600 is as far as it goes. The 300 frames
        // let the movement come to rest.
        Assert.Equal(before + 600, content.LocalPosition.Y, .5f);
    }
}
