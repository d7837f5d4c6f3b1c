/*
 * Draws a crowd with one material per film. When created, a view makes the materials and gives
 * them to the renderers of its groups by number. On each late update it writes film, cell and look
 * into them and decides which groups are visible. The look comes from LiveAudienceCrowdSetting,
 * which copies its values into the views it found when it was enabled. Timeline clips change that
 * setting, or a view's culling and visible groups.
 */
namespace DALU2.Live;

/// <summary>Spectators who stand together, in one mesh for each film of the crowd.</summary>
public sealed class LiveAudienceCrowdGroup : Component
{
    /// <summary>For shows that fill only a part of the stage with people.</summary>
    [Authored] public int Id { get; private set; }
    [Authored] List<Renderer?> _renderers = [];

    internal void Draw(List<Material> materials)
    {
        // Renderer i gets the material of film i, so a group may have no more renderers than the
        // view has films. Empty places are passed over but keep their number.
        for (int i = 0; i < _renderers.Count; i++) _renderers[i]?.ShowMaterial(materials[i]);
    }

    internal void Show(bool isVisible)
    {
        foreach (var renderer in _renderers)
            if (renderer != null) renderer.Enabled = isVisible;
    }
}

/// <summary>What the people of one film look like, and what they do: its cell is the number of their movement.</summary>
public sealed class LiveAudienceCrowdTextureMovie : LiveScreenViewBase
{
    [Authored] LiveTextureMovieAsset? _textureMovieAsset;

    /// <summary>
    /// A film that is being shown goes before the authored one.
    /// </summary>
    public LiveTextureMovieAsset? TextureMovieAsset => (Shown as TextureMovieSetting)?.TextureMovieAsset ?? _textureMovieAsset;

    /// <summary>
    /// Without a shown film that has content the cell is 0, so the authored film stays on its first
    /// cell.
    /// </summary>
    public int CellIndex => Shown is TextureMovieSetting { HasContent: true } film ? film.GetCellIndexAndMixRate().Index : 0;
}

/// <summary>Draws a crowd of single people. Each has a place in a mesh; the shader lets it move on the beat.</summary>
[Runs(Late = LateOrder.Screens)]
public sealed class LiveAudienceCrowdView : TimelineTarget
{
    /// <summary>The crowd may be left out while it is seen from behind, or from before.</summary>
    public enum AutoCullingType { Disabled = 0, CullBack = 1, CullFront = 2 }

    const int MaxTextureMovieCellCount = 72, MaxGlowStickColors = 8;

    static readonly PropertyId MainTex = "_MainTex", CellCount = "_CellCount", CellUV = "_CellUV", CellIndex = "_CellIndex", TimingRange = "_RandomTimingRange",
        StickColors = "_GlowStickColors", StickIntensity = "_GlowStickIntensity", Light = "_Brightness", Tint = "_Color",
        HeightDarknessFactor = "_HeightDarknessFactor", DepthDarknessFactor = "_DepthDarknessFactor";

    [Authored] Shader _shader = null!;
    [Authored] AutoCullingType _autoCulling;
    [Authored] public List<LiveAudienceCrowdGroup?> Groups { get; private set; } = [];
    [Authored] public List<LiveAudienceCrowdTextureMovie> TextureMovies { get; private set; } = [];

    public bool EnableGlowStick { get; set; }
    /// <summary>They take turns among those who hold one.</summary>
    public List<Color> GlowStickColors { get; set; } = [];
    public float GlowStickIntensity { get; set; }
    public float Brightness { get; set; }
    public Color Color { get; set; } = Color.Clear;
    /// <summary>Where it begins, over how far, and how dark it gets: up a person, and by the person's number.</summary>
    public Vector4 HeightDarkness { get; set; }
    public Vector4 DepthDarkness { get; set; }
    public bool EnableAutoCulling { get; set; } = true;
    /// <summary>How late people may be, in sevenths of a beat.</summary>
    public int RandomTimingRange { get; set; } = 2;

