namespace Engine;

/// <summary>
/// Draws what its object looks at (along +z) into its target, once a frame while it is enabled. A camera that was switched off leaves its
/// last picture.
/// </summary>
public sealed class Camera : Component
{
    internal static readonly List<Camera> Present = [];
    static readonly Listeners<Camera> CullingListeners = new("The notice before culling");
    static readonly Listeners<Camera> RenderedListeners = new("The notice after rendering");

    static readonly PropertyId SharedDepth = "_CameraDepthTexture";

    readonly List<CommandList>[] hooks = [.. Enum.GetValues<HookPoint>().Select(_ => new List<CommandList>())];
    readonly DrawList draws = new();
    Matrix4x4? ownView, ownProjection;
    float? ownAspect;
    RenderTexture? screenTarget;

    /// <summary>Raised before any camera decides what it sees; listeners that want one of them compare.</summary>
    public static event Action<Camera> Culling
    {
        add => CullingListeners.Add(value);
        remove => CullingListeners.Remove(value);
    }

    /// <summary>Raised after any camera has finished its picture.</summary>
    public static event Action<Camera> Rendered
    {
        add => RenderedListeners.Add(value);
        remove => RenderedListeners.Remove(value);
    }

    /// <summary>All that are enabled; those with a lower <see cref="Depth"/> draw earlier.</summary>
    public static IReadOnlyList<Camera> All => Present;

    [Authored] public float Depth { get; set; }

    /// <summary>One bit for each layer that it sees.</summary>
    [Authored] public uint CullingMask { get; set; } = Layers.All;

    [Authored] public ClearMode ClearMode { get; set; }

    /// <summary>As seen on screen; alpha is kept.</summary>
    [Authored] public Color ClearColor { get; set; } = Color.Clear;

    /// <summary>Without a target the camera draws nothing, unless it <see cref="IsOnScreen"/>.</summary>
    public RenderTexture? Target { get; set; }

    /// <summary>
    /// The picture fills the window, below the interface. Without a target the camera then gets one of the screen's size.
    /// </summary>
    [Authored] public bool IsOnScreen { get; set; }

    /// <summary>Metres along the view.</summary>
    [Authored] public float Near { get; set; } = .1f;

    [Authored] public float Far { get; set; } = 100;

    /// <summary>Vertical, in degrees.</summary>
    [Authored] public float FieldOfView { get; set; } = 60;

    [Authored] public bool IsOrthographic { get; set; }

    /// <summary>Half the height that an orthographic camera sees, in metres.</summary>
    [Authored] public float OrthographicSize { get; set; } = 5;

    /// <summary>
    /// The camera has a sensor of a fixed shape, all of which stays in the picture: narrow pictures show more above and below.
    /// </summary>
    [Authored] public bool IsPhysical { get; set; }

    /// <summary>In millimetres.</summary>
    [Authored] public Vector2 SensorSize { get; set; } = new(36, 24);

    /// <summary>How far the lens is moved, as a share of the sensor.</summary>
    [Authored] public Vector2 LensShift { get; set; }

    /// <summary>In millimetres; another way to say <see cref="FieldOfView"/>.</summary>
    public float FocalLength
    {
        get => SensorSize.Y / 2 / MathF.Tan(FieldOfView * MathF.PI / 360);
        set => FieldOfView = MathF.Atan(SensorSize.Y / 2 / value) * 360 / MathF.PI;
    }

    /// <summary>What is drawn after the solid things, and by later cameras, can read their depth as _CameraDepthTexture.</summary>
    [Authored] public bool SharesDepth { get; set; }

    /// <summary>Everything is drawn with this shader instead of its own, with its own values.</summary>
    public Shader? ReplacementShader { get; set; }

    /// <summary>
    /// Only things whose shader has the same value for this tag as a pass of the replacement are drawn, with that pass; "" for all.
    /// </summary>
    public string ReplacementTag { get; set; } = "";

