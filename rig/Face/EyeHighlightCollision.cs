/*
 * Corrects the highlight offset of one eye after EyeLookNew has computed its offsets. Initialize
 * ties each authored edge point to the nearest vertex of the lid's mesh, registers as a listener
 * and finds which entry of the eye materials belongs to eyeRenderer. On each callback the lid's
 * present weights move the edge points, the highlight's texture offset is converted to metres in
 * the lid's mesh, and CheckForCollision pushes it below the edge. Only a hit is converted back and
 * written into the caller's array.
 */
using Tavit.Costumes;

namespace Tavit;

/// <summary>
/// Keeps an eye's highlight below the upper lid: where the closing lid would cover it, the highlight moves down with the lid's edge.
/// </summary>
public sealed class EyeHighlightCollision : Component, EyeLookNew.IEyeLookListener, IAssembled
{
    [Authored] public Renderer? eyeRenderer;
    [Authored] public SkinnedRenderer? eyelidRenderer;
    [Authored] public bool clampWeights = true;
    /// <summary>Where the highlight lies at rest, in the lid's mesh.</summary>
    [Authored] public Vector3 localHighlightInitialPosition;
    [Authored] public float highlightRadius = .002f;
    /// <summary>Texture offset for each metre.</summary>
    [Authored] public Vector2 localToUVScale = new(-15, 15);
    [Authored] public bool enableCollision = true;
    /// <summary>Along the lid's edge, from larger to smaller x.</summary>
    [Authored] public Vector3[] localEdgePoints = [];

    BlendShapeVertexUpdater[] vertexUpdaters = [];
    float[] blendShapeWeightCache = [];
    Vector2[] currentPoints = [];
    int eyeLookMaterialIndex = -1;

    protected override void OnStarted() => Initialize();

    void IAssembled.OnAssembled(SceneObject character)
    {
        // A stiff eye's renderer has given way to another that follows a bone.
        eyeRenderer = eyeRenderer?.Object.Get<Renderer>();
        Initialize();
    }

    public void Initialize()
    {
        if (eyelidRenderer.Alive()?.Mesh is not { } mesh)
        {
            Log.Error("瞼のオブジェクトが指定されていません！");
            return;
        }
        vertexUpdaters = BuildVertexUpdaters(mesh, localEdgePoints);
        currentPoints = new Vector2[vertexUpdaters.Length];
        // As long as the offsets in each updater, which come from the same mesh; a lid with
        // another mesh needs a new Initialize.
        blendShapeWeightCache = new float[mesh.BlendShapes.Length];
        if (Object.FindAbove<EyeLookNew>() is not { } eyes) return;
        eyes.AddPostUpdateListener(this);
        eyeLookMaterialIndex = FindEye(eyes);
    }

    /// <summary>
    /// The index also addresses the offset arrays passed to OnPostComputeUVs. With -1 that callback
    /// does nothing.
    /// </summary>
    int FindEye(EyeLookNew eyes)
    {
        if (eyes.EyeMaterials.Count == 0) Log.Error("EyeLookNew must be Initialized before calling EyeHighlightCollision.Initialize!");
        if (eyeRenderer.Alive()?.Materials.FirstOrDefault() is not { } own) return -1;
        for (int i = 0; i < eyes.EyeMaterials.Count; i++)
        {
            var (renderer, slot, _) = eyes.EyeMaterials[i];
            // Names are compared as well because a renderer may hold its own copy of the material,
            // which is then not the same object.
            if (renderer.Materials[slot] is { } material && (material == own || RendererWithMaterialIndex.OriginalName(material)
                .Equals(RendererWithMaterialIndex.OriginalName(own), StringComparison.OrdinalIgnoreCase))) return i;
        }
        return -1;
    }

    public static BlendShapeVertexUpdater[] BuildVertexUpdaters(Mesh mesh, IEnumerable<Vector3> localEdgePoints) =>
        [.. localEdgePoints.Select(point => BlendShapeVertexUpdater.CreateByClosestPosition(mesh, point, flattenZ: true))];

