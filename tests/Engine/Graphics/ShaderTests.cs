using Engine;
using Xunit;

namespace Tests.Engine.Graphics;

public sealed class ShaderTests : GraphicsTest
{
    [Fact]
    public void Colours_become_linear_and_come_back_and_vectors_go_out_raw()
    {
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
        Drawing.FullScreen(null, light, material, 0);
        AssertColor(Color.Parse("808080").ToLinear(), light.ReadPixel(1, 1));
        Drawing.FullScreen(null, screen, material, 1);
        AssertColor(Color.Parse("BCBCBC"), screen.ReadPixel(1, 1));
    }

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
        Drawing.FullScreen(null, target, material);
        Log.Written -= lines.Add;
        AssertColor(new(1, 0, 1), target.ReadPixel(1, 1));
        Assert.StartsWith("Error: " + message, Assert.Single(lines));
    }
}
