/*
 * Drives switches, sliders, text fields, buttons and lists with pointer, keys and text, and
 * compares their values and events with what a user would expect. The helpers of the base class
 * queue an input and run one frame, so its effect can be read on the next line. Tests that need
 * several inputs within a frame fill the queue themselves and call Loop.Step once. Key input goes
 * to what has the focus or to what the uppermost layer offers, so clicks and the depth of a layer
 * often prepare the step that is tested. One test opens a hidden window, because it asks SDL
 * itself for the state of text input.
 */
using SDL;
using Tests.Engine.Graphics;

namespace Tests.Engine.Interface;

public sealed class WidgetTests : InterfaceTest
{
    [Fact]
    public void A_switch_tells_of_changes_but_not_of_silent_ones()
    {
        var toggle = Show("""
            <Image at="0,0 92x48" sprite="box"> <Toggle on="#on" off="#off" /> <Box id="on" fill="0" /> <Box id="off" fill="0" /> </Image>
            """).Find<Toggle>()!;
        var heard = new List<bool>();
        toggle.Changed += heard.Add;
        Click(10, 10);
        toggle.IsOn = true;
        // The click switches it on and is heard. Setting the value it already has is no change, so
        // the list stays at one entry.
        Assert.Equal([true], heard);
        toggle.SetSilently(false);
        Assert.Equal([true], heard);
        // The silent change raises no event but still swaps the two objects that show the state.
        Assert.Equal((false, true), (toggle.Transform.Find("on")!.Object.Active, toggle.Transform.Find("off")!.Object.Active));
    }

    [Fact]
    public void A_slider_follows_the_pointer_in_whole_steps()
    {
        var slider = Show("""<Image at="100,0 400x44" sprite="box"> <Slider maximum="4" isWhole="true" value="1" /> </Image>""").Find<Slider>()!;
        var heard = new List<float>();
        slider.Changed += heard.Add;
        // The line runs from 100 to 500 for values 0 to 4. 290 gives 1.9 and becomes 2; 310 gives
        // 2.1, again 2, and isn't told; 420 gives 3.2 and becomes 3.
        Press(290, 20);
        Move(310, 20);
        Move(420, 20);
        // Beyond its end, and far away from the line.
        Move(900, 400);
        Release(900, 400);
        // At 900 the value is held at the maximum of 4, and the height of the pointer doesn't
        // matter while the press lasts.
        Assert.Equal([2, 3, 4], heard);
        slider.SetSilently(0);
        Assert.Equal((3, 0), (heard.Count, slider.Value));
        Key("Right");
        Assert.Equal(1, slider.Value);
    }

    static TextField Field(int limit = 0) => Show($"""<TextField at="0,0 300x50" fontSize="20" limit="{limit}" />""").Find<TextField>()!;

    [Fact]
    public void Japanese_is_composed_in_place_and_counted_when_it_is_written()
    {
        var field = Field(limit: 5);
        var heard = new List<string>();
        field.Changed += heard.Add;
        field.SetSilently("走る");
        Click(10, 25);
        // The click that enters a field selects its text. Home drops that selection and puts the
        // caret first; otherwise the new text would replace the old.
        Key("Home");
        Type(InputKind.Composition, "ひ", 1);
        Type(InputKind.Composition, "日向", 2);
        // Lines shows the composition at the caret, while Value and Changed know nothing of it
        // until it arrives as text.
        Assert.Equal(["日向走る"], field.Lines);
        Assert.Equal(("走る", 0), (field.Value, heard.Count));
        // Escape gives up the composition, and not the dialog around the field.
        Key("Escape");
        Assert.False(Input.WasBackPressed);
        Type(InputKind.Composition, "");
        // With the composition gone, the same key now counts as going back.
        Key("Escape");
        Assert.True(Input.WasBackPressed);
        Type(InputKind.Text, "日向");
        // A character of two units doesn't fit into the last one.
        Type(InputKind.Text, "𠮷");
        // Four of the five units are taken. The pair of units before was refused as a whole and
        // raised no event; of these three characters only the first still fits.
        Type(InputKind.Text, "で跳ぶ");
        Assert.Equal("日向で走る", field.Value);
        Assert.Equal(["日向走る", "日向で走る"], heard);
    }