    /// <summary>
    /// The edge points are copied, so the two components don't share an array. The renderers stay
    /// as they are, and new points take effect only after Initialize.
    /// </summary>
    public void CopyPropertiesFrom(EyeHighlightCollision source)
    {
        (clampWeights, localHighlightInitialPosition, highlightRadius) = (source.clampWeights, source.localHighlightInitialPosition, source.highlightRadius);
        (localToUVScale, enableCollision, localEdgePoints) = (source.localToUVScale, source.enableCollision, [.. source.localEdgePoints]);
    }

    public void OnPostComputeUVs(Vector4[] eyeOffsets, Vector4[] eyeHighlightOffsets)
    {
        if (!enableCollision || vertexUpdaters.Length == 0 || eyeLookMaterialIndex < 0 || eyelidRenderer.Alive() is not { } lid) return;
        BlendShapeVertexUpdater.CacheBlendShapeWeights(lid, clampWeights, blendShapeWeightCache);
        for (int i = 0; i < currentPoints.Length; i++) currentPoints[i] = vertexUpdaters[i].ComputeLocalXY(blendShapeWeightCache);
        var rest = new Vector2(localHighlightInitialPosition.X, localHighlightInitialPosition.Y);
        // A highlight's offset counts from the pupil, so the two are added for its full offset,
        // and the pupil is taken off again before storing.
        Vector4 pupil = eyeOffsets[eyeLookMaterialIndex], highlight = pupil + eyeHighlightOffsets[eyeLookMaterialIndex];
        // With a scale of (-15, 15), an offset of (.03, .03) lies (-.002, .002) metres from rest.
        // Neither part of the scale may be 0.
        var place = new Vector2(highlight.X, highlight.Y) / localToUVScale + rest;
        if (CheckForCollision(ref place))
            eyeHighlightOffsets[eyeLookMaterialIndex] = new((place - rest) * localToUVScale - new Vector2(pupil.X, pupil.Y), 0, 0);
    }

    /// <summary>Moves a highlight between the ends of the edge and, where it touches the edge, straight down to its own radius below.</summary>
    public bool CheckForCollision(ref Vector2 highlightPosition) => CheckForCollision(currentPoints, highlightRadius, ref highlightPosition);

    public static bool CheckForCollision(ReadOnlySpan<Vector2> edge, float radius, ref Vector2 highlight)
    {
        if (edge.Length < 2) return false;
        // For an edge from x = .01 to -.01 and a radius of .002, x is kept within -.008 to .008.
        // If the edge is narrower than two radii, the bound at its last point wins.
        float x = MathF.Max(MathF.Min(highlight.X, edge[0].X - radius), edge[^1].X + radius), y = highlight.Y;
        bool isHit = false;
        for (int i = 0; i + 1 < edge.Length; i++)
        {
            var (left, right) = edge[i].X < edge[i + 1].X ? (edge[i], edge[i + 1]) : (edge[i + 1], edge[i]);
            var way = right - left;
            // Skips segments that the circle doesn't reach sideways, and nearly upright ones,
            // since way.X is a divisor below.
            if (x - radius >= right.X || x + radius <= left.X || way.X < 1e-5f) continue;
            // Signed distance from the segment's line, positive below it. A highlight above the
            // lid's edge is therefore negative and counts as a hit, however far up it is.
            float length = way.Length(), distance = ((x - left.X) * way.Y - (y - left.Y) * way.X) / length;
            if (distance >= radius) continue;
            // A slanted edge needs a longer drop than the radius: for a way of (3, 4) the length
            // is 5, so the centre goes 5/3 radii below the line. Later segments test this lowered
            // y and can only lower it further.
            y = left.Y + (x - left.X) * way.Y / way.X - radius * length / way.X;
            isHit = true;
        }
        highlight = new(x, y);
        return isHit;
    }
}
