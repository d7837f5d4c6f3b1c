namespace DALU2.Live;

/// <summary>Cuts a soft hole into fog that is seen from above.</summary>
public sealed record HoleSetting
{
    [Authored] public bool IsEnabled;
    /// <summary>Metres to the side and forwards.</summary>
    [Authored] public Vector2 Position, Scale = Vector2.One;
}

/// <summary>
/// A patch of drifting fog: a disc for views from above, and a ball whose thickness counts from elsewhere. They melt into each other
/// as the camera rises.
/// </summary>
[Runs(Late = LateOrder.Screens)]
public sealed class LiveAreaFogMeshView : TimelineTarget
{
    const int TopViewRadialDivision = 32, TopViewAngularDivision = 32, SideViewHorizontalDivision = 32, SideViewVerticalDivision = 32, TopViewMaxHoleCount = 4;
    const float TopViewUvScaleRatio = .0625f, SideViewUvScaleRatio = .0625f, SideViewUvScaleMin = .2f, SideViewUvScaleMax = 2, SideViewMotionMinDistance = 2;

    static readonly PropertyId MainTex = "_MainTex", Softness = "_Softness", ColorId = "_Color", MatVtV = "_MatVtV", MatM = "_MatM", TexParams = "_TexParams",
        HoleValues = "_HoleValues", HolePositions = "_HolePositions", HoleInvScales = "_HoleInvScales", ZTest = "_ZTest", Culling = "_Culling";

    [Authored] MeshRenderer _topViewRenderer = null!, _sideViewRenderer = null!;
    [Authored] Shader _topViewShader = null!, _sideViewShader = null!;
    [Authored] Texture? _noiseTexture;
    [Authored] float _blendRate = 1, _sideViewSoftness;
    [Authored] LiveColorView _colorView = null!;
    [Authored] bool _isTopViewEnabled;
    /// <summary>How much is seen from above follows from the camera's height.</summary>
    [Authored] bool _automaticMix = true;
    [Authored] float _topRate = .5f;
    [Authored] bool _overrideSideViewUvScale;
    [Authored] float _sideViewUvScale;
    [Authored] bool _overrideSideMotionParallax;
    [Authored] Vector2 _sideMotionParallax;
    [Authored] bool _sideViewZTestEnabled;
    [Authored] HoleSetting[] _holeSettings = [];
    [Authored] Vector2 _topViewFlowVelocity, _sideViewFlowVelocity;

    readonly Vector4[] holePositions = new Vector4[TopViewMaxHoleCount], holeInvScales = new Vector4[TopViewMaxHoleCount];
    Material top = null!, side = null!;
    /// <summary>Followed from the camera's own way, unless the parallax is overridden.</summary>
    Vector2 topOffset, sideOffset, parallax;
    Vector3 lastClip, lastNear;
    bool ignoresNextMotion;

    public float BlendRate { get => _blendRate; set => _blendRate = value; }

    public float SideViewSoftness { get => _sideViewSoftness; set => _sideViewSoftness = value; }

    public bool IsTopViewEnabled { get => _isTopViewEnabled; set => _isTopViewEnabled = value; }

    public Vector2 TopViewFlowVelocity { get => _topViewFlowVelocity; set => _topViewFlowVelocity = value; }

    public Vector2 SideViewFlowVelocity { get => _sideViewFlowVelocity; set => _sideViewFlowVelocity = value; }

    static Camera Viewer => LiveSceneViewManager.Viewer;

    public void SetMix(bool automaticMix, float topRate)
    {
        _automaticMix = automaticMix;
        if (!automaticMix) _topRate = topRate;
    }

    public void SetSideViewUvScale(bool overrideValue, float value)
    {
        _overrideSideViewUvScale = overrideValue;
        if (overrideValue) _sideViewUvScale = value;
    }

    public void SetSideViewMotionParallax(bool overrideValue, Vector2 value)
    {
        _overrideSideMotionParallax = overrideValue;
        if (overrideValue) _sideMotionParallax = value;
    }

    public void SetSideViewZTest(bool zTestEnabled) => _sideViewZTestEnabled = zTestEnabled;

    /// <summary>Holes beyond those given stay as they are.</summary>
    public void SetHoleSettings(HoleSetting[] holeSettings)
    {
        if (_holeSettings.Length < TopViewMaxHoleCount) _holeSettings = new HoleSetting[TopViewMaxHoleCount];
        holeSettings.AsSpan(0, Math.Min(holeSettings.Length, TopViewMaxHoleCount)).CopyTo(_holeSettings);
    }

    /// <summary>Another clip's fog begins: what the camera has done until then doesn't count.</summary>
    public void InitializeUvOffsets(Vector2 topOffset, Vector2 sideOffset)
    {
        (this.topOffset, this.sideOffset, parallax, ignoresNextMotion) = (topOffset, sideOffset, default, true);
    }

