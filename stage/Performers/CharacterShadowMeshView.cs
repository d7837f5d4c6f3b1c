namespace DALU2.Live.Character;

/// <summary>
/// Soft shadows under feet, knees and hips, in one mesh for all performers. They lie wherever performers go, on stages that are wider than the
/// <see cref="FloorShadow"/>'s picture of the instructor's place. Its object stands at the origin.
/// </summary>
[Runs(Late = LateOrder.BlobShadows)]
public sealed class CharacterShadowMeshView : Component
{
    static readonly PropertyId MainTex = "_MainTex";

    [Authored] Shader _shader = Shader.Find("Stage/BlobShadow");
    [Authored] CharacterFootShadowMeshView footShadowMeshView = new();
    [Authored] CharacterCrossShadowMeshView crossShadowMeshView = new();
    [Authored] CharacterBodyShadowMeshView bodyShadowMeshView = new();
    [Authored] string _atlasName = "CharacterShadowAtlas";
    /// <summary>They lie above each other.</summary>
    [Authored] float _footShadowHeightOffset = .0001f, _crossShadowHeightOffset = .0002f, _bodyShadowHeightOffset = .0003f;
    [Authored] float _shadowAlpha = 1;
    /// <summary>Colour and brightness for all, and for each performer over that.</summary>
    [Authored] LiveColorView? _shadowColor;
    [Authored] List<LiveColorView> _eachCharacterShadowColors = [];
    /// <summary>For those whose feet stand higher than others'.</summary>
    [Authored] List<float> _eachCharacterBodyHeightOffsets = [];

    readonly ShadowQuads quads = new();
    Material material = null!;
    MeshRenderer renderer = null!;

    protected override void OnCreated()
    {
        renderer = Object.GetOrAdd<MeshRenderer>();
        (renderer.Mesh, renderer.Materials) = (quads.Mesh, [material = new(_shader)]);
        if (_shadowColor == null) return;
        _shadowColor.Color = Color.Black;
        _shadowColor.Remember();
    }

    protected override void OnLateUpdate()
    {
        if (!LiveApplication.Initialized) return;
        var performers = LiveTimelineManager.Instance.CurrentTimelineBranch!.CharacterManager;
        quads.Begin();
        for (int i = 0; i < performers.CharactersCount; i++)
            if (performers.GetCharacterView(i) is { Object.IsActive: true } view) AddShadows(view, i);
        renderer.Enabled = quads.End();
        if (LiveSpriteAtlasManager.HasInstance && LiveSpriteAtlasManager.Instance.GetAtlasTexture(_atlasName) is { } atlas) material.Set(MainTex, atlas);
    }

    void AddShadows(CharacterView view, int index)
    {
        float floor = LiveStageObjectManager.Instance.GetFloorHeight(index);
        if (view.CharacterPositionRoot.Position.Y < floor) return;
        float higher = index < _eachCharacterBodyHeightOffsets.Count ? _eachCharacterBodyHeightOffsets[index] : 0;
        var color = (_shadowColor?.Color ?? Color.Black).WithAlpha(_shadowAlpha * (_shadowColor?.Brightness ?? 1));
        if (index < _eachCharacterShadowColors.Count && _eachCharacterShadowColors[index] is var own) color = color.Times(own.Color.WithAlpha(own.Brightness));
        if (!TryGetLeg(view, isLeft: true, out var left) || !TryGetLeg(view, isLeft: false, out var right)) return;
        float leftShare = ShareOn(left.Foot), rightShare = ShareOn(right.Foot);
        Color leftColor = color with { A = color.A * leftShare }, rightColor = color with { A = color.A * rightShare };
        footShadowMeshView.AddMesh(quads, left, floor + _footShadowHeightOffset, higher, leftColor);
        footShadowMeshView.AddMesh(quads, right, floor + _footShadowHeightOffset, higher, rightColor);
        crossShadowMeshView.AddMesh(quads, left, floor + _crossShadowHeightOffset, higher, leftColor);
        crossShadowMeshView.AddMesh(quads, right, floor + _crossShadowHeightOffset, higher, rightColor);
        bodyShadowMeshView.AddMesh(quads, view.CharacterPositionRoot.Position, floor + _bodyShadowHeightOffset, higher,
            color with { A = color.A * (leftShare + rightShare) / 2 });
    }

    /// <summary>How much of a shadow is left where the floor itself shines; up to half brightness all of it.</summary>
    static float ShareOn(Vector3 foot)
    {
        var screens = LiveStageObjectManager.Instance.FloorScreens;
        for (int i = 0; i < screens.Count; i++)
        {
            if (screens[i] is not { IsActive: true } screen) continue;
            if (screen.ForceDisplayCharacterShadow) return 1;
            float light = MathF.Min(screen.Brightness * screen.Intensity, 1);
            if (light > .5f && screen.InsideRate(foot) is > 0 and var inside) return 1 - light * MathF.Min(inside, 1);
        }
        return 1;
    }

    static bool TryGetLeg(CharacterView view, bool isLeft, out Leg leg)
    {
        leg = default;
        if (view.GetBodyTransform(isLeft ? CharacterBodyType.LeftFoot : CharacterBodyType.RightFoot) is not { } foot
            || view.GetBodyTransform(isLeft ? CharacterBodyType.LeftToes : CharacterBodyType.RightToes) is not { } toes
            || view.GetBodyTransform(isLeft ? CharacterBodyType.LeftKnee : CharacterBodyType.RightKnee) is not { } knee) return false;
        leg = new(foot.Position, toes.Position, knee.Position);
        return true;
    }
}

