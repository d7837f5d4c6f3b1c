namespace Engine;

/// <summary>Where in the updates a component runs. The values are the order.</summary>
public enum UpdateOrder
{
    /// <summary>Performers put joints and heads back to rest before anything poses them.</summary>
    PerformersEarly,
    Normal,
}

/// <summary>
/// The stage's clock comes first, after all components that set it; timelines say which clips play where; then every animator writes its
/// pose, also while all clocks stand still; last comes what a mix of clips gets wrong.
/// </summary>
public enum AnimationOrder { BranchClock, Timelines, Animators, Corrections }

/// <summary>
/// The late updates from the pose to the picture. Each step reads what those before it have finished; only then do all values reach
/// the same frame's picture.
/// </summary>
public enum LateOrder
{
    /// <summary>Scale, placement, props, limbs, look.</summary>
    Performers,
    /// <summary>Constraints, driven keys, springs, reactions of one character.</summary>
    Rig,
    SpringJobs,
    Wind,
    BlendShapes,
    LipSync,
    Teeth,
    Eyes,
    /// <summary>Fangs, tears, blush and eye lines follow the finished face.</summary>
    FaceDetails,
    TextureSets,
    CameraManager,
    /// <summary>Camera followers, key and rim lights.</summary>
    CameraFollowers,
    /// <summary>What hangs on cameras, performers and props.</summary>
    StageObjects,
    ColorMerges,
    MovingLights,
    LayerSettings,
    /// <summary>Screens, colour views, crowd, particles.</summary>
    Screens,
    /// <summary>Beams, flares, floor spots.</summary>
    Beams,
    StageLighting,
    /// <summary>Lighting is pushed into the material slots.</summary>
    MaterialLighting,
    BlobShadows,
    RendererGroups,
    GlobalShaderValues,
    Normal,
}

/// <summary>Gives a component its place in the frame; without it, it runs at "Normal".</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class RunsAttribute : Attribute
{
    public UpdateOrder Update { get; init; } = UpdateOrder.Normal;
    public AnimationOrder Animation { get; init; } = AnimationOrder.Animators;
    public LateOrder Late { get; init; } = LateOrder.Normal;
}
