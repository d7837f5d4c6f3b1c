/*
 * Checks how sprites are looked up by atlas and path, how materials are shared by type, and how
 * texture coordinates are weighted for quads that aren't rectangles. The class is its own asset
 * source: Make builds a component from markup, and the assets named there come from Load. The
 * tests of coordinates need no scene and call the static helpers directly.
 */
using Material = DALU2.Live.LiveSharedMaterialManager.MaterialType;

namespace Tests.Stage;

/// <summary>What the stage's lights and shadows share: sprites, materials, and how textures lie on them.</summary>
public sealed class SharedLightTests : WorldTest, IAssetSource
{
    /// <summary>
    /// Any name but Glow yields an atlas, so markup can name as many as it likes. Faulty differs in
    /// having Spot twice, with Ring after the repetition.
    /// </summary>
    object? IAssetSource.Load(string name, Type type) => name == "Glow" ? new Shader("Glow", "#pass\n#vertex\nvoid main() { }\n#fragment\nvoid main() { }")
        : new LiveSpriteAtlasAsset
        {
            Texture = new(256, 256) { Name = $"Stage/{name}.data" },
            Sprites =
            [
                new() { Name = "Spot", X = 64, Y = 128, Width = 32, Height = 32 },
                new() { Name = name == "Faulty" ? "Spot" : "Beam" }, new() { Name = "Ring" },
            ],
        };

    T Make<T>(string markup) where T : Component => new Template($"<Object>{markup}</Object>", "stage", this).Instantiate().Get<T>()!;

    [Fact]
    public void Sprites_are_found_by_their_paths()
    {
        var sprites = Make<LiveSpriteAtlasManager>("""
            <LiveSpriteAtlasManager> <_spriteAtlasAssetsCommon> <A value="Effects" /> </_spriteAtlasAssetsCommon>
              <_spriteAtlasAssetsMV> <A value="Faulty" /> <A value="Flares" /> </_spriteAtlasAssetsMV> </LiveSpriteAtlasManager>
            """);
        // Pixels are divided by the texture's size of 256: 64 / 256 = .25, 128 / 256 = .5, 32 /
        // 256 = .125.
        Assert.Equal(new(.25f, .5f, .125f, .125f), sprites.GetSpriteUV("Effects/Spot"));
        Assert.True(LiveSpriteAtlasManager.TryFind("Effects", "Effects/Spot", out _));
        Assert.False(LiveSpriteAtlasManager.TryFind("Faulty", "Effects/Spot", out _));
        Assert.Equal(32, sprites.GetSprite("Effects", "Spot")!.Width);
        Assert.Equal(["Spot", "Beam", "Ring"], sprites.GetSpriteNames("Effects"));
        Assert.Equal((default, null, false), (sprites.GetSpriteUV("Effects/Sun"), sprites.GetAtlasTexture("Suns"), sprites.HasSprite("", "Spot")));
        // A name that comes twice ends the loading.
        Assert.Equal(["Effects", "Faulty"], sprites.GetAtlasNames());
        // Faulty keeps the Spot that came before the repeated name, but Ring after it is missing,
        // and so is the whole atlas Flares.
        Assert.Equal((true, false), (sprites.HasSprite("Faulty/Spot"), sprites.HasSprite("Faulty/Ring")));
    }

    [Fact]
    public void Lights_of_a_kind_share_a_material()
    {
        var materials = Make<LiveSharedMaterialManager>("<LiveSharedMaterialManager _lightObjectGradationSourceShader='Glow' />");
        var shared = materials.Get(Material.LightObjectGradationSourceHorizontalLightness);
        Assert.Same(shared, materials.Get(Material.LightObjectGradationSourceHorizontalLightness));
        Assert.Equal(["_HORIZONTAL", "_USE_LIGHTNESS_BLEND"], shared.Keywords.Names.Order());
        Assert.Null(materials.GetShader((Material)7));
        // Switching the manager off ends the sharing: the next request gets another material, so
        // one kept from before is no longer the shared one.
        materials.Enabled = false;
        Assert.NotSame(shared, materials.Get(Material.LightObjectGradationSourceHorizontalLightness));
    }

    /// <summary>Wherever the diagonals cross, both triangles of the quad show the middle of the texture.</summary>
    [Theory]
    [InlineData(0, 0, 2, 0, 0, 1, 2, 1, 2)]
    [InlineData(0, 0, 4, 0, 1, 1, 3, 1, 3)]
    [InlineData(-1, 0, 3, 1, 0, 4, 1, 2, 0)]
    public void A_texture_does_not_bend_along_the_diagonal(float x0, float y0, float x1, float y1, float x2, float y2, float x3, float y3, double weight)
    {
        Vector3 a = new(x0, y0, 5), b = new(x1, y1, 5), c = new(x2, y2, 5), d = new(x3, y3, 5);
        Vector3 atA = new(0, 0, 0), atB = new(1, 0, 0), atC = new(0, 1, 0), atD = new(1, 1, 0);
        LiveMeshUtil.ComputeQuadrilateralUV(ref atA, ref atB, ref atC, ref atD, a, b, c, d);
        // A weight of 0 in the data means that none is expected. In that case d lies inside the
        // triangle of the others, and the diagonals meet beyond it, at 1.25 of the way from a to
        // d.
        if (weight > 0) Assert.Equal(weight, atA.Z, 1e-4f);
        // Solves a + rising * (d - a) = b + falling * (c - b) by cross products. For the second
        // quad cross is 6 and both shares are 4 / 6, so a's weight is 1 / (1 - 2 / 3) = 3.
        float cross = (d.X - a.X) * (c.Y - b.Y) - (d.Y - a.Y) * (c.X - b.X);
        float rising = ((b.X - a.X) * (c.Y - b.Y) - (b.Y - a.Y) * (c.X - b.X)) / cross,
            falling = ((b.X - a.X) * (d.Y - a.Y) - (b.Y - a.Y) * (d.X - a.X)) / cross;
        // Z is interpolated along with the coordinates and divided out afterwards, as a shader
        // would do for a pixel. Lerp goes on beyond 1, which the third quad needs.
        foreach (var seen in new[] { Vector3.Lerp(atA, atD, rising), Vector3.Lerp(atB, atC, falling) })
            Assert.True(Vector2.Distance(new(.5f), new Vector2(seen.X, seen.Y) / seen.Z) < 1e-4f, $"{seen}");
    }

    [Fact]
    public void A_beam_that_grows_narrower_keeps_its_texture_straight()
    {
        Vector3 a = new(0, 0, 0), b = new(1, 0, 0), c = new(0, 1, 0), d = new(1, 1, 0);
        // From width 2 to 1, u is multiplied by the weights 3 and 1.5, while v stays as it was. So
        // u has to be divided by Z, but v must not be.
        LiveMeshUtil.ComputeTrapezoidUV(2, 1, ref a, ref b, ref c, ref d);
        Assert.Equal([new(0, 0, 3), new(3, 0, 3), new(0, 1, 1.5f), new(1.5f, 1, 1.5f)], new[] { a, b, c, d });
    }
}
