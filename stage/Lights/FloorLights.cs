using DALU2.Live.Character;
using DALU2.Live.LightObject;

namespace DALU2.Live;

/// <summary>Sprites on the floor in one mesh, one for each marker below it.</summary>
public abstract class FloorLightMesh<TMarker> : Component where TMarker : LiveColorView
{
    static readonly PropertyId MainTex = "_MainTex";

    [Authored] Shader? _shader;
    [Authored] string _atlasName = "EffectAtlas";

    protected readonly QuadMesh quads = new("Floor lights", isInWorld: true);
    readonly List<TMarker> markers = [];
    MeshRenderer renderer = null!;

    protected override void OnCreated()
    {
        renderer = Object.GetOrAdd<MeshRenderer>();
        (renderer.Mesh, renderer.Materials) = (quads.Mesh, [_shader == null ? null : new Material(_shader)]);
    }

    protected override void OnEnabled()
    {
        if (!LiveSpriteAtlasManager.HasInstance) return;
        if (LiveSpriteAtlasManager.Instance.GetAtlasTexture(_atlasName) is { } atlas) renderer.Materials[0]?.Set(MainTex, atlas);
        else Log.Error($"アトラスが見つかりませんでした：{_atlasName}");
    }

    protected override void OnDisabled() => renderer.Enabled = false;

    internal void Add(TMarker marker)
    {
        if (!markers.Contains(marker)) markers.Add(marker);
    }

    internal void Remove(TMarker marker) => markers.Remove(marker);

    protected sealed override void OnLateUpdate()
    {
        quads.Begin();
        for (int i = 0; i < markers.Count; i++)
            if (markers[i].Brightness * markers[i].Intensity > .001f) AddLight(markers[i]);
        renderer.Enabled = quads.End();
    }

    protected abstract void AddLight(TMarker marker);

    /// <summary>Lies round a place, turned as its marker is.</summary>
    protected void AddFlat(string sprite, Vector3 place, Quaternion turn, float scale, Vector4 light)
    {
        Vector3 right = Vector3.Transform(Vector3.UnitX, turn) * scale / 2, front = Vector3.Transform(Vector3.UnitZ, turn) * scale / 2;
        quads.Add(place - right + front, place + right + front, place - right - front, place + right - front, PlaceOf(sprite), light);
    }

    protected static Vector4 PlaceOf(string sprite) => LiveSpriteAtlasManager.HasInstance ? LiveSpriteAtlasManager.Instance.GetSpriteUV(sprite) : default;
}

/// <summary>Glows on the floor, which may follow performers.</summary>
[Runs(Late = LateOrder.Beams)]
public sealed class LiveFloorEffectMeshView : FloorLightMesh<LiveFloorEffectView>
{
    protected override void AddLight(LiveFloorEffectView marker) => AddFlat(marker.SpriteName, CalcFloorEffectPosition(marker),
        marker.Transform.LocalRotation, marker.Scale, marker.Color.Vector * marker.Brightness * marker.Intensity);

    static Vector3 CalcFloorEffectPosition(LiveFloorEffectView marker)
    {
        var place = marker.Transform.Position;
        if (marker.IsAttachedToCharacter && LiveTimelineManager.HasInstance && LiveCharacterManager.HasInstance
            && CharacterLightingView.GetCharacterView(LiveTimelineManager.Instance.CurrentTimelineBranch, marker.CharacterIndex) is { } view)
            place = view.CharacterPositionRoot.Position;
        return place with { Y = 0 };
    }
}

public sealed class LiveFloorEffectView : LiveColorView
{
    [Authored, SpriteName] public string SpriteName { get; set; } = "EffectAtlas/SpotLight";
    /// <summary>Metres, from edge to edge.</summary>
    [Authored] public float Scale { get; set; } = 1.5f;
    [Authored] public bool IsAttachedToCharacter { get; set; }
    [Authored] public int CharacterIndex { get; set; }

