/*
 * Computes small pictures of light from formulas and packs them into two atlases. AddTo hands each
 * list of sprites to Add, which samples every sprite's Light at its pixels, sets the sprites side
 * by side and adds to the pack a PNG and the markup that says where each one lies. Both atlases
 * have a "Ring", with different formulas.
 */
using SkiaSharp;

namespace Content.Stage;

/// <summary>What beams, flares and spots are drawn with: light by place, black where there is none.</summary>
static class LightSprites
{
    /// <param name="Light">By x and y from -1 to 1, upwards.</param>
    sealed record Sprite(string Name, int Width, int Height, Func<float, float, float> Light);

    static readonly Sprite[]
        Effects =
        [
            new("Beam", 64, 256, Beam),
            new("Flare", 256, 256, Flare),
            new("SpotLight", 128, 128, (x, y) => Soft(x, y) * Soft(x, y)),
            new("LaserBeamSpot", 64, 64, (x, y) => MathF.Exp(-14 * (x * x + y * y)) * Soft(x, y)),
            new("Ring", 128, 128, (x, y) => MathF.Exp(-160 * MathF.Pow(MathF.Sqrt(x * x + y * y) - .8f, 2)) * .9f + .08f * Soft(x, y)),
        ],
        Flares =
        [
            new("Glow", 128, 128, (x, y) => MathF.Pow(Soft(x, y), 3)),
            new("Ring", 128, 128, (x, y) => MathF.Exp(-200 * MathF.Pow(MathF.Sqrt(x * x + y * y) - .82f, 2)) * Soft(x * .8f, y * .8f)),
            new("Ghost", 128, 128, (x, y) => Math.Clamp((.9f - MathF.Sqrt(x * x + y * y)) * 12, 0, 1) * (.35f + .65f * (x * x + y * y))),
            new("Streak", 256, 32, (x, y) => MathF.Pow(1 - MathF.Abs(x), 2) * MathF.Exp(-20 * y * y)),
        ];

    /// <summary>Rises from the lamp: soft across, with a hot thread near it.</summary>
    static float Beam(float x, float y)
    {
        // along is 0 at the lamp and 1 at the far end; across is 1 in the middle and 0 at both
        // sides.
        float along = (y + 1) / 2, across = 1 - x * x, fading = 1 - along;
        // The first factor fades the beam in over its first sixtieth, about four of 256 rows, so
        // it has no hard lower edge. Halfway up the middle the light is (.3125 + .030) / 2, about
        // .17.
        return Math.Clamp(along * 60, 0, 1) * (across * across * fading * (.25f + .75f * fading) + MathF.Pow(across, 6) * MathF.Exp(-7 * along)) / 2;
    }

    /// <summary>A soft disc, a thin flat streak and a white core.</summary>
    static float Flare(float x, float y)
    {
        float r2 = x * x + y * y, streak = MathF.Exp(-MathF.Abs(y) * 60) * MathF.Pow(1 - MathF.Abs(x), 2);
        // At the centre the parts add up to 1.62, hence the limit.
        return MathF.Min(.22f * MathF.Pow(Soft(x, y), 5) + MathF.Exp(-r2 * 420) + .4f * streak, 1);
    }

    /// <summary>
    /// Falls evenly from 1 in the middle to 0 at radius 1, and stays 0 in the corners: (.3, .4)
    /// gives .5.
    /// </summary>
    static float Soft(float x, float y) => MathF.Max(0, 1 - MathF.Sqrt(x * x + y * y));

    public static void AddTo(AssetPack pack)
    {
        Add(pack, "EffectAtlas", Effects);
        Add(pack, "FlareAtlas", Flares);
    }

    static void Add(AssetPack pack, string name, Sprite[] sprites)
    {
        // Keeps light of one sprite from running into the next when the atlas is read between
        // pixels.
        const int Gap = 2;
        using var atlas = new SKBitmap(sprites.Sum(s => s.Width + Gap), sprites.Max(s => s.Height));
        var colors = new SKColor[atlas.Width * atlas.Height];
        // Gaps and the room under lower sprites are never written again, and would otherwise stay
        // transparent.
        Array.Fill(colors, SKColors.Black);
        var list = new System.Text.StringBuilder();
        int left = 0;
        foreach (var sprite in sprites)
        {
            for (int y = 0; y < sprite.Height; y++)
                for (int x = 0; x < sprite.Width; x++)
                {
                    // Takes the middle of each pixel. Rows count downwards but y upwards, so it is
                    // turned round.
                    float light = sprite.Light((x + .5f) / sprite.Width * 2 - 1, 1 - (y + .5f) / sprite.Height * 2);
                    byte tone = (byte)(Color.ToGamma(Math.Clamp(light, 0, 1)) * 255 + .5f);
                    colors[y * atlas.Width + left + x] = new(tone, tone, tone);
                }
            // Sprites hang from the top edge, while Y is the distance from the bottom: SpotLight,
            // 128 high in an atlas of 256, gets X = 324 and Y = 128.
            list.Append($"<SheetPart Name='{sprite.Name}' X='{left}' Y='{atlas.Height - sprite.Height}' Width='{sprite.Width}' Height='{sprite.Height}' />");
            left += sprite.Width + Gap;
        }
        atlas.Pixels = colors;
        using var png = atlas.Encode(SKEncodedImageFormat.Png, 100);
        pack.Add($"Stage/{name}", AssetType.Picture, png.ToArray());
        pack.AddMarkup($"Stage/{name}Sprites",
            $"<LiveSpriteAtlasAsset Texture='Stage/{name}'> <Sprites> {list} </Sprites> </LiveSpriteAtlasAsset>");
    }
}