    /// <summary>Lets the fog drift.</summary>
    public void ProcessFrame(float deltaTime)
    {
        topOffset -= _topViewFlowVelocity * (deltaTime * TopViewUvScaleRatio);
        float distance = MathF.Abs(Vector3.Transform(_sideViewRenderer.Transform.Position, Viewer.Transform.WorldInverse).Z);
        sideOffset -= _sideViewFlowVelocity * (deltaTime * SideUvScale() / (distance + SideViewMotionMinDistance));
    }

    protected override void OnCreated()
    {
        (top, side) = (new(_topViewShader), new(_sideViewShader));
        (_topViewRenderer.Mesh, _topViewRenderer.Materials) = (NewDisc(), [top]);
        (_sideViewRenderer.Mesh, _sideViewRenderer.Materials) = (NewBall(), [side]);
    }

    protected override void OnEnabled()
    {
        (topOffset, sideOffset, parallax, lastClip, lastNear, ignoresNextMotion) = (default, default, default, default, default, false);
        (_topViewRenderer.Enabled, _sideViewRenderer.Enabled) = (false, false);
    }

    /// <summary>Opaque in the middle, nothing at the rim.</summary>
    static Mesh NewDisc()
    {
        var mesh = new Mesh { Name = "Fog from above" };
        int count = TopViewRadialDivision * TopViewAngularDivision;
        (mesh.Positions, mesh.Uv0, mesh.Uv1) = (new Vector3[count], new Vector4[count], new Vector4[count]);
        for (int ring = 0, i = 0; ring < TopViewRadialDivision; ring++)
            for (int part = 0; part < TopViewAngularDivision; part++, i++)
            {
                var (sin, cos) = MathF.SinCos(MathF.Tau * part / TopViewAngularDivision);
                float radius = ring / (TopViewRadialDivision - 1f), soft = Ease.SmoothStep.At(1 - radius);
                mesh.Positions[i] = new(radius * cos, 0, radius * sin);
                mesh.Uv0[i] = new(radius * cos, radius * sin, 0, 0);
                mesh.Uv1[i] = new(soft * soft);
            }
        mesh.Indices = Join(TopViewRadialDivision, TopViewAngularDivision);
        mesh.Changed();
        return mesh;
    }

    static Mesh NewBall()
    {
        var mesh = new Mesh { Name = "Fog from aside", Positions = new Vector3[(SideViewVerticalDivision + 1) * SideViewHorizontalDivision] };
        for (int ring = 0, i = 0; ring <= SideViewVerticalDivision; ring++)
            for (int part = 0; part < SideViewHorizontalDivision; part++, i++)
            {
                var (flat, height) = MathF.SinCos(MathF.PI * ring / SideViewVerticalDivision);
                var (sin, cos) = MathF.SinCos(MathF.Tau * part / SideViewHorizontalDivision);
                mesh.Positions[i] = new(flat * cos, height, flat * sin);
            }
        mesh.Indices = Join(SideViewVerticalDivision + 1, SideViewHorizontalDivision);
        mesh.Changed();
        return mesh;
    }

    /// <summary>Each ring with the one before.</summary>
    static int[] Join(int rings, int parts) => [.. Enumerable.Range(1, rings - 1).SelectMany(ring => Enumerable.Range(0, parts).SelectMany(part =>
    {
        int inner = parts * (ring - 1), outer = parts * ring, next = (part + 1) % parts;
        return (int[])[inner + part, inner + next, outer + next, outer + next, outer + part, inner + part];
    }))];

    float SideUvScale() => _overrideSideViewUvScale ? _sideViewUvScale
        : Math.Clamp(Vector3.Distance(Viewer.Transform.Position, _sideViewRenderer.Transform.Position) * SideViewUvScaleRatio + SideViewUvScaleMin,
            SideViewUvScaleMin, SideViewUvScaleMax);

    protected override void OnLateUpdate()
    {
        if (!LiveApplication.Initialized) return;
        float uvScale = SideUvScale();
        FollowCamera(uvScale);
        (topOffset, sideOffset) = (Fraction(topOffset), Fraction(sideOffset));

        var source = _colorView.ShownColor;
        var light = source.ToLinear();
        float alpha = source.A * _blendRate;
        var color = new Vector4(light.R * alpha, light.G * alpha, light.B * alpha, alpha);
        float top = !_isTopViewEnabled ? 0 : !_automaticMix ? _topRate
            : Ease.SmoothStep.At(Vector3.Dot((Viewer.Transform.Position - Transform.Position).Normal(), Transform.Up));
        _sideViewRenderer.Enabled = alpha > 0 && 1 - top > float.Epsilon;
        _topViewRenderer.Enabled = alpha > 0 && top > float.Epsilon;
        if (_sideViewRenderer.Enabled) UpdateSide(color * (1 - top), uvScale);
        if (_topViewRenderer.Enabled) UpdateTop(color * top);
    }

