using Vemlo;

namespace Tests.App.Play;

public sealed class BeginningTests : RealDay
{
    /// <summary>Nobody presses the button in hands-free mode, but he may have made the voice louder just now.</summary>
    [Fact]
    public void A_program_begins_by_itself_also_when_the_greeting_has_ended_behind_the_settings()
    {
        using var root = EnterProgram(song: 17, instructor: 15, 101, 102, 103, 104);
        var page = root.CurrentPage!;
        Loop.Wait(Frames.Until(() => page.FrozenCount == 0).AsTask());
        page.Freeze();
        Run(12);
        page.Unfreeze();
        Loop.Wait(Frames.Until(() => root.CurrentPage is TrainingPlayPresenter).AsTask());
    }
}