    readonly List<Material> materials = [];
    /// <summary>
    /// Filled anew for each film. After a long film, a shorter one leaves old entries behind its
    /// own; CellCount goes to the shader along with them.
    /// </summary>
    readonly Vector4[] cells = new Vector4[MaxTextureMovieCellCount], sticks = new Vector4[MaxGlowStickColors];
    /// <summary>
    /// Null lets each group be seen; an empty list hides them all.
    /// </summary>
    List<int>? visibleGroupIds;

    protected override void OnCreated()
    {
        // One material per film, in the same order, and made before the groups draw, since Draw
        // looks them up by number. Films must not be added after this, because they would have no
        // material.
        foreach (var _ in TextureMovies) materials.Add(new(_shader));
        foreach (var group in Groups) group?.Draw(materials);
    }

    public override void Rest()
    {
        base.Rest();
        (EnableAutoCulling, visibleGroupIds) = (true, null);
    }

    /// <summary>Only these are seen from now on.</summary>
    public void SetVisibleGroupIds(List<int> ids) => visibleGroupIds = ids;

    protected override void OnLateUpdate()
    {
        // An absent or empty film writes nothing, so its material keeps what it last had.
        for (int i = 0; i < TextureMovies.Count; i++)
            if (TextureMovies[i].TextureMovieAsset is { IsEmpty: false } film) Write(film, TextureMovies[i].CellIndex, materials[i]);
        // 1 when the camera looks along the crowd's forward axis, -1 when it looks against it.
        // Without a camera it is 0, which passes both tests below, so culling hides nothing.
        float facing = LiveSceneViewManager.Viewer is { } camera ? Vector3.Dot(camera.Transform.Forward, Transform.Forward) : 0;
        // .2 is the cosine of about 78 degrees. CullFront hides the crowd when the two directions
        // are closer than that, CullBack when they are more than about 102 degrees apart. From the
        // side, neither hides it.
        bool isVisible = !EnableAutoCulling || _autoCulling switch
        {
            AutoCullingType.CullFront => facing <= .2f,
            AutoCullingType.CullBack => facing >= -.2f,
            _ => true,
        };
        foreach (var group in Groups) group?.Show(isVisible && (visibleGroupIds == null || visibleGroupIds.Contains(group.Id)));
    }

    void Write(LiveTextureMovieAsset film, int cell, Material into)
    {
        for (int i = 0; i < Math.Min(film.CellCount, MaxTextureMovieCellCount); i++) cells[i] = LiveTextureMovieUtil.CalcCellUV(film, i);
        into.Set(MainTex, film.Texture);
        into.Set(CellCount, film.CellCount);
        into.SetArray(CellUV, cells);
        into.Set(CellIndex, cell);
        into.Set(TimingRange, (float)RandomTimingRange);
        into.Keywords["ENABLE_GLOW_STICK"] = EnableGlowStick;
        // Slot 0 stays zero, because the loop starts at 1. With three colours, slots 1 to 7 get
        // colours 1, 2, 0, 1, 2, 0, 1. With an empty list the slots keep what they had.
        if (EnableGlowStick)
        {
            into.Set(StickIntensity, GlowStickIntensity);
            // The first one is for empty hands.
            for (int i = 1; i < sticks.Length && GlowStickColors.Count > 0; i++) sticks[i] = GlowStickColors[i % GlowStickColors.Count].ToLinear().Vector;
            into.SetArray(StickColors, sticks);
        }
        into.Set(Light, Brightness);
        into.Set(Tint, Color);
        into.Set(HeightDarknessFactor, HeightDarkness);
        // Darkness by number is used for CullBack only; the other kinds pass ones in its place.
        into.Set(DepthDarknessFactor, _autoCulling == AutoCullingType.CullBack ? DepthDarkness : Vector4.One);
    }
}

