/*
 * Shows an animator that is written wholly in markup, with a button for each of its states. Build
 * puts the buttons behind the shared Markup, shows both as one page and lets each button play the
 * state whose name it bears. The names in the array therefore have to match those of the
 * AnimatorState elements.
 */
using R3;

namespace Gallery;

public sealed class States : EngineExhibit
{
    /// <summary>Something that appears, hops and leaves, with its movements written beside it.</summary>
    public const string Markup = """
        <Box name="Stage" fill="0">
          <Animator first="appear">
            <states>
              <AnimatorState name="appear">
                <movements>
                  <Movement Target="Window" Property="RectTransform.Offset.y" From="-800" To="0" End=".25" Ease="OutCirc" />
                  <Movement Target="Window/Star" Property="Transform.LocalRotation.z" From="0" To="288" End=".25" Ease="Linear" />
                  <Movement Target="Window" Property="active" From="0" To="1" />
                </movements>
              </AnimatorState>
              <AnimatorState name="hop" loop="true">
                <movements>
                  <Movement Target="Window" Property="RectTransform.Offset.y" From="0" To="60" End=".3" Ease="OutQuad" />
                  <Movement Target="Window" Property="RectTransform.Offset.y" From="60" To="0" Start=".3" End=".6" Ease="InQuad" />
                </movements>
              </AnimatorState>
              <AnimatorState name="leave">
                <movements> <Movement Target="Window" Property="RectTransform.Offset.y" From="0" To="-800" End=".3" Ease="InQuad" /> </movements>
              </AnimatorState>
            </states>
          </Animator>
          <Image name="Window" at="M-210,120 420x300" sprite="bib"> <Image name="Star" at="M-90,60 180x180" sprite="icon.star" paint="coral" /> </Image>
        </Box>
        """;

    public override string About => "An animator plays named states: movements written in markup beside the things that they move.";

    public override Task Build()
    {
        string[] names = ["appear", "hop", "leave"];
        // The buttons stand 260 apart and are 240 wide, which leaves gaps of 20: their places are
        // -380, -120 and 140.
        var buttons = names.Select((name, i) => $"""<Button kind="white" text="{name}" at="M{i * 260 - 380},540 240x90"></Button>""");
        var page = Show(Markup + string.Concat(buttons));
        var animator = page.Find<Animator>()!;
        // Names and buttons are paired by position, so this relies on the page listing its buttons
        // in the order of the markup. Another ButtonView inside Markup would shift the pairs.
        foreach (var (name, button) in names.Zip(page.FindAll<ButtonView>())) button.OnClickObservable.Subscribe(_ => animator.Play(name));
        return Task.CompletedTask;
    }
}
