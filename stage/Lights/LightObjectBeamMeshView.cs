using static DALU2.Live.LightObject.LightObjectBeamView;

namespace DALU2.Live.LightObject;

/// <summary>Draws the beams of all lamps: strips that are turned to the viewer, one mesh for each way of blending.</summary>
[Runs(Late = LateOrder.Beams)]
public sealed class LightObjectBeamMeshView : Component
{
    static readonly PropertyId MainTex = "_MainTex", SoftBoundaryThreshold = "_SoftBoundaryThreshold", DstBlend = "_DstBlend";

    public sealed class RendererInfo
    {
        [Authored] public ShaderType Type;
        [Authored] public Shader? Shader;

        internal QuadMesh Hard = null!, Soft = null!;
        internal MeshRenderer HardRenderer = null!, SoftRenderer = null!;
    }

    /// <summary>A cross-section of a strip.</summary>
    /// <param name="Along">0 at the lamp, 1 at the far end; below 0 on the bend.</param>
    /// <param name="Weight">By which the shader divides, so that the texture doesn't bend.</param>
    readonly record struct Row(Vector3 Middle, float HalfWidth, float Along, float Weight, Vector4 Light);

    [Authored] List<RendererInfo> _rendererInfos = [];
    [Authored] string _atlasName = "EffectAtlas";
    /// <summary>From here on a beam that points at the viewer fades.</summary>
    [Authored] float _frontViewThreshold = .5f;
    /// <summary>Metres over which soft beams end above the floor.</summary>
    [Authored] float _softBoundaryThreshold = 1;

    readonly List<SubBeamInfo> beams = [];

    protected override void OnCreated()
    {
        foreach (var info in _rendererInfos)
        {
            (info.Hard, info.HardRenderer) = Make(info, isSoft: false);
            (info.Soft, info.SoftRenderer) = Make(info, isSoft: true);
        }
    }

    (QuadMesh, MeshRenderer) Make(RendererInfo info, bool isSoft)
    {
        var quads = new QuadMesh($"Beams {info.Type}", isInWorld: true);
        var renderer = new SceneObject(quads.Mesh.Name, Transform) { Layer = Object.Layer }.Add<MeshRenderer>();
        renderer.Mesh = quads.Mesh;
        if (info.Shader == null) return (quads, renderer);
        var material = new Material(info.Shader);
        if (isSoft) material.Keywords["SOFT_BOUNDARY"] = true;
        if (info.Type == ShaderType.Transparent) material.Set(DstBlend, (int)Blend.OneMinusSourceAlpha);
        renderer.Materials = [material];
        return (quads, renderer);
    }

    protected override void OnEnabled()
    {
        if (!LiveSpriteAtlasManager.HasInstance) return;
        var atlas = LiveSpriteAtlasManager.Instance.GetAtlasTexture(_atlasName);
        if (atlas == null) Log.Error($"アトラスが見つかりませんでした：{_atlasName}");
        else
            foreach (var info in _rendererInfos)
            {
                info.HardRenderer.Materials[0]?.Set(MainTex, atlas);
                info.SoftRenderer.Materials[0]?.Set(MainTex, atlas);
            }
    }

    protected override void OnLateUpdate()
    {
        foreach (var info in _rendererInfos)
        {
            info.Hard.Begin();
            info.Soft.Begin();
        }
        var camera = LiveSceneViewManager.Viewer;
        var lamps = LightObjectManager.Instance;
        for (int i = 0; camera != null && i < lamps.LightObjectViewCount; i++)
            if (lamps.GetLightObjectView(i) is { IsBeamEnabled: true, BeamView: { Object.IsActive: true } beam } lamp
                && LiveSpriteAtlasManager.TryFind(_atlasName, beam.SpriteName, out var sprite))
                AddBeams(camera, lamp, beam, sprite);
        foreach (var info in _rendererInfos)
        {
            info.HardRenderer.Enabled = info.Hard.End();
            info.SoftRenderer.Enabled = info.Soft.End();
            if (info.SoftRenderer.Enabled) info.SoftRenderer.Materials[0]!.Set(SoftBoundaryThreshold, _softBoundaryThreshold);
        }
    }