/// <summary>The look of a whole crowd, for all views on its object and below.</summary>
public sealed class LiveAudienceCrowdSetting : TimelineTarget
{
    [Authored] bool _enableGlowStick;
    [Authored] List<Color> _glowStickColors = [];
    [Authored] float _glowStickIntensity = 4;
    [Authored] float _depthDarkness = .5f;
    [Authored] int _depthDarknessRangeIndexFrom = 100, _depthDarknessRangeIndexTo = 400;
    [Authored] public Vector3 PositionOffset { get; set; }
    [Authored] public float HeightDarkness { get; set; } = .5f;
    [Authored] public float HeightDarknessRangeFrom { get; set; }
    [Authored] public float HeightDarknessRangeTo { get; set; } = .5f;
    [Authored] public int RandomTimingRange { get; set; } = 1;
    [Authored] public float GlowStickBrightness { get; set; } = 1;
    [Authored] public float Brightness { get; set; } = 1;
    [Authored] public Color Color { get; set; } = Color.White;

    List<LiveAudienceCrowdView> views = [];

    protected override void OnEnabled()
    {
        // Inactive views are included. A view created later gets no values until this component is
        // enabled again.
        views = Object.FindAll<LiveAudienceCrowdView>(inactive: true);
        UpdateView();
    }

    public override void Rest()
    {
        base.Rest();
        // Views hold copies, so a change to this setting reaches them only through UpdateView.
        UpdateView();
    }

    public void UpdateView()
    {
        foreach (var view in views)
        {
            (view.EnableGlowStick, view.GlowStickColors, view.GlowStickIntensity) =
                (_enableGlowStick, _glowStickColors, _glowStickIntensity * GlowStickBrightness);
            (view.Brightness, view.Color, view.RandomTimingRange) = (Brightness, Color, RandomTimingRange);
            // Start, length and darkness: a range from 0 to .5 with darkness .5 becomes (0, .5,
            // .5, 0).
            view.HeightDarkness = new(HeightDarknessRangeFrom, HeightDarknessRangeTo - HeightDarknessRangeFrom, HeightDarkness, 0);
            view.DepthDarkness = new(_depthDarknessRangeIndexFrom, _depthDarknessRangeIndexTo - _depthDarknessRangeIndexFrom, _depthDarkness, 0);
            // Replaces the view's local position; it is not added to it.
            view.Transform.LocalPosition = PositionOffset;
        }
    }
}

public sealed class LiveAudienceCrowdSettingTimelineTrack() : Track<LiveAudienceCrowdSetting>("Audience Crowd Setting");

public sealed class LiveAudienceCrowdSettingTimelineClip : TellingClip<LiveAudienceCrowdSetting>
{
    [Authored] public Vector3 PositionOffset;
    /// <summary>
    /// A clip left at its defaults sets brightness to .1, while the setting itself starts at 1.
    /// </summary>
    [Authored] public float GlowStickBrightness = 1, Brightness = .1f, HeightDarkness, HeightDarknessRangeFrom = .5f, HeightDarknessRangeTo = 1;
    [Authored] public Color Color = Color.White;
    [Authored] public int RandomTimingRange = 1;

    protected override void Tell(LiveAudienceCrowdSetting target, in TimelineFrame frame)
    {
        (target.PositionOffset, target.GlowStickBrightness, target.Brightness, target.Color) = (PositionOffset, GlowStickBrightness, Brightness, Color);
        (target.HeightDarkness, target.HeightDarknessRangeFrom, target.HeightDarknessRangeTo) =
            (HeightDarkness, HeightDarknessRangeFrom, HeightDarknessRangeTo);
        target.RandomTimingRange = RandomTimingRange;
        // Comes last, because it copies the values set above into the views.
        target.UpdateView();
    }
}

public sealed class LiveAudienceCrowdViewTimelineTrack() : Track<LiveAudienceCrowdView>("Audience Crowd View");

public sealed class LiveAudienceCrowdViewTimelineClip : TellingClip<LiveAudienceCrowdView>
{
    [Authored] public bool EnableAutoCulling;
    /// <summary>
    /// Left empty, the list hides each group, since the view takes only null to mean no choice. The
    /// view holds on to it until it rests or gets another.
    /// </summary>
    [Authored] public List<int> VisibleGroupIds = [];

    protected override void Tell(LiveAudienceCrowdView target, in TimelineFrame frame)
    {
        target.EnableAutoCulling = EnableAutoCulling;
        target.SetVisibleGroupIds(VisibleGroupIds);
    }
}
