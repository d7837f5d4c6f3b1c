/*
 * Keeps figures in order of their depth before a camera, in two separate ways.
 * RenderCharacterTargets moves one figure at a time to a layer of its own, renders it with a
 * second camera into a shared picture, and has that picture blended over the main camera's.
 * CharacterStencilSorterBehaviour draws nothing itself and only writes rising stencil numbers for
 * the material slots. Both work in the Camera.Culling event of their own camera while they are
 * enabled, and both sort with PerformerOrder, which also tells the second one whether there is
 * anything to write.
 */
using Tavit.SceneObjectExtensions;

namespace Tavit;

/// <summary>
/// Draws figures one after the other into a picture of their own, the farthest first, whatever depth says: nobody's hand goes through the one
/// before him. The camera of its object shows the picture over its own.
/// </summary>
public sealed class RenderCharacterTargets : Component
{
    static readonly PropertyId BlendTex = "_BlendTex";

    /// <summary>One figure's objects, and the layers that they had.</summary>
    sealed class Figure(SceneObject root, Transform place)
    {
        /// <summary>
        /// Taken once at registration: renderers added below the root later are neither moved nor
        /// reset.
        /// </summary>
        readonly (SceneObject Object, int Layer)[] parts = [.. root.FindAll<Renderer>(inactive: true).Select(renderer => (renderer.Object, renderer.Object.Layer))];

        public SceneObject Root => root;

        public float Depth { get; set; }

        public Vector3 Place => place.Position;

        public void SetLayers(int layer)
        {
            foreach (var (part, _) in parts) part.Layer = layer;
        }

        public void ResetLayers()
        {
            foreach (var (part, layer) in parts) part.Layer = layer;
        }
    }

    /// <summary>Who is there from the start.</summary>
    public sealed class CharacterWithRootTransform
    {
        [Authored] public SceneObject character = null!;
        [Authored] public Transform positionTransform = null!;
    }

    /// <summary>Lays the figures, as _BlendTex, over the camera's picture.</summary>
    [Authored] public Shader? effectShader;
    [Authored] public int renderLayer = 28, hiddenLayer = 29;
    [Authored] public bool depthSortCharacters = true;
    [Authored] AutoRenderTarget autoRenderTarget = new() { IsAlwaysFine = true };
    [Authored] CharacterWithRootTransform[] initialRenderedCharacters = [];

    readonly List<Figure> figures = [];
    readonly CommandList blend = new();
    Camera mainCamera = null!, figureCamera = null!;
    Material? effect;

    /// <summary>The figures alone.</summary>
    public RenderTexture? Picture => autoRenderTarget.RenderTarget;

    protected override void OnCreated()
    {
        mainCamera = Object.Get<Camera>() ?? throw new InvalidOperationException($"{this} has no camera.");
        figureCamera = new SceneObject($"{Object.Name}RenderCharacterTargetsCamera", Transform).Add<Camera>();
        (figureCamera.Enabled, figureCamera.ClearColor) = (false, Color.Clear);
        foreach (var initial in initialRenderedCharacters) RegisterCharacter(initial.character, initial.positionTransform);
    }

    protected override void OnEnabled()
    {
        Camera.Culling += OnCulling;
        mainCamera.Attach(HookPoint.BeforeImageEffects, blend);
    }

    protected override void OnDisabled()
    {
        Camera.Culling -= OnCulling;
        mainCamera.Detach(HookPoint.BeforeImageEffects, blend);
        foreach (var figure in figures) figure.ResetLayers();
    }

    /// <param name="positionTransform">By which he is near or far.</param>
    public void RegisterCharacter(SceneObject rootObject, Transform positionTransform)
    {
        if (!figures.Exists(figure => figure.Root == rootObject)) figures.Add(new(rootObject, positionTransform));
    }

    public void UnregisterCharacter(SceneObject rootObject)
    {
        if (figures.Find(figure => figure.Root == rootObject) is not { } figure)
        {
            Log.Warning($"UnregisterCharacter: キャラクターが登録されていません\n{rootObject}");
            return;
        }
        figure.ResetLayers();
        figures.Remove(figure);
    }

    protected override void OnDestroyed() => autoRenderTarget.Dispose();

