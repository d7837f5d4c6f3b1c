/*
 * Keeps a record for each character of which material slots throw offset shadows and which receive
 * them, with a sphere around the head for the visibility test. OffsetShadowCamera reads the
 * records whenever it draws its map. A new list enters itself in CharaAnimator.Registries and then
 * scans the scenes for characters that are already there. Registration sorts the slots by two
 * integer material properties and replaces an earlier record of the same owner.
 */
namespace Tavit;

/// <summary>All characters that throw shadows on themselves. The scene has one list; it is made when it is first needed.</summary>
public sealed class OffsetShadowCasters : Component, ICharacterRegistry
{
    public const float DefaultHeadRadius = .2f;
    const string HeadName = "Head";

    static readonly PropertyId CastOffsetShadow = "_CastOffsetShadow", ReceiveOffsetShadow = "_ReceiveOffsetShadow";
    static OffsetShadowCasters? instance;

    /// <summary>One material slot.</summary>
    public readonly record struct SubMeshInfo(Renderer Renderer, int SubMeshIndex)
    {
        public bool IsDrawn => Renderer.IsAlive && Renderer.IsActive;
    }

    /// <param name="HeadBone">Where this is seen, the character is.</param>
    public sealed record CharacterRecord(SceneObject Owner, Transform HeadBone, float HeadRadius, SubMeshInfo[] Casters, SubMeshInfo[] Receivers)
    {
        /// <summary>
        /// The matrix rows are the bone's scaled axes, and the longest one sets the radius, so
        /// uneven scaling can't make the sphere too small. The squares are compared first and the
        /// root is taken once: a scale of (1, 2, 1) gives squares 1, 4, 1, and a radius of 0.2
        /// becomes 0.4.
        /// </summary>
        public float GetWorldScaledRadius()
        {
            var world = HeadBone.World;
            return HeadRadius * MathF.Sqrt(MathF.Max(MathF.Max(Length(world.M11, world.M12, world.M13), Length(world.M21, world.M22, world.M23)),
                Length(world.M31, world.M32, world.M33)));

            static float Length(float x, float y, float z) => x * x + y * y + z * z;
        }

        /// <summary>
        /// Read anew for each map, as renderers come and go after registration. One drawn slot of
        /// each kind is enough.
        /// </summary>
        public bool HasActiveRenderers => Owner.IsAlive && Owner.IsActive && HeadBone.IsAlive
            && Array.Exists(Receivers, static slot => slot.IsDrawn) && Array.Exists(Casters, static slot => slot.IsDrawn);
    }

    readonly List<CharacterRecord> characterRecords = new(16);

    public IReadOnlyList<CharacterRecord> CharacterRecords => characterRecords;

    public static OffsetShadowCasters Instance => instance.Alive() ?? SlowAcquireInstance();

    /// <summary>Looks for the list, and makes one where there is none.</summary>
    /// <param name="owner">The list lives as long as this; otherwise as long as the camera that draws the shadows.</param>
    public static OffsetShadowCasters SlowAcquireInstance(SceneObject? owner = null) =>
        instance = instance.Alive() ?? Scene.FindAnywhere<OffsetShadowCasters>()
            ?? (owner ?? Scene.FindAnywhere<OffsetShadowCamera>()?.Object ?? new SceneObject(nameof(OffsetShadowCasters))).Add<OffsetShadowCasters>();

    /// <summary>
    /// Only asks, whereas Instance would make a list.
    /// </summary>
    public static bool HasInstance => instance.Alive() != null;

    /// <summary>
    /// Hidden renderers are taken too, so they count as soon as they are shown, without registering
    /// again.
    /// </summary>
    public void RegisterCharacter(SceneObject root, float headRadius = DefaultHeadRadius) =>
        RegisterCharacter(root, root.FindAll<Renderer>(inactive: true), headRadius);

    /// <summary>Replaces what was known of the same character.</summary>
    public void RegisterCharacter(SceneObject root, IReadOnlyList<Renderer> renderers, float headRadius)
    {
        if (renderers.Count == 0) return;
        List<SubMeshInfo> casters = [], receivers = [];
        foreach (var renderer in renderers)
            for (int i = 0; i < renderer.Materials.Length; i++)
            {
                if (Take(renderer, i, CastOffsetShadow)) casters.Add(new(renderer, i));
                if (Take(renderer, i, ReceiveOffsetShadow)) receivers.Add(new(renderer, i));
            }
        // A shadow needs both sides. This returns before unregistering, so an earlier record of
        // the character stays.
        if (casters.Count == 0 || receivers.Count == 0)
        {
            Log.Warning($"<b>{root}</b> : {(casters.Count == 0 ? "落ち影を落とすレンダラーがありません" : "落ち影を受けるレンダラーがありません")}");
            return;
        }
        // Keeps one record per owner; a second would have the character drawn twice into the map.
        UnregisterCharacter(root);
        characterRecords.Add(new(root, FindHeadBone(root), headRadius, [.. casters], [.. receivers]));
    }

    /// <summary>All slots are drawn with the same material, so each carries its own value with it.</summary>
    static bool Take(Renderer renderer, int slot, PropertyId property)
    {
        if (renderer.Materials[slot]?.GetInt(property) is null or 0) return false;
        // Copied at registration: a later change in the material shows only after registering
        // again.
        renderer.SlotValues(slot).Set(property, renderer.Materials[slot]!.GetInt(property));
        return true;
    }

    /// <summary>Begins the list anew with all characters that are there.</summary>
    public void RegisterAllCastersInScene()
    {
        // Characters without a CharaAnimator that were registered by hand are dropped here and not
        // found again.
        characterRecords.Clear();
        foreach (var scene in Scene.All)
            foreach (var character in scene.FindAll<CharaAnimator>()) RegisterCharacter(character.Object);
    }

    public void UnregisterCharacter(SceneObject root) => characterRecords.RemoveAll(record => record.Owner == root);

    public void UnregisterAllCharacters() => characterRecords.Clear();

    static Transform FindHeadBone(SceneObject root)
    {
        // Tries the bone path, then a renderer whose whole name is Head in any case, and last the
        // root, around which the sphere then lies.
        if (root.Transform.Find(Costumes.Costuming.HeadBonePath) is { } head) return head;
        var renderer = root.FindAll<Renderer>(inactive: true).Find(r => r.Object.Name.Equals(HeadName, StringComparison.OrdinalIgnoreCase));
        if (renderer != null) return renderer.Transform;
        Log.Warning($"<b>{root}</b> : Head bone not found: <b>{HeadName}</b>");
        return root.Transform;
    }

    void ICharacterRegistry.UnregisterCharacter(SceneObject rootObject, IReadOnlyList<Renderer> renderers) => UnregisterCharacter(rootObject);

    protected override void OnCreated()
    {
        // A living list keeps its place; a second one doesn't take over.
        instance = instance.Alive() ?? this;
        CharaAnimator.Registries.Add(this);
        RegisterAllCastersInScene();
    }

    protected override void OnDestroyed()
    {
        CharaAnimator.Registries.Remove(this);
        // Another list may be the current one and must not be forgotten.
        if (instance == this) instance = null;
    }
}
