/*
 * Computes pupil offsets, highlight rotations and highlight offsets for the eyes from animated
 * helper nodes, and mixes them with those of an EyeLookAtTarget. FindEyeHelpers looks the nodes up
 * once, and a missing one counts as neutral. On each ComputeUVs the blend function, by default the
 * two switches, decides whether the animation, the target or a mixture of both fills the caller's
 * arrays. The mixture needs a second set of arrays, kept between calls.
 */
namespace Tavit;

/// <summary>
/// Reads the look from nodes that clips move: one for both eyes, one for each, and the same for highlights. Two more say by their place
/// how much the eyes leave the animation for a target.
/// </summary>
public sealed class EyeLookAnimation : EyeLookNew.IEyeLookProvider
{
    const float Unseen = 1e-4f, Whole = .9999f;
    /// <summary>A switch is fully on when its node has moved by so many metres.</summary>
    const float SwitchedOn = .01f;

    readonly EyeLookAtTarget eyeLookAtTarget;
    readonly Transform?[] eyeHelpers = new Transform?[2], eyeHighlightOffsetHelpers = new Transform?[2];
    Transform? centerEyeHelper, centerEyeHighlightOffsetHelper, lookAtCameraToggle, lookAtLocatorToggle;
    Vector4[] blendEyeOffsets = [], blendEyeHighlightRotations = [], blendEyeHighlightOffsets = [];

    public EyeLookAnimation(EyeLookNew eyeLook, EyeLookAtTarget eyeLookAtTarget)
    {
        this.eyeLookAtTarget = eyeLookAtTarget;
        // The fields are read at each call, so nodes found by a later FindEyeHelpers are used
        // without setting this again.
        AutoLookAtBlendFunction = () => GetToggleBlend(lookAtCameraToggle, lookAtLocatorToggle);
        FindEyeHelpers(eyeLook.Object);
    }

    public Vector2 AnimationEyeRatio { get; set; } = Vector2.One;

    /// <summary>0 for the animation, 1 for the target.</summary>
    public Func<float> AutoLookAtBlendFunction { get; set; }

    /// <summary>The target's share sideways and up and down.</summary>
    public Func<Vector2> AutoLookAtBlendFunctionXY { get; set; } = static () => Vector2.One;

    /// <summary>
    /// The blend function's raw result from the last ComputeUVs; a function of the caller's own may
    /// take it outside 0 to 1.
    /// </summary>
    public float AnimationLookAtBlend { get; private set; }

    /// <summary>What the switches for the camera and for a point in the scene say.</summary>
    internal static float GetToggleBlend(Transform? camera, Transform? locator) =>
        camera == null ? 0 : MathF.Min(MathF.Max(GetToggle(camera), GetToggle(locator)) / SwitchedOn, 1);

    /// <summary>
    /// The direction of the move doesn't matter. With the camera's switch at .004 and the locator's
    /// at -.006, the larger, .006, gives a blend of .6; without a camera switch the blend is 0
    /// whatever the locator says.
    /// </summary>
    internal static float GetToggle(Transform? toggle) => toggle == null ? 0 : MathF.Abs(toggle.LocalPosition.X);

    public void FindEyeHelpers(SceneObject rootObject)
    {
        // Passed by ref to each search below, so a table that one of them fills in is at hand for
        // the next.
        Dictionary<string, Transform>? names = null;
        eyeHelpers[0] = Find("C_3_L_FaceLook");
        eyeHelpers[1] = Find("C_3_R_FaceLook");
        centerEyeHelper = Find("C_3_C_FaceLook");
        eyeHighlightOffsetHelpers[0] = Find("C_3_L_EyeHighlight");
        eyeHighlightOffsetHelpers[1] = Find("C_3_R_EyeHighlight");
        centerEyeHighlightOffsetHelper = Find("C_3_C_EyeHighlight");
        lookAtCameraToggle = Find("C_3_C_FaceLookTargetSwitch");
        lookAtLocatorToggle = Find("C_3_C_FaceLookLocatorSwitch");

        Transform? Find(string name) =>
            SceneObjectUtil.LazyTryFindChild(rootObject.Transform, $"H_3_LookGrp/{name}_rot/{name}", name, ref names, out var node) ? node : null;
    }

    /// <summary>
    /// Brings the nodes to neutral: no offset, no turn, a scale that changes nothing, and switches
    /// that leave the eyes to the animation.
    /// </summary>
    public void ResetHelperTransforms()
    {
        foreach (var node in (Transform?[])[.. eyeHelpers, centerEyeHelper, .. eyeHighlightOffsetHelpers, centerEyeHighlightOffsetHelper,
            lookAtCameraToggle, lookAtLocatorToggle])
        {
            if (node == null) continue;
            (node.LocalPosition, node.LocalRotation, node.LocalScale) = (Vector3.Zero, Quaternion.Identity, Vector3.One);
        }
    }