    static Vector2 Fraction(Vector2 value) => value - new Vector2(MathF.Floor(value.X), MathF.Floor(value.Y));

    /// <summary>Inside the ball its pattern moves as the camera does; from outside it moves with the ball.</summary>
    void FollowCamera(float uvScale)
    {
        var camera = Viewer.Transform;
        var place = Vector3.Transform(_sideViewRenderer.Transform.Position, camera.WorldInverse);
        float depth = MathF.Abs(place.Z) + SideViewMotionMinDistance;
        var clip = new Vector3(place.X, place.Y, place.Z) / depth;
        var near = camera.Position + camera.Forward * SideViewMotionMinDistance;
        if (!ignoresNextMotion && !_overrideSideMotionParallax)
        {
            var way = Vector3.TransformNormal(lastNear - near, camera.WorldInverse);
            Vector2 own = new(way.X, way.Y), balls = new(clip.X - lastClip.X, clip.Y - lastClip.Y);
            float outside = Ease.SmoothStep.At(Vector3.Transform(camera.Position, _sideViewRenderer.Transform.WorldInverse).Length());
            parallax -= Vector2.Lerp(own, balls, outside) * uvScale;
        }
        (lastClip, lastNear, ignoresNextMotion) = (clip, near, false);
    }

    /// <summary>Two matrices tell for each way from the camera where it goes through the ball: v·M·v is what stands under the root.</summary>
    void UpdateSide(Vector4 color, float uvScale)
    {
        var way = Viewer.Transform.World * _sideViewRenderer.Transform.WorldInverse;
        Vector3 x = new(way.M11, way.M12, way.M13), y = new(way.M21, way.M22, way.M23), z = new(way.M31, way.M32, way.M33), camera = way.Translation;
        Vector3 b = 2 * new Vector3(Vector3.Dot(x, camera), Vector3.Dot(y, camera), Vector3.Dot(z, camera));
        float outside = 4 * (camera.LengthSquared() - 1);
        var squares = new Matrix4x4(
            Vector3.Dot(x, x), Vector3.Dot(x, y), Vector3.Dot(x, z), 0, Vector3.Dot(y, x), Vector3.Dot(y, y), Vector3.Dot(y, z), 0,
            Vector3.Dot(z, x), Vector3.Dot(z, y), Vector3.Dot(z, z), 0, 0, 0, 0, 0);
        var products = new Matrix4x4(b.X * b.X, b.X * b.Y, b.X * b.Z, 0, b.Y * b.X, b.Y * b.Y, b.Y * b.Z, 0, b.Z * b.X, b.Z * b.Y, b.Z * b.Z, 0, 0, 0, 0, 0);
        side.Set(MatVtV, squares);
        side.Set(MatM, products - squares * outside);
        side.Set(Softness, _sideViewSoftness);
        side.Set(ColorId, color);
        var offset = Fraction(sideOffset + (_overrideSideMotionParallax ? _sideMotionParallax : parallax));
        side.Set(TexParams, new Vector4(uvScale * Viewer.Aspect, uvScale, offset.X, offset.Y));
        side.Set(MainTex, _noiseTexture);
        side.Set(ZTest, (int)(_sideViewZTestEnabled ? Compare.LessEqual : Compare.Always));
        // Only one wall is drawn: the near one, unless the camera is inside.
        side.Set(Culling, (int)(outside > 0 ? Cull.Back : Cull.Front));
    }

    void UpdateTop(Vector4 color)
    {
        var world = _topViewRenderer.Transform.World;
        float width = new Vector3(world.M11, world.M12, world.M13).Length(), depth = new Vector3(world.M31, world.M32, world.M33).Length();
        Vector4 values = default;
        for (int i = 0; i < TopViewMaxHoleCount; i++)
        {
            bool isOpen = i < _holeSettings.Length && _holeSettings[i] is { IsEnabled: true };
            var hole = isOpen ? _holeSettings[i] : null;
            values[i] = isOpen ? 1 : 0;
            holePositions[i] = hole == null ? default : new(hole.Position.X, 0, hole.Position.Y, 0);
            holeInvScales[i] = hole == null ? default : new(1 / hole.Scale.X, 0, 1 / hole.Scale.Y, 0);
        }
        top.Set(ColorId, color);
        top.Set(TexParams, new Vector4(width * TopViewUvScaleRatio, depth * TopViewUvScaleRatio, topOffset.X, topOffset.Y));
        top.Set(HoleValues, values);
        top.SetArray(HolePositions, holePositions);
        top.SetArray(HoleInvScales, holeInvScales);
        top.Set(MainTex, _noiseTexture);
    }
}
