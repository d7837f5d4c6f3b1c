/*
 * Checks the way of a shader from its text to pixels: how values are converted, how errors are
 * reported, and how sources are found, reloaded and read by materials. Nearly all tests fill a
 * tiny render texture with Drawing.FullScreen and read a pixel back. Log listeners, the source
 * folder and the resource packs are shared beyond a single test, so listeners and folder are put
 * back by the test that sets them.
 */
namespace Tests.Engine.Graphics;

public sealed class ShaderTests : GraphicsTest
{
    [Fact]
    public void Colours_become_linear_and_come_back_and_vectors_go_out_raw()
    {
        // A property declared as a color is turned into light, one declared as a vector is passed
        // on as it is. The two passes are chosen below by their index, 0 and 1.
        var material = new Material(new Shader("Test", """
            #property color _Color 808080
            #property vector _Vector 0.5 0.5 0.5 1
            #fullscreen Color
            void main() { result = _Color; }
            #fullscreen Vector
            void main() { result = _Vector; }
            """));
        using var screen = new RenderTexture(4, 4, TextureFormat.Color);
        using var light = new RenderTexture(4, 4);
        Drawing.FullScreen(null, screen, material, 0);
        AssertColor(Color.Parse("808080"), screen.ReadPixel(1, 1));
        // This target has no colour format, so the linear value is read as it was written, about
        // .216 for 808080.
        Drawing.FullScreen(null, light, material, 0);
        AssertColor(Color.Parse("808080").ToLinear(), light.ReadPixel(1, 1));
        Drawing.FullScreen(null, screen, material, 1);
        // The raw .5 counts as light and is encoded for the screen: about .735, or 188, which is
        // BC.
        AssertColor(Color.Parse("BCBCBC"), screen.ReadPixel(1, 1));
    }

    /// <summary>
    /// The number after the name is the line in the shader's own text: the unknown word stands in
    /// its fourth line, whatever the engine puts before it.
    /// </summary>
    [Theory]
    [InlineData("", "There is no shader \"Broken\".")]
    [InlineData("#fullscreen\nvoid main()\n{\n    result = nothing;\n}", "Broken:4: ")]
    [InlineData("#property cloud _Sky\n#fullscreen", "Broken:1: #property cloud _Sky: ")]
    [InlineData("#include \"Nowhere\"\n", "Broken:1: #include \"Nowhere\": There is no such file.")]
    public void A_missing_or_broken_shader_is_loud_and_logs_one_line_with_its_place(string text, string message)
    {
        var lines = new List<string>();
        Log.Written += lines.Add;
        var material = new Material(new Shader("Broken", text));
        using var target = new RenderTexture(4, 4, TextureFormat.Color);
        Drawing.FullScreen(null, target, material);
        // Drawn twice, because the error must be logged once and not with each drawing.
        Drawing.FullScreen(null, target, material);
        Log.Written -= lines.Add;
        AssertColor(new(1, 0, 1), target.ReadPixel(1, 1));
        Assert.StartsWith("Error: " + message, Assert.Single(lines));
    }

    [Fact]
    public void One_drawing_fills_several_pictures()
    {
        using var second = new RenderTexture(4, 4, TextureFormat.Rgba32F);
        // Textures in Beside are written along with this one; the first of them takes output
        // location 1. The float format keeps the 7, which eight bits would cut to 1.
        using var first = new RenderTexture(4, 4, TextureFormat.Rgba8, depth: true) { Beside = [second] };
        var material = new Material(
            new Shader("Two",
                "#fullscreen\nlayout(location = 1) out vec4 other;\nvoid main() { result = vec4(1.0, 0.0, 0.0, 1.0); other = vec4(0.0, 7.0, 0.0, 1.0); }"));
        Drawing.FullScreen(null, first, material);
        Assert.Equal((new Vector4(1, 0, 0, 1), new Vector4(0, 7, 0, 1)), (first.ReadPixel(1, 1), second.ReadPixel(1, 1)));
    }