    void AddBeams(Camera camera, LightObjectView lamp, LightObjectBeamView beam, Vector4 sprite)
    {
        if (beam.GetGammaColorMultiplier() < .01f) return;
        beams.Clear();
        beam.GetBeams(lamp, beams);
        for (int i = 0; i < beams.Count; i++)
            AddBeam(camera, beam, sprite, beams[i].BottomWorldPosition,
                beams[i].BottomWorldPosition + beams[i].WorldDirection * beam.Distance, beam.ColorOf(i));
    }

    void AddBeam(Camera camera, LightObjectBeamView beam, Vector4 sprite, Vector3 bottom, Vector3 top, Color color)
    {
        Vector3 eye = camera.Transform.Position, way = (top - bottom).Normal(), towards = (eye - bottom).Normal();
        float frontal = Math.Clamp((MathF.Abs(Vector3.Dot(way, towards)) - _frontViewThreshold) / (1 - _frontViewThreshold), 0, 1);
        float strength = (beam.HiddenAtFrontView ? 1 - frontal * frontal : 1) * beam.GetGammaColorMultiplier();
        if (strength < .01f) return;
        var right = Vector3.Cross(towards, way).Normal();
        var strip = new Strip(this, beam, sprite, right, new(color.R * strength, color.G * strength, color.B * strength, 1))
        {
            Bottom = bottom, Top = top, Bend = Vector3.Cross(way, right) * beam.BottomBendScale,
            BottomHalf = MathF.Max(beam.BottomScale / 2, 1e-6f), TopHalf = MathF.Max(beam.TopScale / 2, 1e-6f),
        };
        if (beam.MinWidthInPixels >= .5f && !beam.IsObliqueToSource)
            strip.AddAtLeast(beam.MinWidthInPixels / (camera.Target?.Height ?? Screen.Area.Height), camera);
        else strip.Add();
    }

