/*
 * Runs small scripts in a SimpleScriptPlayer and looks at its state after a known number of
 * frames. Play sets up one character and a player on an object of its own; the script advances
 * only with Loop.Step. Input is queued for the next step, which is why Press ends with one.
 * Commands run in order, a dialog holds the script until it was read, and a command that fails
 * leaves an error and no completion.
 */
using Tavit.LipSyncPlaybackTest;
using Tavit.SimpleScripting;

namespace Tests.Rig;

public sealed class ScriptTests : WorldTest
{
    /// <summary>
    /// Scripts call him Emeric after his object, in either letter case, while the dialog shows
    /// displayName.
    /// </summary>
    static SimpleScriptPlayer Play(string script)
    {
        var man = new SceneObject("Emeric");
        var (body, voice) = (man.Add<BodyAnimator>(), man.Add<SoundSourceAudioPlayer>());
        (body.characterAnimator, voice.audioClipList) = (man.Add<Animator>(), "hello");
        var player = new SceneObject("Script").Add<SimpleScriptPlayer>();
        player.scriptAsset = script;
        player.characters = [new() { displayName = "エメリク", characterRoot = man, bodyAnimator = body, voicePlayer = voice }];
        return player;
    }

    static void Press(string key)
    {
        Input.Add(new(InputKind.KeyDown, Key: key));
        Input.Add(new(InputKind.KeyUp, Key: key));
        Loop.Step(.1f);
    }

    [Fact]
    public void People_speak_one_after_the_other_and_wait_until_they_were_read()
    {
        // Tabs and commas both part words, and a doubled quote inside quotes stands for one, so
        // the last line is shown with its quotes.
        var player = Play("# a short scene\nWait\t0.25\n\nDialog,emeric,hello,\"Tea, my friend?\"\nHideDialog\nDialog,Emeric,hello,\"\"\"Yes.\"\"\"");
        for (int i = 0; i < 3; i++) Loop.Step(.1f);
        Assert.Equal("", player.GUI.Text);
        Loop.Step(.1f);
        Assert.Equal(("エメリク", "Tea, my friend?", true), (player.GUI.SpeakerName, player.GUI.Text, player.GUI.IsWaiting));
        // A reader in a hurry sees the whole line first.
        Press("Return");
        Assert.True(player.GUI.IsWaiting);
        // Whoever keeps the key down hasn't read it yet.
        Input.Add(new(InputKind.KeyDown, Key: "Return", IsRepeat: true));
        Loop.Step(.1f);
        Assert.True(player.GUI.IsWaiting);
        Press("Return");
        Loop.Step(.1f);
        Assert.Equal(("\"Yes.\"", false), (player.GUI.Text, player.IsComplete));
        // This gives the second line time to come out whole, so that one Return is enough to go
        // on.
        for (int i = 0; i < 4; i++) Loop.Step(.1f);
        Press("Return");
        Loop.Step(.1f);
        Assert.True(player.IsComplete);
    }

    /// <summary>
    /// Command names mind letter case, Wait needs a number and PlayAnimation a second argument. In
    /// the last script HideDialog succeeds first, and the error still comes within the same frame.
    /// </summary>
    [Theory]
    [InlineData("wait,1")]
    [InlineData("Wait,soon")]
    [InlineData("PlayAnimation,Emeric")]
    [InlineData("HideDialog\nPlayAnimation,Nobody,wave")]
    public void A_script_that_cannot_go_on_says_so_and_is_not_over(string script)
    {
        var player = Play(script);
        Loop.Step();
        Assert.Equal((true, false), (player.HasError, player.IsComplete));
        Assert.NotEqual("", player.GUI.Error);
    }

    [Fact]
    public void A_click_at_the_end_begins_anew_with_the_first_gesture()
    {
        var player = Play("PlayAnimation,Emeric,wave\nWait,0.5");
        var body = player.characters[0].bodyAnimator!;
        var animator = body.characterAnimator!;
        foreach (string state in (string[])["wave_1", "wave_3"]) animator.AddState(state, new() { Name = state, Length = 2 });
        body.SetAnimationList("wave");
        do Loop.Step(.1f); while (!player.IsComplete);
        Assert.InRange(animator.Current!.Time, .4, .9);
        foreach (var kind in new[] { InputKind.PointerDown, InputKind.PointerUp }) Input.Add(new(kind, default, 1));
        Loop.Step(.1f);
        // Starting over plays the list from its top; going on in it would have given wave_3.
        Assert.Equal(("wave_1", .1f), (animator.Current!.Clip.Name, (float)animator.Current.Time));
    }

    [Fact]
    public void A_frame_begins_a_hundred_commands_at_most()
    {
        var player = Play(string.Join('\n', Enumerable.Repeat("Wait,0", 250)));
        int frames = 0;
        do Loop.Step(); while (++frames < 10 && !player.IsComplete);
        // 100 + 100 + 50 commands make three frames. The bound of ten keeps the loop finite.
        Assert.Equal(3, frames);
    }
}