    [Fact]
    public unsafe void A_field_that_goes_while_it_has_the_focus_gives_the_keys_back()
    {
        // Whether text input is active is a state of an SDL window, so this test needs a real one.
        // The finally block detaches it even when an assertion fails.
        Game.Open(HiddenWindow.Open());
        try
        {
            var field = Show("""<TextField at="0,0 300x50" fontSize="20" takesFocus="true" />""");
            Loop.Step();
            Assert.True(IsWriting());
            field.DestroyNow();
            Loop.Step();
            Assert.False(IsWriting());
        }
        finally
        {
            Game.Open(null);
        }

        static bool IsWriting()
        {
            // Asks the first window that SDL lists. SDL allocates the list, and the using
            // declaration frees it.
            using var windows = SDL3.SDL_GetWindows()!;
            return SDL3.SDL_TextInputActive(windows[0]);
        }
    }

    [Fact]
    public void A_click_elsewhere_keeps_what_is_being_composed()
    {
        var field = Show("""<TextField at="0,0 300x50" fontSize="20" takesFocus="true" />""").Find<TextField>()!;
        Type(InputKind.Composition, "よる", 2);
        // Nothing lies at this place, but the click ends the composition, and what was composed
        // becomes part of the value.
        Click(600, 600);
        Assert.Equal("よる", field.Value);
        // The input method may write it, too, when the field has the focus again.
        Type(InputKind.Text, "よる");
        Assert.Equal("よる", field.Value);
        // Only one repetition is swallowed. The same word once more is ordinary typing and is
        // added.
        Type(InputKind.Text, "よる");
        Assert.Equal("よるよる", field.Value);
    }

    [Fact]
    public void The_click_that_enters_a_full_field_lets_the_next_text_take_its_place()
    {
        var field = Field(limit: 2);
        field.SetSilently("18");
        // Entering selects "18", so "07" replaces it although the field is already at its limit of
        // 2.
        Click(10, 25);
        Type(InputKind.Text, "07");
        Assert.Equal("07", field.Value);
        // The next one only moves the caret.
        Click(1, 25);
        // The second click set the caret before the 0 and selected nothing, so Delete takes only
        // that one digit.
        Key("Delete");
        Assert.Equal("7", field.Value);
    }

    [Fact]
    public void Keys_edit_whole_characters_and_selections()
    {
        var field = Field();
        string ended = "";
        field.Ended += text => ended = text;
        Click(10, 25);
        Type(InputKind.Text, "a𠮷b");
        Key("Left");
        // The caret stands between the pair and the b. Backspace must remove both units of the
        // pair, or half a character would remain.
        Key("Backspace");
        Assert.Equal("ab", field.Value);
        Key("A", KeyModifiers.Control);
        Type(InputKind.Text, "xyz");
        // Twice Left with Shift selects "yz" from the end, and Delete removes the selection
        // instead of a character after the caret.
        Key("Left", KeyModifiers.Shift);
        Key("Left", KeyModifiers.Shift);
        Key("Delete");
        Assert.Equal("x", field.Value);
        Key("Return");
        // Return has ended the editing and raised Ended with "x", so this text reaches no field.
        Type(InputKind.Text, "unheard");
        Assert.Equal(("x", "x"), (field.Value, ended));
    }

    /// <summary>A click between letters that are seen leads there.</summary>
    [Theory]
    [InlineData("Home", 1, 39)]
    [InlineData("End", 41, 79)]
    public void A_text_that_is_longer_than_its_field_can_be_read_from_both_ends(string key, int first, int last)
    {
        var field = Field();
        field.SetSilently(new('x', 80));
        Click(10, 25);
        // Home and End each drop the selection made by the first click and scroll the text to that
        // side, so the second click lands in the half that is seen.
        Key(key);
        Click(150, 25);
        Type(InputKind.Text, "|");
        // The bar marks where the caret was. 0 or 80 would mean that the click hadn't moved it
        // from the end chosen by the key, or that the bar had replaced a selection.
        Assert.InRange(field.Value.IndexOf('|'), first, last);
    }

