namespace Tavit;

/// <summary>
/// Draws figures one after the other into a picture of their own, the farthest first, whatever depth says: no hand goes through the one
/// before it. The main camera shows the picture over its own.
/// </summary>
public sealed class RenderCharacterTargets : Component
{
    static readonly PropertyId BlendTex = "_BlendTex";

    /// <summary>One figure's objects, and the layers that they had.</summary>
    sealed class Figure(SceneObject root, Transform place)
    {
        readonly (SceneObject Object, int Layer)[] parts =
            [.. root.FindAll<Renderer>(inactive: true).Select(renderer => (renderer.Object, renderer.Object.Layer))];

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

    /// <summary>The figures that are there from the start.</summary>
    public sealed class CharacterWithRootTransform
    {
        [Authored] public SceneObject character = null!;
        /// <summary>Unless given, his own object.</summary>
        [Authored] public Transform? positionTransform;
    }

    /// <summary>Lays the figures, as _BlendTex, over the camera's picture.</summary>
    [Authored] public Shader? effectShader;
    [Authored] public int renderLayer = 28, hiddenLayer = 29;
    [Authored] public bool depthSortCharacters = true;
    [Authored] AutoRenderTarget autoRenderTarget = new() { IsAlwaysFine = true };
    [Authored] CharacterWithRootTransform[] initialRenderedCharacters = [];
    /// <summary>Unless given, that of its object.</summary>
    [Authored] Camera? mainCamera;

    readonly List<Figure> figures = [];
    readonly CommandList blend = new();
    Camera figureCamera = null!;
    Material? effect;

    /// <summary>The figures alone.</summary>
    public RenderTexture? Picture => autoRenderTarget.RenderTarget;

    protected override void OnCreated()
    {
        mainCamera ??= Object.Get<Camera>() ?? throw new InvalidOperationException($"{this} has no camera.");
        figureCamera = new SceneObject($"{Object.Name}RenderCharacterTargetsCamera", Transform).Add<Camera>();
        (figureCamera.Enabled, figureCamera.ClearColor) = (false, Color.Clear);
        foreach (var initial in initialRenderedCharacters) RegisterCharacter(initial.character, initial.positionTransform ?? initial.character.Transform);
    }

    protected override void OnEnabled()
    {
        Camera.Culling += OnCulling;
        mainCamera!.Attach(HookPoint.BeforeImageEffects, blend);
    }

    protected override void OnDisabled()
    {
        Camera.Culling -= OnCulling;
        mainCamera!.Detach(HookPoint.BeforeImageEffects, blend);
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
        if (camera != mainCamera) return;
        PrepareEffect();
        figures.RemoveAll(static figure => !figure.Root.IsAlive);
        if (figures.Count == 0 || autoRenderTarget.AcquireRenderTexture(camera) is not { } target)
        {
            effect?.Set(BlendTex, Texture.Clear);
            return;
        }
        (figureCamera.View, figureCamera.Projection) = (camera.View, camera.Projection);
        (figureCamera.Target, figureCamera.CullingMask) = (target, 1u << renderLayer);
        if (depthSortCharacters)
        {
            foreach (var figure in figures) figure.Depth = Vector3.DistanceSquared(Transform.Position, figure.Place);
            PerformerOrder.SortFartherFirst(figures, static figure => figure.Depth);
        }
        for (int i = 0; i < figures.Count; i++)
        {
            for (int other = 0; other < figures.Count; other++) figures[other].SetLayers(other == i ? renderLayer : hiddenLayer);
            figureCamera.ClearMode = i == 0 ? ClearMode.ColorAndDepth : ClearMode.Depth;
            figureCamera.Render();
        }
        effect?.Set(BlendTex, target);
    }

    void PrepareEffect()
    {
        if (effect != null || effectShader == null) return;
        effect = new(effectShader);
        blend.FullScreen(CommandTexture.None, CommandTexture.CameraTarget, effect);
    }
}
