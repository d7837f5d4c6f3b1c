/*
 * Tries the text, path and file helpers, chiefly by feeding in a string and comparing what comes
 * out. No world is needed, so the class has no base. Two tests touch shared things:
 * PathUtil.ProjectFolder is static and is put back after use, and the encoding test deletes the
 * temporary file that it writes.
 */
using System.Text;
using Tavit.PathUtilExtensions;

namespace Tests.Rig;

public sealed class ToolTextTests
{
    [Fact]
    public void Sections_are_read_as_people_write_them()
    {
        // Lines before the first header belong to a section with an empty name. The second [Shots]
        // replaces the first, so only b is left in it, and since x5 is no number, GetInt returns
        // its fallback 7.
        var text = SectionalDatabase.FromText("before, 1\n; not this\n [ Shots ] \na,,2, ,3\na,9\n\n[Other]\nspeed\t.5\n[Shots]\nb, x5");
        Assert.Equal(["", "Shots", "Other"], text.GetSectionNames());
        Assert.Equal("b", text.GetSection("Shots")!.Entries.Single().Name);
        Assert.Equal(
            (.5f, 7, "1"),
            (text.GetSection("Other")!.GetFloat("speed", 1),
                text.GetSection("Shots")!.GetInt("b", 7), text.GetRootSection()!.GetString("before", "")));
        // The empty word right after the name is dropped, but the blank one between 2 and 3 stays
        // as an empty value.
        Assert.Equal(["2", "", "3"], SectionalDatabase.FromText("a,,2, ,3").GetRootSection()!.GetEntry("a")!.Values);
        Assert.Empty(SectionalDatabase.FromText("a,1\n[Broken] x\nb,2").GetSectionNames());
    }

    /// <summary>
    /// The star also spans backslashes and line breaks and may match nothing, and letter case
    /// doesn't count.
    /// </summary>
    [Theory]
    [InlineData("abc_01", "ABC_??", true)]
    [InlineData("abc_01", "abc", false)]
    [InlineData("a\\b\nc", "A\\*", true)]
    [InlineData("a\\b", "*\\B", true)]
    [InlineData("", "*", true)]
    public void Patterns_fit_whole_texts(string text, string pattern, bool fits) => Assert.Equal(fits, StringUtil.GlobMatch(text, pattern));

    [Fact]
    public void Tools_call_things_as_a_text_says()
    {
        // Lines are split at the first =, so sum keeps "a = b". The later save wins, and a key
        // without a value comes back in angle brackets.
        var words = LocalizationMap.ParseFromText("save = 保存\r\n\nload\nopen =\n = x\nsum = a = b\nsave=記録", '=');
        Assert.Equal(("記録", "a = b", "<load>", "<open>"), (words["save"], words["sum"], words["load"], words["open"]));
    }

    [Fact]
    public void Tools_do_what_a_text_names()
    {
        string folder = PathUtil.ProjectFolder;
        Assert.True(ReflectionUtil.CallStaticMethod("Tavit.PathUtilExtensions.PathUtil", "set_ProjectFolder", "/elsewhere"));
        Assert.Equal("/elsewhere", PathUtil.ProjectFolder);
        PathUtil.ProjectFolder = folder;
        Assert.False(ReflectionUtil.CallStaticMethod("Tavit.Nobody", "Sing"));
    }

    [Fact]
    public void Tools_know_a_file_by_three_names()
    {
        string folder = PathUtil.ProjectFolder;
        Assert.Equal("Template/Chara/a/a", "Assets\\HM\\Game\\Resources/Template/Chara/a/a.xml".ToResourcePath());
        Assert.Equal("", "Assets/HM/a.xml".ToResourcePath());
        Assert.Equal("HM/Game".ToSystemPath(), "Assets/HM/Game".ToSystemPath());
        Assert.Equal("Assets/HM/a b", "HM/a b".ToSystemPath().ToAssetPath());
        Assert.Equal("../c", PathUtil.GetRelativePath($"{folder}/Assets/a/b/", $"{folder}/Assets/a/c"));
        // The part is found in either letter case, and both separators come out as backslashes.
        Assert.Equal("x\\new\\y", "x\\old/y".ReplacePathPart("OLD", "new"));
    }

    [Fact]
    public void A_text_file_tells_how_it_is_written()
    {
        string file = Path.GetTempFileName();
        try
        {
            foreach (var encoding in (Encoding[])[new UnicodeEncoding(false, false), new UnicodeEncoding(true, false), new UTF8Encoding(true)])
            {
                Assert.True(FileUtil.WriteAllText(file, "<髪>\n\nb\n", encoding));
                // Latin1 is only a fallback and has no 髪, so the encoding must have been told from
                // the file itself.
                Assert.Equal(["<髪>", "", "b"], FileUtil.ReadAllLines(file, Encoding.Latin1));
            }
            File.WriteAllText(file, "<");
            Assert.Equal("<", FileUtil.ReadAllText(file));
            // Nothing can be created below a plain file; this is reported as false, not thrown.
            Assert.False(FileUtil.WriteAllText(Path.Combine(file, "inside a file"), ""));
        }
        finally
        {
            File.Delete(file);
        }
    }
}