    public void ComputeUVs(EyeLookData eyeLookData, Vector4[] eyeOffsets, Vector4[] eyeHighlightRotations, Vector4[] eyeHighlightOffsets)
    {
        float blend = AnimationLookAtBlend = AutoLookAtBlendFunction();
        var blendXY = AutoLookAtBlendFunctionXY();
        if (blend <= Unseen)
        {
            ComputeAnimationEyeUVs(eyeLookData, eyeOffsets, eyeHighlightRotations, eyeHighlightOffsets);
            // Of the three ways through this method, only this one hands the animated offsets to
            // the target for overriding.
            eyeLookAtTarget.OverrideLookUVs(eyeOffsets);
            return;
        }
        if (blend >= Whole && blendXY.X >= Whole && blendXY.Y >= Whole)
        {
            eyeLookAtTarget.ComputeUVs(eyeLookData, eyeOffsets, eyeHighlightRotations, eyeHighlightOffsets);
            return;
        }
        // Made anew only when the number of eyes changes. They start as copies, so whatever the
        // target might leave unwritten begins with the caller's values.
        if (blendEyeOffsets.Length != eyeOffsets.Length)
            (blendEyeOffsets, blendEyeHighlightRotations, blendEyeHighlightOffsets) = ([.. eyeOffsets], [.. eyeHighlightRotations], [.. eyeHighlightOffsets]);
        ComputeAnimationEyeUVs(eyeLookData, eyeOffsets, eyeHighlightRotations, eyeHighlightOffsets);
        eyeLookAtTarget.ComputeUVs(eyeLookData, blendEyeOffsets, blendEyeHighlightRotations, blendEyeHighlightOffsets);
        // The separate shares touch only x and y; z and w, which hold the pupil's scale, follow
        // the blend alone. A blend of .5 with (1, .4) gives (.5, .2, .5, .5), so an x of .1 moves
        // halfway to a target of .3 and becomes .2.
        var share = Vector4.Clamp(new(blend * blendXY.X, blend * blendXY.Y, blend, blend), Vector4.Zero, Vector4.One);
        for (int i = 0; i < eyeOffsets.Length; i++)
        {
            eyeOffsets[i] += (blendEyeOffsets[i] - eyeOffsets[i]) * share;
            eyeHighlightRotations[i] += (blendEyeHighlightRotations[i] - eyeHighlightRotations[i]) * share;
            eyeHighlightOffsets[i] += (blendEyeHighlightOffsets[i] - eyeHighlightOffsets[i]) * share;
        }
    }

    /// <summary>What the nodes say, without a look at the target.</summary>
    public void ComputeAnimationEyeUVs(EyeLookData data, Vector4[] eyeOffsets, Vector4[] eyeHighlightRotations, Vector4[] eyeHighlightOffsets)
    {
        // Without any look node the arrays keep what they held, even if there are highlight nodes.
        if (centerEyeHelper == null && eyeHelpers[0] == null && eyeHelpers[1] == null) return;
        Vector2 center = Place(centerEyeHelper), centerScale = Size(centerEyeHelper), centerHighlight = Place(centerEyeHighlightOffsetHelper);
        // The minus turns y over: a node that moves up lowers the second texture coordinate.
        var perMetre = AnimationEyeRatio * data.animationEyeRatio * data.helperPositionScale * new Vector2(1, -1);
        for (int i = 0; i < eyeOffsets.Length; i++)
        {
            // Only the first two entries, left and then right, have nodes of their own; further
            // ones follow the centre nodes alone, but still take their limits in turn as left and
            // right.
            var eye = i < 2 ? eyeHelpers[i] : null;
            Vector2 pupil = (center + Place(eye)) * perMetre, scale = centerScale * Size(eye);
            var highlight = (centerHighlight + Place(i < 2 ? eyeHighlightOffsetHelpers[i] : null)) * perMetre;
            if (data.applyLimitsToAnimation) Limit(data, i % 2 == 0, ref pupil, ref highlight);
            // Scales are stored as reciprocals, so a node scaled to 2 gives .5.
            eyeOffsets[i] = new(pupil, 1 / scale.X, 1 / scale.Y);
            // Counted to either side, a turn fades on the short way.
            eyeHighlightRotations[i].X = eye == null ? 0 : -DrivenKey.ClampDegrees(eye.LocalAngles.Z);
            (eyeHighlightOffsets[i].X, eyeHighlightOffsets[i].Y) = (highlight.X, highlight.Y);
        }

        static Vector2 Place(Transform? node) => node == null ? default : new(node.LocalPosition.X, node.LocalPosition.Y);

        // Takes x and z, unlike Place, which takes x and y. A missing node gives 1, which leaves
        // the product as it is.
        static Vector2 Size(Transform? node) => node == null ? Vector2.One : new(node.LocalScale.X, node.LocalScale.Z);
    }

    /// <summary>Highlights are limited where they lie in the end, not by their distance from the pupil.</summary>
    static void Limit(EyeLookData data, bool isLeft, ref Vector2 pupil, ref Vector2 highlight)
    {
        // The right eye's range is mirrored: with uMin -.1 and uMax .2 the left eye may go from
        // -.1 to .2, the right one from -.2 to .1.
        pupil = isLeft ? Vector2.Clamp(pupil, new(data.uMin, data.vMin), new(data.uMax, data.vMax))
            : Vector2.Clamp(pupil, new(-data.uMax, data.vMin), new(-data.uMin, data.vMax));
        // Uses the pupil after its own limit. With a pupil at .2, a highlight at .1 and a maximum
        // of .25, the sum .3 is cut to .25, which leaves a highlight offset of .05.
        var sum = pupil + highlight;
        highlight = (isLeft ? Vector2.Clamp(sum, new(data.leftHighlightUMin, data.highlightVMin), new(data.leftHighlightUMax, data.highlightVMax))
            : Vector2.Clamp(sum, new(-data.rightHighlightUMax, data.highlightVMin), new(-data.rightHighlightUMin, data.highlightVMax))) - pupil;
    }
}
