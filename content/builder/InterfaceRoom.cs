namespace Content;

/// <summary>Checks the interface's style sheet and packs it.</summary>
public static class InterfaceRoom
{
    const string File = "content/interface/Style.xml";

    public static IEnumerable<Job> Jobs() =>
    [
        new("interface", [File, "content/builder/InterfaceRoom.cs", "engine/Interface/Style"], static pack =>
        {
            string text = System.IO.File.ReadAllText(Repository.PathOf(File));
            StyleSheet.Read(text, File);
            pack.AddMarkup("Interface/Style", text);
        }) { Destination = Destination.Game },
    ];
}