    /// <summary>What the last picture cost.</summary>
    public DrawCounts Counts { get; private set; }

    /// <summary>
    /// Everything that the last picture shows lies in this part of it, from (0, 0) in its lower left corner to (1, 1). Hooks may draw anywhere,
    /// but those after everything only take the picture over.
    /// </summary>
    public Rect Filled
    {
        get
        {
            for (var point = HookPoint.BeforeOpaque; point < HookPoint.AfterEverything; point++)
                if (hooks[(int)point].Count > 0) return new(0, 0, 1, 1);
            return draws.Filled;
        }
    }

    /// <summary>Width ÷ height: the target's, or the screen's, unless set.</summary>
    public float Aspect
    {
        get
        {
            if (ownAspect is { } own) return own;
            if (Target != null) return (float)Target.Width / Target.Height;
            var screen = Screen.Area;
            return screen.IsEmpty ? 1 : (float)screen.Width / screen.Height;
        }
        set => ownAspect = value;
    }

    /// <summary>From the world to the camera, which looks along −z as the graphics card expects. Stays as set; it may mirror.</summary>
    public Matrix4x4 View
    {
        get => ownView ?? OwnPlace();
        set => ownView = value;
    }

    Matrix4x4 OwnPlace()
    {
        var place = Matrix4x4.CreateFromQuaternion(Transform.Rotation);
        place.Translation = Transform.Position;
        Matrix4x4.Invert(place, out var inverse);
        return inverse * Matrix4x4.CreateScale(1, 1, -1);
    }

    /// <summary>From the camera to the picture; depth goes from −1 to 1. Stays as set until it is reset.</summary>
    public Matrix4x4 Projection
    {
        get => ownProjection ?? LensProjection();
        set => ownProjection = value;
    }

    public void ResetProjection() => ownProjection = null;

    public Frustum Frustum => new(View * Projection);

    Matrix4x4 LensProjection()
    {
        float aspect = Aspect, depth = Far - Near;
        if (IsOrthographic)
            return new(
                1 / (OrthographicSize * aspect), 0, 0, 0,
                0, 1 / OrthographicSize, 0, 0,
                0, 0, -2 / depth, 0,
                0, 0, -(Far + Near) / depth, 1);
        // How wide the sensor is in the picture, and how much more than the sensor that shows.
        float width = IsPhysical ? SensorSize.X / SensorSize.Y / aspect : 1, more = MathF.Max(1, width);
        float slope = MathF.Tan(FieldOfView * MathF.PI / 360) * more;
        var shift = IsPhysical ? 2 * LensShift * new Vector2(width, 1) / more : default;
        return new(
            1 / (slope * aspect), 0, 0, 0,
            0, 1 / slope, 0, 0,
            shift.X, shift.Y, -(Far + Near) / depth, -1,
            0, 0, -2 * Far * Near / depth, 0);
    }

    /// <summary>The camera's projection with another near plane: nothing behind it is seen. For mirrors.</summary>
    /// <param name="plane">In the space of <see cref="View"/>: normal towards what is seen, and distance.</param>
    public Matrix4x4 ObliqueProjection(Vector4 plane)
    {
        var projection = LensProjection();
        Matrix4x4.Invert(projection, out var inverse);
        // The corner of the view that lies farthest behind the plane must end at depth 1.
        var corner = Vector4.Transform(new Vector4(MathF.Sign(plane.X), MathF.Sign(plane.Y), 1, 1), inverse);
        var depth = plane * (2 / Vector4.Dot(plane, corner));
        projection.M13 = depth.X - projection.M14;
        projection.M23 = depth.Y - projection.M24;
        projection.M33 = depth.Z - projection.M34;
        projection.M43 = depth.W - projection.M44;
        return projection;
    }

