/*
 * Checks how the finished screen is put together. The first test draws one quad through a
 * QuadBatch while the screen is captured, and reads from single pixels which way up textures stand
 * and how transparency blends. The second checks, without drawing, which part of a window the
 * picture takes.
 */
using SkiaSharp;

namespace Tests.Engine.Graphics;

public sealed class ScreenTests : GraphicsTest
{
    /// <summary>
    /// One corner as it goes to the graphics card; the shader below reads the three values as
    /// position, uv0 and color.
    /// </summary>
    record struct Corner(Vector2 Position, Vector2 Uv0, uint Color);

    [Fact]
    public void Quads_show_textures_as_on_screen_with_their_top_up()
    {
        // Positions are pixels counted from the lower left: at a width of 640, x = 100 becomes 100
        // / 640 * 2 - 1 = -.6875.
        var material = new Material(new Shader("Interface", """
            #property picture _MainTex White
            #cull Off
            #ztest Always
            #zwrite Off
            #blend SourceAlpha OneMinusSourceAlpha
            #pass Quad
            varying vec2 uv;
            varying vec4 tint;
            #vertex
            void main() { uv = uv0.xy; tint = color; gl_Position = vec4(position.xy * _TargetSize.zw * 2.0 - 1.0, 0.0, 1.0); }
            #fragment
            void main() { result = tint * texture(_MainTex, uv); }
            """));
        // Red above, grey below; then the right pixel of the lower row becomes blue.
        var picture = new Texture(2, 2, TextureFormat.Color, [255, 0, 0, 255, 255, 0, 0, 255, 128, 128, 128, 255, 128, 128, 128, 255])
            { Filter = TextureFilter.Nearest };
        picture.Update(1, 1, 1, 1, [0, 0, 255, 255]);
        material.Set("_MainTex", picture);
        var batch = new QuadBatch<Corner>();
        void DrawInterface()
        {
            batch.Clear();
            var quad = batch.Add();
            for (int i = 0; i < 4; i++)
            {
                // Goes around the quad: (0, 0), (1, 0), (1, 1), (0, 1).
                var corner = new Vector2(i is 1 or 2 ? 1 : 0, i >= 2 ? 1 : 0);
                quad[i] = new(corner * 100, corner, Color.White.WithAlpha(.5f).Packed);
            }
            batch.Draw(material, 0, batch.Count);
        }

        Screen.Drawing += DrawInterface;
        var before = GraphicsDevice.Counts;
        using var screen = Screen.Capture();
        Screen.Drawing -= DrawInterface;

        Assert.Equal((640, 360), (screen.Width, screen.Height));
        // The handler ran during the capture, and the quad took a single call.
        Assert.Equal(1, (GraphicsDevice.Counts - before).Draws);
        // Half transparent over black, blended as seen.
        AssertNear(new SKColor(128, 0, 0), screen.GetPixel(25, 285));
        // Half of 128 is 64 when bytes are blended; blending light instead would give about 92.
        // The capture counts rows from the top, so row 335 of 360 lies 25 pixels above the bottom,
        // in the quad's lower half.
        AssertNear(new SKColor(64, 64, 64), screen.GetPixel(25, 335));
        AssertNear(new SKColor(0, 0, 128), screen.GetPixel(75, 335));
        AssertNear(SKColors.Black, screen.GetPixel(125, 335));

        static void AssertNear(SKColor expected, SKColor actual) => AssertColor(Color.FromVector(ToVector(expected)), ToVector(actual));

        static Vector4 ToVector(SKColor color) => new Vector4(color.Red, color.Green, color.Blue, color.Alpha) / 255;
    }

    /// <summary>
    /// A window that is too wide is cut to 19.5:9, one too high to 4:3, and the rest is shared
    /// evenly: (3000 - 1950) / 2 = 525 and (1000 - 750) / 2 = 125. Shapes between the two are
    /// filled whole, and an empty window gives an empty picture.
    /// </summary>
    [Theory]
    [InlineData(1334, 750, 0, 0, 1334, 750)]
    [InlineData(3000, 900, 525, 0, 1950, 900)]
    [InlineData(1000, 1000, 0, 125, 1000, 750)]
    [InlineData(0, 0, 0, 0, 0, 0)]
    public void The_picture_keeps_a_shape_that_the_game_is_made_for(int width, int height, int x, int y, int pictureWidth, int pictureHeight) =>
        Assert.Equal(SKRectI.Create(x, y, pictureWidth, pictureHeight), Screen.Fit(width, height));
}
