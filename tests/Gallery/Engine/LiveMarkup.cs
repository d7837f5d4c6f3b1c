/*
 * Turns a line of markup into objects while it is being typed. Each change of the text field calls
 * Make, which builds the line below "Made" and then removes what stood there. If the markup is
 * wrong, the message is shown and the last good result stays.
 */
namespace Gallery;

public sealed class LiveMarkup : EngineExhibit
{
    const string First = """<Tape kind="coral" text="Hello" at="M-150,80 300x90" LocalRotation="0,0,4" />""";

    public override string About => "Screens are written in markup. Change the line: what it makes is seen at once, and mistakes are told.";

    public override Task Build()
    {
        var page = Show("""
            <Image at="40,40 1254x80" sprite="field"> <TextField id="line" fill="24,0,24,0" fontSize="22" /> </Image>
            <Box name="Made" at="40,150 1254x420" />
            <Text name="Mistake" at="40,590 1254x70" fontSize="24" paint="yellow" />
            """);
        var (made, mistake) = (page.Transform.Find("Made")!, page.Transform.Find("Mistake")!.Object.Get<Text>()!);
        var line = page.Find<TextField>()!;
        line.Changed += Make;
        line.SetSilently(First);
        // The line was set silently, so the first Make has to be called here.
        Make(First);
        return Task.CompletedTask;

        void Make(string markup)
        {
            try
            {
                // The box gives the line a single root, however many elements it has. It is built
                // before the old one goes, so an exception leaves the old one standing.
                var next = new Template($"<Box fill='0'>{markup}</Box>", "line").Instantiate(made);
                // A copy of the list, because destroying objects changes the children that are
                // being walked through.
                foreach (var old in made.Children.Where(child => child.Object != next).ToArray()) old.Object.DestroyNow();
                mistake.Value = "";
            }
            catch (MarkupException e)
            {
                mistake.Value = e.Message;
            }
        }
    }
}