    LiveFloorEffectMeshView? mesh;

    protected override void OnEnabled() => (mesh ??= Object.FindAbove<LiveFloorEffectMeshView>())?.Add(this);

    protected override void OnDisabled() => mesh?.Remove(this);
}

/// <summary>Spots on the floor: by themselves, or where the beams of moving lamps meet it.</summary>
[Runs(Late = LateOrder.Beams)]
public sealed class LiveFloorSpotMeshView : FloorLightMesh<LiveFloorSpotView>, ILightObjectApplicable
{
    /// <summary>Metres above the floor.</summary>
    [Authored] float _stageHeightOffset = .0005f;

    readonly List<SubBeamInfo> beams = [];
    LiveFloorSpotView current = null!;

    protected override void AddLight(LiveFloorSpotView marker)
    {
        current = marker;
        if (marker.IsAttachedToLightObject && marker.LightObjectGroup != null) marker.LightObjectGroup.Apply(this);
        else AddSpot(marker.Transform.Position with { Y = _stageHeightOffset }, marker.Color.Vector);
    }

    public void ApplyLightObject(LightObjectView view, int index, int count, bool flip)
    {
        if (view.BeamView is not { } beam || current.UseBeamColor && !view.IsBeamEnabled) return;
        beams.Clear();
        beam.GetBeams(view, beams);
        for (int i = 0; i < beams.Count; i++)
        {
            // Beams that point up or far away have no spot.
            if (beams[i].WorldDirection.Y > -.05f) continue;
            AddSpot(CalcEffectWorldPositionByBeam(beams[i].BottomWorldPosition, beams[i].WorldDirection),
                current.UseBeamColor ? beam.ColorOf(i).Vector * beam.GetGammaColorMultiplier() : current.Color.Vector);
        }
    }

    public Vector3 CalcEffectWorldPositionByBeam(Vector3 bottom, Vector3 direction) =>
        (bottom + direction * (bottom.Y / -direction.Y)) with { Y = _stageHeightOffset };

    void AddSpot(Vector3 place, Vector4 color)
    {
        var light = color * current.Brightness * current.Intensity;
        if (!current.RotateToCamera) AddFlat(current.SpriteName, place, current.Transform.LocalRotation, current.Scale, light);
        else if (LiveSceneViewManager.Viewer is { } camera) AddStanding(place, camera.Transform.Position - place, light);
    }

    /// <summary>Its upper half stands up towards the viewer.</summary>
    void AddStanding(Vector3 place, Vector3 towards, Vector4 light)
    {
        Vector3 side = Vector3.Cross(towards, Vector3.UnitY).Normal() * current.Scale, front = Vector3.Cross(side, -Vector3.UnitY).Normal() * current.Scale / 2;
        Vector3 left = place - side / 2, right = place + side / 2, up = new(0, current.Scale / 2, 0);
        Vector4 sprite = PlaceOf(current.SpriteName), half = sprite with { W = sprite.W / 2 };
        quads.Add(left + up, right + up, left, right, half with { Y = half.Y + half.W }, light);
        quads.Add(left, right, left + front, right + front, half, light);
    }
}

public sealed class LiveFloorSpotView : LiveColorView
{
    [Authored, SpriteName] public string SpriteName { get; set; } = "EffectAtlas/LaserBeamSpot";
    [Authored] public float Scale { get; set; } = 1;
    [Authored] public bool IsAttachedToLightObject { get; set; }
    [Authored] public LightObjectGroup? LightObjectGroup { get; set; }
    [Authored] public bool UseBeamColor { get; set; }
    [Authored] public bool RotateToCamera { get; set; }

    LiveFloorSpotMeshView? mesh;

    protected override void OnEnabled() => (mesh ??= Object.FindAbove<LiveFloorSpotMeshView>())?.Add(this);

    protected override void OnDisabled() => mesh?.Remove(this);
}
