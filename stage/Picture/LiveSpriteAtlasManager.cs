namespace DALU2.Live;

/// <summary>Sprites that things made of light and shadow on the stage are drawn with. Its name is that of its texture, without folders.</summary>
public sealed class LiveSpriteAtlasAsset : SpriteSheet;

/// <summary>Finds the stage's sprites by their paths, as in "EffectAtlas/SpotLight".</summary>
public sealed class LiveSpriteAtlasManager : StageSingleton<LiveSpriteAtlasManager>
{
    sealed record Atlas(Texture Texture)
    {
        public List<string> SpriteNames { get; } = [];
    }

    [Authored] List<LiveSpriteAtlasAsset> _spriteAtlasAssetsCommon = [], _spriteAtlasAssetsMV = [];

    readonly OrderedDictionary<string, Atlas> atlases = [];
    readonly Dictionary<string, (SheetPart Sprite, Vector4 Place)> sprites = [];
    bool isLoaded;

    /// <summary>In the order in which they were loaded, like the names of sprites.</summary>
    public IReadOnlyList<string> GetAtlasNames() => Loaded.atlases.Keys;

    public IReadOnlyList<string> GetSpriteNames(string atlasName) => Loaded.atlases.TryGetValue(atlasName, out var atlas) ? atlas.SpriteNames : [];

    public Texture? GetAtlasTexture(string atlasName) => Loaded.atlases.GetValueOrDefault(atlasName)?.Texture;

    public bool HasSprite(string spritePath) => Loaded.sprites.ContainsKey(spritePath);

    public bool HasSprite(string atlasName, string spriteName) => HasSprite(PathOf(atlasName, spriteName));

    public SheetPart? GetSprite(string spritePath) => Loaded.sprites.GetValueOrDefault(spritePath).Sprite;

    public SheetPart? GetSprite(string atlasName, string spriteName) => GetSprite(PathOf(atlasName, spriteName));

    /// <summary>Left, bottom, width and height as shares of the texture; all zero when there is no such sprite.</summary>
    public Vector4 GetSpriteUV(string spritePath) => Loaded.sprites.GetValueOrDefault(spritePath).Place;

    public Vector4 GetSpriteUV(string atlasName, string spriteName) => GetSpriteUV(PathOf(atlasName, spriteName));

    /// <summary>Where a sprite lies in the texture of that atlas; those of others aren't found.</summary>
    public static bool TryFind(string atlasName, string spritePath, out Vector4 place)
    {
        place = default;
        if (!HasInstance || !Instance.HasSprite(spritePath)) return false;
        if (!spritePath.StartsWith(atlasName, StringComparison.Ordinal) || spritePath[atlasName.Length] != '/') return false;
        place = Instance.GetSpriteUV(spritePath);
        return true;
    }

    static string PathOf(string atlasName, string spriteName) => $"{atlasName}/{spriteName}";

    LiveSpriteAtlasManager Loaded
    {
        get
        {
            LoadSpritesIfNeeded();
            return this;
        }
    }

    public void LoadSpritesIfNeeded()
    {
        if (isLoaded) return;
        isLoaded = true;
        foreach (var asset in _spriteAtlasAssetsCommon.Union(_spriteAtlasAssetsMV))
        {
            if (asset.Texture is not { } texture) continue;
            string name = Path.GetFileName(texture.Name).Split('.')[0];
            var atlas = atlases[name] = new(texture);
            foreach (var sprite in asset.Sprites)
            {
                string path = PathOf(name, sprite.Name);
                atlas.SpriteNames.Add(sprite.Name);
                if (sprites.TryAdd(path, (sprite, asset.PlaceOf(sprite)))) continue;
                Log.Error($"ロードに失敗しました。同じ名前のスプライトが既に存在します : {path}");
                return;
            }
        }
    }

    protected override void OnStarted() => LoadSpritesIfNeeded();
}
