using System.Collections.Concurrent;
using Content;

namespace Tests.Cast;

/// <summary>A house of two floors and a shed, made from a text file each.</summary>
public sealed class WorkshopTests : IDisposable
{
    readonly string root = Directory.CreateTempSubdirectory("vemlo-workshop").FullName;
    readonly ConcurrentQueue<string> made = [];

    public WorkshopTests()
    {
        foreach (string name in (string[])["ground", "upper", "roof", "shed"]) Write(name, name);
    }

    public void Dispose() => Directory.Delete(root, recursive: true);

    void Write(string name, string text) => File.WriteAllText(Path.Combine(root, name), text);

    /// <summary>Each is its own text on top of what it stands on.</summary>
    Job Make(string name, params string[] needs) => new(name, [name], needs, (pack, others) =>
    {
        string text = File.ReadAllText(Path.Combine(root, name));
        if (text == "broken") throw new FormatException("It fell down.");
        pack.AddText("text", string.Concat(needs.Select(need => TextOf(others[need]) + " ")) + text);
        made.Enqueue(name);
    });

    static string TextOf(AssetPack pack) => pack.TryGet("text", AssetType.Text, out var text) ? System.Text.Encoding.UTF8.GetString(text.Span) : "";

    string[] Run() =>
        [.. new Workshop(root, Path.Combine(root, "cache"))
            .Run([Make("roof", "upper"), Make("shed"), Make("upper", "ground"), Make("ground")]).Select(product => TextOf(product.Pack))];

    [Fact]
    public void Only_what_has_changed_is_made_again_with_everything_above_it()
    {
        Assert.Equal(["ground upper roof", "shed", "ground upper", "ground"], Run());
        made.Clear();
        Run();
        Assert.Empty(made);
        Write("upper", "attic");
        Assert.Equal("ground attic roof", Run()[0]);
        Assert.Equal(["upper", "roof"], made);
    }

    [Fact]
    public void What_was_compiled_in_a_folder_is_no_source()
    {
        foreach (var (file, text, times) in new[] { ("Barn.cs", "hay", 1), ("obj/Barn.dll", "1", 1), ("bin/Barn.dll", "1", 1), ("Barn.cs", "straw", 2) })
        {
            Directory.CreateDirectory(Path.GetDirectoryName(Path.Combine(root, "barn", file))!);
            Write($"barn/{file}", text);
            new Workshop(root, Path.Combine(root, "cache")).Run([new("barn", ["barn"], _ => made.Enqueue(text))]);
            Assert.Equal(times, made.Count);
        }
    }

    [Fact]
    public void A_failure_is_told_once_and_the_rest_is_kept()
    {
        Write("ground", "broken");
        var failures = Assert.Throws<AggregateException>(Run).InnerExceptions;
        Assert.Equal("ground: It fell down.", Assert.Single(failures).Message);
        Write("ground", "ground");
        Run();
        Assert.Equal(["shed", "ground", "upper", "roof"], made);
    }
}
