namespace DALU2.Live;

/// <summary>A sky round the camera, just before the farthest that it sees; or round its own place.</summary>
[Runs(Late = LateOrder.Screens)]
public sealed class SkyboxView : MaterialPropertySetter
{
    public enum PositionType { ViewCamera = 0, Transform = 1 }

    const float ShareOfFar = .9f;

    [Authored] Mesh? _mesh;
    [Authored] Material? _material;
    [Authored] PositionType _positionType;

    MeshRenderer renderer = null!;

    protected override void OnCreated()
    {
        renderer = new SceneObject("Sky", Transform) { Layer = Object.Layer }.Add<MeshRenderer>();
        renderer.Mesh = _mesh;
        Clear();
    }

    public override void SetProperty(in MaterialPropertyInfo info)
    {
        if (info.Type is not (MaterialPropertyType.VectorArray or MaterialPropertyType.MatrixArray)) info.WriteTo(renderer.Values);
    }

    /// <summary>None brings back the sky's own.</summary>
    public override void SetMaterial(Material? material) => renderer.Materials = [material ?? _material];

    public override void Clear()
    {
        SetMaterial(null);
        renderer.Values.Clear();
    }

    protected override void OnLateUpdate()
    {
        var camera = LiveApplication.Instance.MainCamera;
        renderer.Transform.Position = _positionType == PositionType.ViewCamera ? camera.Transform.Position : Transform.Position;
        renderer.Transform.LocalScale = new(camera.Far * ShareOfFar);
    }
}

/// <summary>Gives a sky its picture, in a colour that timelines change.</summary>
[Runs(Late = LateOrder.Screens)]
public sealed class LiveSkyBoxView : Component
{
    static readonly PropertyId Tint = "_Tint", Tex = "_Tex";

    [Authored] SkyboxView _sky = null!;
    [Authored] LiveColorView _colorView = null!;
    [Authored] Texture? _cubemap;

    protected override void OnLateUpdate()
    {
        _sky.SetColor(Tint, _colorView.ShownColor);
        _sky.SetTexture(Tex, _cubemap);
    }
}

/// <summary>A surface in the sum of several colours.</summary>
[Runs(Late = LateOrder.Screens)]
public sealed class LiveBackgroundColorView : Component
{
    const int Queue = 2050;
    static readonly PropertyId UnlitColor = "_UnlitColor";

    [Authored] Shader _shader = Shader.Find("Stage/Plain");
    [Authored] List<LiveColorView> _liveColorViews = [];
    Material material = null!;

    protected override void OnCreated() => Object.Get<MeshRenderer>()!.Materials = [material = new(_shader) { Queue = Queue }];

    protected override void OnLateUpdate()
    {
        var sum = Vector4.Zero;
        foreach (var view in _liveColorViews)
            if (view.IsActive) sum += view.ShownColor.Vector;
        material.Set(UnlitColor, new Color(sum.X, sum.Y, sum.Z));
    }
}

/// <summary>A picture far behind everything, such as a low sun.</summary>
[Runs(Late = LateOrder.Screens)]
public sealed class LiveBackgroundTextureView : LiveColorView
{
    static readonly PropertyId ColorId = "_Color", MainTex = "_MainTex", MainTexPlace = "_MainTex_ST";

    [Authored] Shader _shader = Shader.Find("Stage/Background");
    [Authored] MeshRenderer? _meshRenderer;
    [Authored] Texture? _texture;
    [Authored] Vector2 _tiling = Vector2.One, _offset;
    Material material = null!;

    protected override void OnCreated() => (_meshRenderer ?? Object.Get<MeshRenderer>()!).Materials = [material = new(_shader)];

    protected override void OnLateUpdate()
    {
        material.Set(ColorId, ShownColor);
        material.Set(MainTex, _texture);
        material.Set(MainTexPlace, new Vector4(_tiling, _offset.X, _offset.Y));
    }
}
