namespace Tavit;

/// <summary>How far and how fast eyes move, and how their shader's properties are called. Offsets are in the texture's units.</summary>
public sealed class EyeLookData : DataAsset
{
    /// <summary>The left eye's range; the right one has it mirrored.</summary>
    [Authored] public float uMin = -.1f, uMax = .1f;
    [Authored] public float vMin = -.04f, vMax = .005f;
    [Authored] public float rightHighlightUMin = -.1f, rightHighlightUMax = .1f;
    [Authored] public float leftHighlightUMin = -.1f, leftHighlightUMax = .1f;
    [Authored] public float highlightVMin = -.04f, highlightVMax = .005f;
    [Authored] public bool applyLimitsToAnimation = true;
    [Authored] public Vector2 animationEyeRatio = Vector2.One;
    /// <summary>Offset for each metre that an animated node moves.</summary>
    [Authored] public float helperPositionScale = -150;
    [Authored] public float animationLookAtToggleTime = 1.2f;
    /// <summary>Offset for a look straight to the side, and straight up.</summary>
    [Authored] public float sidePivotScale = -.2f, upPivotScale = .1f;
    [Authored] public float maxUVPerSecond = .8f;
    /// <summary>Texts by which the eyes' materials are found.</summary>
    [Authored] public string leftEyeMaterialToken = "eye_l", rightEyeMaterialToken = "eye_r";
    [Authored] public string offsetScalePropName = "g_UVOffsetScale", rotationPropName = "g_UVRotation", highlightOffsetPropName = "g_UVHighlightOffset";
    [Authored] public string mirrorHighlightPropName = "_MirrorHighlight", mirrorHighlightShaderKeyword = "MIRROR_HIGHLIGHT";
}

/// <summary>Carries a head's eye data to the body that it is put on.</summary>
public sealed class EyeLookDataHolder : Component
{
    [Authored] public EyeLookData? eyeLookData;
}
