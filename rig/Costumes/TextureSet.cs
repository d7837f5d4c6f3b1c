namespace Tavit;

/// <summary>Other textures for some materials of a character, and other meshes: a variant of his outfit.</summary>
public sealed class TextureSet : DataAsset
{
    public sealed class MaterialEntry
    {
        [Authored] public string materialName = "";
        [Authored] public TextureEntry[] textureEntries = [];

        public override string ToString() => materialName;
    }

    public sealed class TextureEntry
    {
        [Authored] public string propertyName = "";
        [Authored] public Texture? texture;

        public override string ToString() => $"{propertyName} : {texture}";
    }

    [Authored] string characterName = "", costumeName = "";
    [Authored] MaterialEntry[] materialEntries = [];
    [Authored] MeshSet? meshSet;

    public string CharacterName { get => characterName; set => characterName = value; }

    public string CostumeName { get => costumeName; set => costumeName = value; }

    public MaterialEntry[] MaterialEntries { get => materialEntries; set => materialEntries = value; }

    public MeshSet? MeshSet { get => meshSet; set => meshSet = value; }

    /// <summary>Puts the set on top of those that the character already wears. A set without materials isn't worn.</summary>
    public void ApplyTo(SceneObject? rootObject)
    {
        if (rootObject == null || materialEntries.Length == 0) return;
        rootObject.GetOrAdd<TextureSetter>().AddSet(this);
    }
}