readonly record struct Leg(Vector3 Foot, Vector3 Toes, Vector3 Knee);

/// <summary>How the shadows of one part of the body look.</summary>
public abstract class PartShadowMeshView(string sprite, float heightThreshold, float heightOffset)
{
    [Authored] float _shadowAlpha = 1;
    /// <summary>Metres.</summary>
    [Authored] private protected Vector2 _scale = Vector2.One;
    /// <summary>The shadow is full up to one height above the floor, and gone so much above that.</summary>
    [Authored] float _heightOffset = heightOffset, _heightThreshold = heightThreshold;
    [Authored] string _spriteName = $"CharacterShadowAtlas/{sprite}";

    /// <returns>False when the part is too high for a shadow.</returns>
    private protected bool Begin(ShadowQuads quads, float height, Color color)
    {
        float share = 1 - Math.Clamp((height - _heightOffset) / _heightThreshold, 0, 1);
        float alpha = color.A * _shadowAlpha * share * share;
        if (alpha <= .01f) return false;
        quads.SetLook(color.WithAlpha(alpha), LiveSpriteAtlasManager.HasInstance ? LiveSpriteAtlasManager.Instance.GetSpriteUV(_spriteName) : new(0, 0, 1, 1));
        return true;
    }
}

/// <summary>Under the sole, from heel to toes. A foot on its tip has a short one.</summary>
public sealed class CharacterFootShadowMeshView() : PartShadowMeshView("CharacterFootShadow", .16f, .08f)
{
    const float FootShadowSizeThreshold = .06f;

    internal void AddMesh(ShadowQuads quads, in Leg leg, float floor, float higher, Color color)
    {
        if (!Begin(quads, leg.Foot.Y + higher - floor, color)) return;
        var way = new Vector2(leg.Toes.X - leg.Foot.X, leg.Toes.Z - leg.Foot.Z);
        float half = MathF.Min(way.Length() / FootShadowSizeThreshold, 1) * _scale.Y / 2;
        quads.Add((leg.Foot + leg.Toes) / 2, floor, way, _scale.X, -half, half);
    }
}

/// <summary>Four blades round each foot, which close along the shin when he kneels.</summary>
public sealed class CharacterCrossShadowMeshView() : PartShadowMeshView("CharacterCrossShadow", .32f, .08f)
{
    const float CrossShadowKneeHeightThreshold = .4f;

    static readonly Vector2[] BaseDirections = [new(-.707f, .707f), new(.707f, .707f), new(-.707f, -.707f), new(.707f, -.707f)];

    internal void AddMesh(ShadowQuads quads, in Leg leg, float floor, float higher, Color color)
    {
        if (!Begin(quads, leg.Foot.Y + higher - floor, color)) return;
        var shin = new Vector2(leg.Knee.X - leg.Foot.X, leg.Knee.Z - leg.Foot.Z);
        shin = shin.Length() > .00001f ? Vector2.Normalize(shin) : default;
        float kneeling = Math.Clamp(1 - (leg.Knee.Y - floor) / CrossShadowKneeHeightThreshold, 0, 1);
        foreach (var direction in BaseDirections)
        {
            var way = direction + (shin - direction) * kneeling;
            float length = way.Length();
            quads.Add(leg.Foot, floor, way, (.5f + .5f * MathF.Min(length, 1)) * _scale.X, -.2f * length * _scale.Y, .8f * length * _scale.Y);
        }
    }
}

/// <summary>Under the hips of a performer who sits or lies.</summary>
public sealed class CharacterBodyShadowMeshView() : PartShadowMeshView("CharacterBodyShadow", .5f, .2f)
{
    internal void AddMesh(ShadowQuads quads, Vector3 hips, float floor, float higher, Color color)
    {
        if (Begin(quads, hips.Y + higher - floor, color)) quads.Add(hips, floor, default, _scale.X, -_scale.Y / 2, _scale.Y / 2);
    }
}

/// <summary>Quads that lie on the floor.</summary>
sealed class ShadowQuads
{
    readonly QuadMesh quads = new("Soft shadows", isInWorld: true);
    Vector4 color, sprite;

    public Mesh Mesh => quads.Mesh;

    public void Begin() => quads.Begin();

    /// <summary>Of the quads that follow.</summary>
    public void SetLook(Color color, Vector4 sprite) => (this.color, this.sprite) = (color.Vector, sprite);

    /// <param name="front">Where the shadow points; +z without a direction.</param>
    /// <param name="from">Metres along that way.</param>
    public void Add(Vector3 center, float floor, Vector2 front, float width, float from, float to)
    {
        front = front.Length() > 1e-7f ? Vector2.Normalize(front) : Vector2.UnitY;
        Vector3 middle = new(center.X, floor, center.Z), along = new(front.X, 0, front.Y), half = new Vector3(front.Y, 0, -front.X) * width / 2;
        quads.Add(middle + along * to - half, middle + along * to + half, middle + along * from - half, middle + along * from + half, sprite, color);
    }

    /// <returns>False when there is no shadow.</returns>
    public bool End() => quads.End();
}
