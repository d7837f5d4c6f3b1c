/*
 * Checks that markup in the source folder takes precedence over the pack and is read afresh after
 * a change. One test takes a single view through four states: shipped only, overridden, broken and
 * repaired. Resources is shared by the whole program, so the source folder is taken back at the
 * end.
 */
namespace Tests.Engine;

public sealed class ResourcesTests : DeviceTest
{
    [Fact]
    public void Markup_that_changes_while_the_game_runs_is_seen_when_it_is_next_opened()
    {
        var pack = new AssetPack();
        pack.AddMarkup("Views/Home", """<Object name="shipped" />""");
        Resources.Replace(pack);
        Resources.SourceFolder = Folder;
        try
        {
            Assert.Equal("shipped", Open());
            string file = Path.Combine(Directory.CreateDirectory(Path.Combine(Folder, "Views")).FullName, "Home.xml");
            File.WriteAllText(file, """<Object name="first" />""");
            Assert.Equal("first", Open());
            File.WriteAllText(file, """<Object name="broken">""");
            // Writes this close together could bear the same time, so each later version is dated
            // a second further ahead to be seen as changed.
            File.SetLastWriteTimeUtc(file, DateTime.UtcNow.AddSeconds(1));
            Assert.Contains("Home.xml:1", Assert.Throws<MarkupException>(Open).Message);
            File.WriteAllText(file, """<Object name="second" />""");
            File.SetLastWriteTimeUtc(file, DateTime.UtcNow.AddSeconds(2));
            Assert.Equal("second", Open());
        }
        finally
        {
            Resources.SourceFolder = null;
        }

        static string Open()
        {
            var made = Resources.Load<Template>("Views/Home")!.Instantiate();
            made.DestroyNow();
            return made.Name;
        }
    }
}