    /// <summary>Where a point appears: (0, 0) is the lower left corner, (1, 1) the upper right; z is its distance along the view.</summary>
    public Vector3 ToViewport(Vector3 point)
    {
        var view = Vector3.Transform(point, View);
        var place = Vector4.Transform(view, Projection);
        return new(place.X / place.W / 2 + .5f, place.Y / place.W / 2 + .5f, -view.Z);
    }

    /// <summary>The point that appears at a place of the picture and lies at the distance z along the view.</summary>
    public Vector3 ToWorld(Vector3 viewport)
    {
        Matrix4x4.Invert(Projection, out var inverse);
        var near = Point(-1);
        var far = Point(1);
        float share = (-viewport.Z - near.Z) / (far.Z - near.Z);
        Matrix4x4.Invert(View, out var place);
        return Vector3.Transform(near + (far - near) * share, place);

        Vector3 Point(float depth)
        {
            var point = Vector4.Transform(new Vector4(viewport.X * 2 - 1, viewport.Y * 2 - 1, depth, 1), inverse);
            return new Vector3(point.X, point.Y, point.Z) / point.W;
        }
    }

    /// <summary>Sees as much as another one, and as far.</summary>
    public void MatchLens(Camera other)
    {
        (IsOrthographic, OrthographicSize, IsPhysical) = (other.IsOrthographic, other.OrthographicSize, other.IsPhysical);
        (FieldOfView, SensorSize, LensShift) = (other.FieldOfView, other.SensorSize, other.LensShift);
        (Near, Far) = (other.Near, other.Far);
    }

    /// <summary>Runs the commands at this point of every picture from now on, after those attached before.</summary>
    public void Attach(HookPoint point, CommandList commands) => hooks[(int)point].Add(commands);

    public void Detach(HookPoint point, CommandList commands) => hooks[(int)point].Remove(commands);

    public void DetachAll(HookPoint point) => hooks[(int)point].Clear();

    /// <summary>Draws the picture now, whether or not the camera is enabled.</summary>
    public void Render()
    {
        if (IsOnScreen) FitScreen();
        if (Target is not { IsDisposed: false } || !GraphicsDevice.IsOpen) return;
        Rendering.BeginPicture();
        var before = GraphicsDevice.Counts;
        CullingListeners.Tell(this);
        draws.Collect(this);
        SetUp();
        Pipeline.Clear(ClearMode == ClearMode.ColorAndDepth ? ClearColor : null, depth: ClearMode != ClearMode.Nothing);
        RunHooks(HookPoint.BeforeOpaque);
        draws.Draw(solid: true);
        if (SharesDepth && Target.HasDepth) Shader.Globals.Set(SharedDepth, Target.Depth);
        RunHooks(HookPoint.AfterOpaque);
        RunHooks(HookPoint.BeforeTransparent);
        draws.Draw(solid: false);
        RunHooks(HookPoint.AfterTransparent);
        RunHooks(HookPoint.BeforeImageEffects);
        RunHooks(HookPoint.AfterEverything);
        CommandList.EndPicture();
        Counts = GraphicsDevice.Counts - before;
        RenderedListeners.Tell(this);
    }

    void FitScreen()
    {
        var screen = Screen.Area;
        if (screen.IsEmpty || Target != screenTarget) return;
        Target = screenTarget ??= new(screen.Width, screen.Height, TextureFormat.Color, depth: true) { Name = "Screen" };
        screenTarget.Resize(screen.Width, screen.Height);
    }

    void SetUp()
    {
        Pipeline.SetTarget(Target!);
        Pipeline.SetView(View, Projection);
    }

    void RunHooks(HookPoint point)
    {
        var lists = hooks[(int)point];
        if (lists.Count == 0) return;
        for (int i = 0; i < lists.Count; i++)
        {
            lists[i].Run(this);
            // The next one starts from the camera's own view again.
            SetUp();
        }
    }

    protected internal override void OnEnabled() => Present.Add(this);

    protected internal override void OnDisabled() => Present.Remove(this);
}
