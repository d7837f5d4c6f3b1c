namespace DALU2.Live;

/// <summary>
/// Flares in one mesh, just before the viewer. The shader gets each flare's source, and hides a flare whose source stands behind something.
/// </summary>
public abstract class LensFlareMesh : TimelineTarget
{
    public const int MaxLensFlareCount = 64;

    protected const float DistanceFromNearClipPlane = .05f;

    static readonly PropertyId MainTex = "_MainTex", SourceLocalToWorld = "_SourceLocalToWorld", Data = "_Data";

    [Authored] Shader? _shader;

    readonly QuadMesh quads = new("Flares", isInWorld: true);
    readonly Matrix4x4[] sources = new Matrix4x4[MaxLensFlareCount];
    readonly Vector4[] data = new Vector4[MaxLensFlareCount];
    MeshRenderer renderer = null!;
    Material? material;
    Camera camera = null!;
    int count;

    protected abstract string AtlasName { get; }

    protected float Aspect { get; private set; }

    protected override void OnCreated()
    {
        renderer = Object.GetOrAdd<MeshRenderer>();
        material = _shader == null ? null : new(_shader);
        (renderer.Mesh, renderer.Materials) = (quads.Mesh, [material]);
    }

    protected override void OnEnabled()
    {
        if (!LiveSpriteAtlasManager.HasInstance) return;
        if (LiveSpriteAtlasManager.Instance.GetAtlasTexture(AtlasName) is { } atlas) material?.Set(MainTex, atlas);
        else Log.Error($"アトラスが見つかりませんでした：{AtlasName}");
    }

    protected override void OnDisabled() => renderer.Enabled = false;

    protected sealed override void OnLateUpdate()
    {
        quads.Begin();
        count = 0;
        if (LiveSceneViewManager.Viewer is { } main)
        {
            (camera, Aspect) = (main, main.Aspect);
            AddFlares(main);
        }
        renderer.Enabled = quads.End();
        if (!renderer.Enabled || material == null) return;
        material.SetArray(SourceLocalToWorld, sources);
        material.SetArray(Data, data);
    }

    protected abstract void AddFlares(Camera camera);

    /// <summary>Looks where a source is seen. Its size is a share of the picture's height.</summary>
    /// <returns>False when it is behind the viewer, or no part of it in the picture.</returns>
    protected bool TryFind(Transform source, float screenEdgeBias, bool isForced, out Vector3 place, out Vector2 size)
    {
        place = camera.ToViewport(source.Position);
        float height = 2 * place.Z * MathF.Tan(camera.FieldOfView * MathF.PI / 360);
        size = new Vector2(source.LocalScale.X, source.LocalScale.Y) / height;
        return count < MaxLensFlareCount && place.Z >= 0 && (isForced || ComputeSourceViewportVisibility(place, size, Aspect, screenEdgeBias));
    }

    public static bool ComputeSourceViewportVisibility(Vector3 place, Vector2 size, float aspect, float screenEdgeBias)
    {
        float halfWidth = size.X / aspect / 2, halfHeight = size.Y / 2, sideBias = screenEdgeBias / aspect;
        return place.X + halfWidth > -sideBias && place.Y + halfHeight > -screenEdgeBias
            && place.X - halfWidth < 1 + sideBias && place.Y - halfHeight < 1 + screenEdgeBias;
    }

    /// <summary>The quads of the flare that <see cref="Finish"/> closes.</summary>
    /// <param name="half">Half width and height, as shares of the picture's height.</param>
    protected void AddQuad(Vector2 center, Vector2 half, float degrees, Vector4 sprite, Vector4 light)
    {
        var (sin, cos) = MathF.SinCos(degrees * MathF.PI / 180);
        quads.Add(Corner(-1, 1), Corner(1, 1), Corner(-1, -1), Corner(1, -1), sprite, light, count);

        Vector3 Corner(int x, int y)
        {
            Vector2 corner = half * new Vector2(x, y), turned = new(corner.X * cos - corner.Y * sin, corner.X * sin + corner.Y * cos);
            return camera.ToWorld(new(center.X + turned.X / Aspect, center.Y + turned.Y, camera.Near + DistanceFromNearClipPlane));
        }
    }

    /// <param name="samplingQuality">0: nothing hides it.</param>
    protected void Finish(Transform source, float depthBias, float screenEdgeBias, int samplingQuality)
    {
        sources[count] = source.World;
        data[count++] = new(depthBias, screenEdgeBias, samplingQuality, 0);
    }
}