    /// <summary>One beam on its way into the meshes.</summary>
    readonly ref struct Strip(LightObjectBeamMeshView owner, LightObjectBeamView beam, Vector4 sprite, Vector3 right, Vector4 light)
    {
        public Vector3 Bottom { get; init; }
        public Vector3 Top { get; init; }
        public Vector3 Bend { get; init; }
        public float BottomHalf { get; init; }
        public float TopHalf { get; init; }

        public void Add()
        {
            Vector3 across = right, bend = Bend;
            if (beam.IsObliqueToSource && beam.SourceTransform is { } source)
            {
                var face = source.Forward;
                if (Vector3.Dot(Top - Bottom, face) < 0) face = -face;
                across = (right - face * Vector3.Dot(right, face)).Normal();
                bend = Vector3.Cross(face, across).Normal() * beam.BottomBendScale;
            }
            float wide = MathF.Max(TopHalf, .0001f), narrow = MathF.Max(BottomHalf, .0001f);
            Write(across,
            [
                new(Top, TopHalf, 1, wide / narrow + 1, light), new(Bottom, BottomHalf, 0, narrow / wide + 1, light),
                new(Bottom + bend, BottomHalf, -1, narrow / wide + 1, light),
            ]);
        }

        /// <summary>Where it would be narrower than a share of the picture's height, it is widened and as much darker.</summary>
        public void AddAtLeast(float minimum, Camera camera)
        {
            var frustum = camera.Frustum;
            if (!frustum.TryClip(Bottom, Top, out float from, out float to)) return;
            float slope = MathF.Tan(camera.FieldOfView * MathF.PI / 360);
            Vector3 eye = camera.Transform.Position, forward = camera.Transform.Forward;
            Vector3 low = Vector3.Lerp(Bottom, Top, from), high = Vector3.Lerp(Bottom, Top, to);
            float lowHalf = float.Lerp(BottomHalf, TopHalf, from), highHalf = float.Lerp(BottomHalf, TopHalf, to);
            float lowSeen = Seen(low, lowHalf), highSeen = Seen(high, highHalf);
            if (lowSeen >= minimum && highSeen >= minimum)
            {
                Add();
                return;
            }
            float lowWider = MathF.Max(minimum / lowSeen, 1), highWider = MathF.Max(minimum / highSeen, 1);
            float lowWidth = MathF.Max(lowHalf * lowWider, .0001f), highWidth = MathF.Max(highHalf * highWider, .0001f);
            Vector4 lowLight = light with { W = 1 / lowWider }, highLight = light with { W = 1 / highWider };
            if (lowSeen < minimum && highSeen < minimum)
            {
                Write(right,
                [
                    new(Top, TopHalf * highWider, 1, highWidth / lowWidth + 1, highLight), new(high, highWidth, to, highWidth / lowWidth + 1, highLight),
                    new(low, lowWidth, from, lowWidth / highWidth + 1, lowLight), new(Bottom, BottomHalf * lowWider, 0, lowWidth / highWidth + 1, lowLight),
                    new(Bottom + Bend * lowWider, BottomHalf * lowWider, -1, lowWidth / highWidth + 1, lowLight),
                ]);
                return;
            }
            // In between it is exactly as wide as allowed.
            float along = (minimum * slope * Vector3.Dot(forward, eye - Bottom) + BottomHalf)
                / (BottomHalf - TopHalf + minimum * slope * Vector3.Dot(forward, Top - Bottom));
            float share = Math.Clamp(along, 0, 1), middleHalf = float.Lerp(BottomHalf, TopHalf, share), middleWidth = MathF.Max(middleHalf, .0001f);
            float all = (lowWidth + middleWidth) * (highWidth + middleWidth);
            float highWeight = all / (lowWidth * middleWidth), middleWeight = all / (highWidth * lowWidth), lowWeight = all / (highWidth * middleWidth);
            Write(right,
            [
                new(Top, TopHalf * highWider, 1, highWeight, highLight), new(high, highWidth, to, highWeight, highLight),
                new(Vector3.Lerp(Bottom, Top, share), middleHalf, share, middleWeight, light),
                new(low, lowWidth, from, lowWeight, lowLight), new(Bottom, BottomHalf * lowWider, 0, lowWeight, lowLight),
                new(Bottom + Bend * lowWider, BottomHalf * lowWider, -1, lowWeight, lowLight),
            ]);

            float Seen(Vector3 place, float half) => MathF.Max(half / MathF.Max(Vector3.Dot(forward, place - eye) * slope, 1e-6f), 1e-9f);
        }

        void Write(Vector3 across, ReadOnlySpan<Row> rows)
        {
            foreach (var info in owner._rendererInfos)
            {
                if (info.Type != beam.Type) continue;
                var quads = beam.SoftBoundary ? info.Soft : info.Hard;
                for (int i = 1; i < rows.Length; i++) quads.Add(EdgeOf(in rows[i - 1], across), EdgeOf(in rows[i], across));
            }
        }

        QuadEdge EdgeOf(in Row row, Vector3 across)
        {
            float share = row.Along < 0 ? 0 : beam.BottomBendUVRate + Math.Clamp(row.Along, 0, 1) * (1 - beam.BottomBendUVRate);
            float v = sprite.Y + beam.UVOffset + sprite.W * share * beam.UVScale;
            var side = across * row.HalfWidth;
            return new(row.Middle - side, row.Middle + side, new(sprite.X * row.Weight, v, row.Weight),
                new((sprite.X + sprite.Z) * row.Weight, v, row.Weight), row.Light);
        }
    }
}
