/*
 * Moves each fang along with one vertex of the mouth's mesh. Initialize ties the fangs to their
 * vertices and must succeed before Apply does anything; Apply then reads the blend shape weights
 * once a frame and places every fang by them. The arrays fangs and vertexUpdaters run in parallel.
 */
namespace Tavit;

/// <summary>Glues fangs to the mouth's mesh, whatever shape it takes.</summary>
[Runs(Late = LateOrder.FaceDetails)]
public sealed class FangConstraint : Component
{
    [Authored] public bool clampWeights = true;
    [Authored] public SkinnedRenderer? mouthRenderer;
    [Authored] public Transform?[] fangs = [];

    BlendShapeVertexUpdater[] vertexUpdaters = [];
    float[] blendShapeWeights = [];
    bool isInitialized;

    public SkinnedRenderer? MouthRenderer => mouthRenderer;

    /// <summary>
    /// After setting this, call Initialize, since Apply pairs fangs with updaters by index.
    /// </summary>
    public Transform?[] Fangs { get => fangs; set => fangs = value; }

    protected override void OnStarted() => Initialize();

    protected override void OnLateUpdate() => Apply();

    public void Initialize(SkinnedRenderer? newMouthRenderer, Transform?[] newFangs)
    {
        fangs = newFangs;
        Initialize(newMouthRenderer);
    }

    public void Initialize(SkinnedRenderer? newMouthRenderer)
    {
        mouthRenderer = newMouthRenderer;
        Initialize();
    }

    /// <summary>Each fang follows the vertex that it is nearest to now.</summary>
    public void Initialize()
    {
        // Cleared first, so that Apply does nothing if a check below fails.
        isInitialized = false;
        if (mouthRenderer.Alive()?.Mesh is not { } mesh)
        {
            Log.Error($"<b>{Object.Name}</b>: 口のSkinnedMeshRendererが指定されていません");
            return;
        }
        fangs = [.. fangs.Where(fang => fang.Alive() != null).Distinct()];
        if (fangs.Length == 0)
        {
            Log.Error($"<b>{Object.Name}</b>: 牙が指定されていません");
            return;
        }
        blendShapeWeights = new float[mesh.BlendShapes.Length];
        // Local positions go in unconverted, so a fang's parent has to share the space of the
        // mesh's vertices.
        vertexUpdaters = [.. fangs.Select(fang => BlendShapeVertexUpdater.CreateByClosestPosition(mesh, fang!.LocalPosition, flattenZ: false))];
        isInitialized = true;
    }

    public void Apply()
    {
        if (!isInitialized || mouthRenderer.Alive() is not { } mouth) return;
        // Fills the shared buffer before the loop, as each updater computes its position from it.
        BlendShapeVertexUpdater.CacheBlendShapeWeights(mouth, clampWeights, blendShapeWeights);
        for (int i = 0; i < fangs.Length; i++) fangs[i]!.LocalPosition = vertexUpdaters[i].ComputeLocalPosition(blendShapeWeights);
    }
}

/// <summary>Marks a body whose head may show its fangs.</summary>
public sealed class FangMarker : Component;