    void OnCulling(Camera camera)
    {
        // The event is static, so other cameras can raise it too, and rendering figureCamera below
        // must not start this work again.
        if (camera != mainCamera) return;
        PrepareEffect();
        figures.RemoveAll(static figure => !figure.Root.IsAlive);
        if (figures.Count == 0 || autoRenderTarget.AcquireRenderTexture(mainCamera) is not { } target)
        {
            // Without this the effect would go on laying the last picture over the view.
            effect?.Set(BlendTex, Texture.Clear);
            return;
        }
        (figureCamera.View, figureCamera.Projection) = (mainCamera.View, mainCamera.Projection);
        (figureCamera.Target, figureCamera.CullingMask) = (target, 1u << renderLayer);
        if (depthSortCharacters)
        {
            // The squared distance sorts the same as the distance. It is stored first because the
            // sort asks for it again and again.
            foreach (var figure in figures) figure.Depth = Vector3.DistanceSquared(Transform.Position, figure.Place);
            PerformerOrder.SortFartherFirst(figures, static figure => figure.Depth);
        }
        for (int i = 0; i < figures.Count; i++)
        {
            // One figure is visible to figureCamera while the others wait on hiddenLayer. After
            // the last round they stay on these layers; only ResetLayers gives the old ones back.
            for (int other = 0; other < figures.Count; other++) figures[other].SetLayers(other == i ? renderLayer : hiddenLayer);
            // Colour is cleared only before the first figure, depth before each one, so a later
            // figure covers the earlier ones wherever they stand. Squared distances of 4, 25 and 9
            // are drawn as 25, 9, 4.
            figureCamera.ClearMode = i == 0 ? ClearMode.ColorAndDepth : ClearMode.Depth;
            figureCamera.Render();
        }
        effect?.Set(BlendTex, target);
    }

    void PrepareEffect()
    {
        // The command is recorded a single time, together with the material; later frames change
        // only its _BlendTex.
        if (effect != null || effectShader == null) return;
        effect = new(effectShader);
        blend.FullScreen(CommandTexture.None, CommandTexture.CameraTarget, effect);
    }
}

/// <summary>Gives figures numbers for the stencil, the farthest one the lowest, whenever their order before the camera changes.</summary>
public sealed class CharacterStencilSorterBehaviour : Component
{
    static readonly PropertyId StencilProperty = "_StencilValue";

    /// <param name="Groups">His material slots, those of one number together.</param>
    sealed record Entry(Transform Hips, List<RendererWithMaterialIndex>[] Groups)
    {
        public float Depth;
    }

    readonly List<Entry> entries = [];
    readonly List<Entry> order = [];
    Camera? camera;

    protected override void OnEnabled()
    {
        camera = Object.Get<Camera>();
        Camera.Culling += OnCulling;
    }

    protected override void OnDisabled() => Camera.Culling -= OnCulling;

    /// <summary>Call it when performers have come or gone.</summary>
    public void FindAllStencilCharacters()
    {
        ClearEntries();
        foreach (var animator in Scene.All.SelectMany(scene => scene.FindAll<Animator>()))
        {
            if (animator.Object.FindChildByName("Hips") is not { } hips) continue;
            var slots = RendererWithMaterialIndex.FindWhere(animator.Object.FindAll<Renderer>(inactive: true), material => material.Shader.Declares(StencilProperty));
            // Slots that share a number in their materials stay together, and lower numbers come
            // first, so a figure's own inner order survives the renumbering.
            var groups = slots.GroupBy(slot => slot.renderer!.Materials[slot.materialIndex]!.GetInt(StencilProperty)).OrderBy(group => group.Key);
            if (slots.Count > 0) entries.Add(new(hips, [.. groups.Select(group => group.ToList())]));
        }
    }

    public void ClearEntries()
    {
        entries.Clear();
        order.Clear();
    }

    void OnCulling(Camera culling)
    {
        if (culling != camera || entries.Count == 0) return;
        if (entries.Exists(static entry => !entry.Hips.IsAlive))
        {
            // One lost performer empties the whole list, and nothing is written until
            // FindAllStencilCharacters is called again.
            ClearEntries();
            return;
        }
        // After ClearEntries the order is empty, so the first pass fills it and writes the numbers
        // even when the sort moves nobody.
        bool hasChanged = order.Count != entries.Count;
        if (hasChanged) order.AddRange(entries);
        // This is depth along this object's own Z axis, not distance: standing far to the side
        // makes nobody farther.
        foreach (var entry in order) entry.Depth = Transform.ToLocalPoint(entry.Hips.Position).Z;
        hasChanged |= PerformerOrder.SortFartherFirst(order, static entry => entry.Depth);
        if (!hasChanged) return;
        // Numbers run on from figure to figure. If the farthest has two groups and the next has
        // one, they get 1 and 2, then 3.
        int value = 1;
        foreach (var entry in order)
            foreach (var group in entry.Groups)
            {
                foreach (var slot in group) slot.Values?.Set(StencilProperty, value);
                value++;
            }
    }
}

static class PerformerOrder
{
    /// <summary>Who is equally far keeps his place.</summary>
    /// <returns>True when anybody has moved.</returns>
    public static bool SortFartherFirst<T>(List<T> all, Func<T, float> depthOf)
    {
        // An insertion sort in place: a list still in order from the last time costs one
        // comparison per pair of neighbours. Depths 2, 5, 3 become 5, 2, 3, then 5, 3, 2, and the
        // result is true.
        bool hasChanged = false;
        for (int i = 1; i < all.Count; i++)
            for (int k = i; k > 0 && depthOf(all[k - 1]) < depthOf(all[k]); k--)
            {
                (all[k - 1], all[k]) = (all[k], all[k - 1]);
                hasChanged = true;
            }
        return hasChanged;
    }
}