    [Fact]
    public void A_changed_file_is_read_again()
    {
        string folder = Directory.CreateTempSubdirectory("shaders").FullName, file = Path.Combine(folder, "Reloaded.glsl");
        File.WriteAllText(file, "#fullscreen\nvoid main() { result = vec4(1.0, 0.0, 0.0, 1.0); }");
        Shader.SourceFolder = folder;
        var material = new Material(Shader.Find("Reloaded"));
        using var target = new RenderTexture(4, 4, TextureFormat.Color);
        Drawing.FullScreen(null, target, material);
        AssertColor(new(1, 0, 0), target.ReadPixel(0, 0));

        File.WriteAllText(file, "#fullscreen\nvoid main() { result = vec4(0.0, 1.0, 0.0, 1.0); }");
        // Both writes can fall into the same tick of the file system's clock; a time one minute
        // ahead makes the change certain to be seen.
        File.SetLastWriteTimeUtc(file, DateTime.UtcNow.AddMinutes(1));
        // The file is looked at while the loop runs, so it gets some steps before the next
        // drawing.
        for (int i = 0; i < Time.FrameRate; i++) Loop.Step();
        Drawing.FullScreen(null, target, material);
        // Tidies up before the last comparison, so that a failure there leaves neither the folder
        // nor the setting behind.
        Shader.SourceFolder = null;
        Directory.Delete(folder, recursive: true);
        AssertColor(new(0, 1, 0), target.ReadPixel(0, 0));
    }

    [Fact]
    public void A_shader_that_was_asked_for_too_early_is_there_with_its_pack()
    {
        // The material keeps the shader object it gets here, before any source exists, and is not
        // assigned another one; the pack has to bring that same object to life.
        var material = new Material(Shader.Find("Tests/Late"));
        var pack = new AssetPack();
        pack.AddText("Tests/Late", "#fullscreen\nvoid main() { result = vec4(0.0, 1.0, 0.0, 1.0); }");
        Resources.Add(pack);
        Assert.False(Shader.Find("Tests/Late").IsBroken);
        using var target = new RenderTexture(4, 4, TextureFormat.Color);
        Drawing.FullScreen(null, target, material);
        AssertColor(new(0, 1, 0), target.ReadPixel(0, 0));
    }

    [Fact]
    public void Materials_are_read_as_their_shader_declares_them()
    {
        var pack = new AssetPack();
        // The result is written only with the keyword BRIGHT, so the colour below also proves that
        // the markup's keywords arrive.
        pack.AddText("Tests/Tinted", "#property color _Color\n#property vector[2] _Lights\n#keywords BRIGHT\n#fullscreen\nvoid main()\n{\n"
            + "#ifdef BRIGHT\nresult = _Color + _Lights[1];\n#endif\n}");
        pack.Add("Tests/Leaf", AssetType.Markup, "<Material shader=\"Tests/Tinted\" _Color=\"804000\" keywords=\"BRIGHT\" />"u8.ToArray());
        pack.Add("Tests/Wrong", AssetType.Markup, "<Material shader=\"Tests/Tinted\"\n _Colour=\"804000\" />"u8.ToArray());
        Resources.Add(pack);
        var material = Resources.Load<Material>("Tests/Leaf")!;
        material.SetArray("_Lights", [default, new Vector4(0, 0, 1, 0)]);
        using var target = new RenderTexture(4, 4, TextureFormat.Color);
        Drawing.FullScreen(null, target, material);
        // 804000 from the markup plus full blue from the second light gives 8040FF.
        AssertColor(Color.Parse("8040FF"), target.ReadPixel(0, 0));
        // An undeclared property is refused when the material is loaded, not when its pack is
        // added, and the message begins with the asset's name.
        Assert.StartsWith("Tests/Wrong:", Assert.Throws<MarkupException>(() => Resources.Load<Material>("Tests/Wrong")).Message);
    }
}