    [Fact]
    public void What_was_typed_before_a_click_stays_in_its_field_even_when_one_frame_brings_both()
    {
        var fields = Show("""<TextField at="0,0 300x50" fontSize="20" /> <TextField at="0,100 300x50" fontSize="20" />""").FindAll<TextField>();
        // Only the focus is set in a frame of its own. The four inputs below share one, so they
        // must be worked off in order: the click moves the focus between the two texts.
        Click(20, 25);
        Input.Add(new(InputKind.Text, Text: "first"));
        Input.Add(new(InputKind.PointerDown, new(20, 125), 1));
        Input.Add(new(InputKind.PointerUp, new(20, 125), 1));
        Input.Add(new(InputKind.Text, Text: "second"));
        Loop.Step();
        Assert.Equal(["first", "second"], fields.Select(f => f.Value));
    }

    /// <summary>
    /// Counts clicks whether they come from the pointer or from a key, as both arrive through
    /// OnPointerClick.
    /// </summary>
    sealed class Counter : Component, IPointerClick
    {
        public int Clicks;
        public void OnPointerClick(PointerEvent e) => Clicks++;
    }

    [Fact]
    public void The_keyboard_reaches_what_the_pointer_could_and_nothing_below_a_dialog()
    {
        // The braces are plain text here, filled in by Replace.
        const string button = """<Image at="0,100 100x50" sprite="box" name="{0}"> <Counter /> <KeyPress /> </Image>""";
        var below = Show(button.Replace("{0}", "below")).Find<Counter>()!;
        Key("Return");
        Assert.Equal(1, below.Clicks);
        // Moves the focus to the button below before the dialog opens, so that Return could
        // wrongly go there.
        Key("Tab");
        var dialog = Show($"""
            <Image fill="0" sprite="box" /> {button.Replace("{0}", "ok")}
            <Image at="200,100 100x50" sprite="box" name="cancel"> <Counter /> </Image>
            <TextField at="0,0 300x50" name="field" />
            """, depth: 5);
        Key("Return");
        // Find gives the first Counter of the dialog, which is "ok". The lower button keeps its
        // single click.
        Assert.Equal((1, 1), (below.Clicks, dialog.Find<Counter>()!.Clicks));
        var visited = new List<string?>();
        for (int i = 0; i < 4; i++)
        {
            Key("Tab");
            visited.Add(Focus.Current?.Object.Name);
        }
        // Tab follows the order of the markup, not the places: "field" lies highest on the screen
        // but comes last. After it the round begins again, without ever leaving the dialog.
        Assert.Equal(["ok", "cancel", "field", "ok"], visited);
        Key("Tab");
        Key("Space");
        Assert.Equal(1, dialog.Transform.Find("cancel")!.Object.Get<Counter>()!.Clicks);
    }

    [Fact]
    public void Arrows_move_the_list_that_a_press_could_reach()
    {
        static ScrollArea List(int depth) => Show("""
            <Image at="400,0 200x300" sprite="box"> <ScrollArea content="#content" /> <Image id="content" at="0,0 200x900" sprite="box" /> </Image>
            """, depth: depth).Find<ScrollArea>()!;
        // Sends a press and one repetition without a release, then runs 60 frames so that the list
        // can come to rest.
        static void Hold(string key)
        {
            Input.Add(new(InputKind.KeyDown, Key: key));
            Input.Add(new(InputKind.KeyDown, Key: key, IsRepeat: true));
            for (int i = 0; i < 60; i++) Loop.Step();
        }
        var below = List(0);
        Hold("Down");
        Assert.InRange(below.Position.Y, 150, 300);
        float before = below.Position.Y;
        // The second list lies at the same place on a higher layer, so a pointer there could reach
        // only this one. The keys must follow the same rule and leave the lower list where it was.
        var dialog = List(5);
        Hold("PageDown");
        Hold("Up");
        Assert.Equal(before, below.Position.Y);
        Assert.InRange(dialog.Position.Y, 200, 300);
    }
}
