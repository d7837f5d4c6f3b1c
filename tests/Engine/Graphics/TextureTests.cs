/*
 * Checks textures on their way into and out of pictures: files, mipmaps, multisampling, the
 * camera's depth and sprite sheets. The tests draw into the 16 by 16 target of the base class and
 * compare pixels whose colour would differ if a picture were upside down, averaged wrongly or
 * taken from the wrong place.
 */
namespace Tests.Engine.Graphics;

public sealed class TextureTests : PictureTest
{
    [Fact]
    public void A_picture_survives_the_way_to_a_file_and_back()
    {
        // Raised by half its height, the square covers only the upper half of the picture, so a
        // flip on the way would swap the two colours compared below.
        AddSquare(1, Red).Transform.Position = new(0, 1.5f, 1);
        Camera.ClearColor = Color.Parse("204060");
        Camera.Render();
        using var pixels = Target.Read();
        var texture = Texture.Decode(pixels.ToPng(), "Tests/picture.sharp");
        using var copy = new RenderTexture(16, 16, TextureFormat.Color);
        Drawing.Copy(texture, copy);
        AssertColor(Red, copy.ReadPixel(8, 2));
        AssertColor(Color.Parse("204060"), copy.ReadPixel(8, 13));
        Assert.Throws<InvalidDataException>(() => Texture.Decode([1, 2, 3], "noise"));
    }

    [Fact]
    public void From_afar_black_and_white_mix_as_light_does()
    {
        // Texels are white where column plus row is even. Each target pixel covers 4 by 4 of them,
        // half white: half the light is BC on screen, while averaging the bytes would give 80.
        var squares = new Texture(64, 64, pixels: [.. Enumerable.Range(0, 64 * 64).SelectMany(i =>
            (byte[])((i + i / 64) % 2 == 0 ? [255, 255, 255, 255] : [0, 0, 0, 255]))], mipmaps: true);
        Drawing.Copy(squares, Target);
        AssertColor(Color.Parse("BCBCBC"), Target.ReadPixel(5, 5));
    }

    [Fact]
    public void Edges_are_smooth_with_several_samples()
    {
        // The tilt lets the edges cross pixels at a slant, so that some are covered in part. With
        // one sample a pixel is either inside or outside; with four it can be between.
        AddSquare(1, Color.White).Transform.LocalAngles = new(0, 0, 30);
        (Camera.IsOrthographic, Camera.OrthographicSize) = (true, 3);
        Camera.Render();
        Assert.Empty(HalfCovered(Target));
        Camera.Target = new(16, 16, TextureFormat.Color, samples: 4);
        Camera.Render();
        Assert.NotEmpty(HalfCovered(Camera.Target));

        static IEnumerable<float> HalfCovered(RenderTexture target) =>
            Enumerable.Range(0, 16).Select(x => target.ReadPixel(x, 8).X).Where(light => light is > .1f and < .9f);
    }

    [Fact]
    public void Depth_can_be_read_while_more_is_drawn()
    {
        AddSquare(2, Red);
        // Drawn after the opaque square and in front of it, this one paints the depth it finds in
        // the texture.
        AddSquare(1, default, new Shader("Depth", """
            #queue 3000
            #ztest Always
            #pass
            #vertex
            void main() { gl_Position = _ViewProjection * toWorld() * vec4(position, 1.0); }
            #fragment
            uniform sampler2D _CameraDepthTexture;
            void main() { result = vec4(vec3(texture(_CameraDepthTexture, gl_FragCoord.xy * _TargetSize.zw).r), 1.0); }
            """), 3000);
        Camera.SharesDepth = true;
        (Camera.Near, Camera.Far, Camera.IsOrthographic) = (0, 4, true);
        // From 0 to 4 metres an orthographic depth is linear: the square at 2 metres gives .5. The
        // nearer square's own depth would be a quarter of the way instead.
        Camera.OrthographicSize = 1;
        AssertShows(new Color(.5f, .5f, .5f).ToGamma());
    }

    [Fact]
    public void A_sprite_shows_its_part_of_the_sheet()
    {
        var sheet = new SpriteSheet
        {
            Texture = new(4, 4, pixels: [.. Enumerable.Range(0, 16).SelectMany(i =>
                (byte[])(i % 4 >= 2 && i / 4 < 2 ? [0, 255, 0, 255] : [255, 0, 0, 255]))]),
            Sprites = [new() { Name = "leaf", X = 2, Y = 2, Width = 2, Height = 2 }],
        };
        // The green texels are in the first two rows, which are the upper ones, and the sprite has
        // Y = 2: sheets count from the bottom. As parts of the sheet, 2 / 4 is .5.
        Assert.Equal(new(.5f, .5f, .5f, .5f), sheet.PlaceOf("leaf"));
        var sprite = new SceneObject("Leaf").Add<SpriteRenderer>();
        (sprite.Sheet, sprite.Part, sprite.Height) = (sheet, "leaf", 3);
        // Only the copy is left to be drawn, so it must have taken over sheet, part and height.
        sprite.Object.Copy().Transform.Position = new(0, 0, 1);
        sprite.Object.DestroyNow();
        AssertShows(Green);
    }
}
