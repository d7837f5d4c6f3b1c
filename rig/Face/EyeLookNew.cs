using Tavit.Costumes;

namespace Tavit;

/// <summary>
/// Moves pupils and their highlights within their textures. A provider works out three vectors for each eye; listeners may change them
/// before the shader gets them.
/// </summary>
[Runs(Late = LateOrder.Eyes)]
public sealed class EyeLookNew : Component, IAssembled
{
    public enum EyeSide { Left, Right }

    public enum EyeLookMode { Animation, LookAtTarget, Override }

    /// <summary>Fills in one vector for each eye: the pupil's offset and scale, the highlight's turn in degrees, and its offset.</summary>
    public interface IEyeLookProvider
    {
        void ComputeUVs(EyeLookData eyeLookData, Vector4[] eyeOffsets, Vector4[] eyeHighlightRotations, Vector4[] eyeHighlightOffsets);
    }

    public interface IEyeLookListener
    {
        void OnPostComputeUVs(Vector4[] eyeOffsets, Vector4[] eyeHighlightOffsets);
    }

    public sealed record EyeMaterial(Renderer Renderer, int SubMeshIndex, EyeSide Side)
    {
        /// <summary>A copy that only this eye uses.</summary>
        public Material GetMaterial() => Renderer.OwnMaterial(SubMeshIndex);
    }

    public sealed record EyeRenderer(Renderer Renderer, EyeSide Side);

    const string LeftPath = "MODEL/M_PupALL_L_A_Def", RightPath = "MODEL/M_PupALL_R_A_Def";

    [Authored] public EyeLookData? eyeLookData;
    /// <summary>Where the eyes are, and which way they look at rest.</summary>
    [Authored] public Transform? selfEyePivot;
    /// <summary>Off when a <see cref="LookAtController"/> calls <see cref="Apply"/>.</summary>
    [Authored] public bool updateAutomatically = true;
    [Authored] public EyeLookMode mode;
    [Authored] public Vector3 lookAtTargetPosition;
    /// <summary>What is further away, or too far to the side, isn't looked at.</summary>
    [Authored] public float lookAtTargetRange = 40, lookAtTargetAngleDot;
    [Authored] public Vector2 overrideLeftEyeUVs, overrideRightEyeUVs;

    readonly List<IEyeLookListener> listeners = [];
    PropertyId offsetScaleProperty, rotationProperty, mirrorHighlightProperty, highlightOffsetProperty;
    EyeMaterial[] eyeMaterials = [];
    EyeRenderer[] eyeRenderers = [];
    EyeLookAtTarget? eyeLookAtTarget;
    EyeLookOverride? eyeLookOverride;
    Vector4[] eyeOffsets = [], eyeHighlightRotations = [], eyeHighlightOffsets = [];

    public EyeLookAnimation? AnimationEyeLookProvider { get; private set; }

    /// <summary>The left eye first.</summary>
    public IReadOnlyList<EyeMaterial> EyeMaterials => eyeMaterials;

    /// <summary>For code that lights eyes apart.</summary>
    public IReadOnlyList<EyeRenderer> EyeRenderers => eyeRenderers;

    public bool MirrorHighlights { get; private set; }

    /// <summary>Makes animated looks fit eyes other than those they were made for.</summary>
    public Vector2 AnimationEyeRatio
    {
        get => AnimationEyeLookProvider?.AnimationEyeRatio ?? Vector2.One;
        set
        {
            if (AnimationEyeLookProvider != null) AnimationEyeLookProvider.AnimationEyeRatio = value;
        }
    }

    /// <summary>How much the eyes follow the target instead of the animation.</summary>
    public float AnimationLookAtBlend => AnimationEyeLookProvider?.AnimationLookAtBlend ?? 0;

    EyeLookData Data => eyeLookData ??= new();

    protected override void OnCreated()
    {
        selfEyePivot = selfEyePivot.Alive() ?? Transform;
        InitializeEyeLookProviders();
    }

    protected override void OnStarted() => FindEyes();

    protected override void OnLateUpdate()
    {
        if (updateAutomatically) Apply();
    }

    void IAssembled.OnAssembled(SceneObject character) => Initialize();

    /// <summary>Finds eyes and nodes anew, after the character was put together.</summary>
    public void Initialize()
    {
        InitializeEyeLookProviders();
        FindEyes();
    }

    void InitializeEyeLookProviders()
    {
        eyeLookAtTarget = new(this);
        eyeLookOverride = new(this);
        AnimationEyeLookProvider = new(this, eyeLookAtTarget);
    }

    void FindEyes()
    {
        eyeMaterials = FindEyeMaterials();
        eyeRenderers = [.. eyeMaterials.Select(eye => new EyeRenderer(eye.Renderer, eye.Side))];
        if (eyeMaterials is [var first, ..])
            MirrorHighlights = first.Renderer.Materials[first.SubMeshIndex]!.Keywords[Data.mirrorHighlightShaderKeyword];
        eyeOffsets = new Vector4[eyeMaterials.Length];
        Array.Fill(eyeOffsets, new(0, 0, 1, 1));
        eyeHighlightRotations = new Vector4[eyeMaterials.Length];
        eyeHighlightOffsets = new Vector4[eyeMaterials.Length];
        (offsetScaleProperty, rotationProperty) = (Data.offsetScalePropName, Data.rotationPropName);
        (mirrorHighlightProperty, highlightOffsetProperty) = (Data.mirrorHighlightPropName, Data.highlightOffsetPropName);
    }

    EyeMaterial[] FindEyeMaterials()
    {
        EyeMaterial? left = null, right = null;
        if (Transform.Find(LeftPath)?.Object.Get<Renderer>() is { } leftEye && Transform.Find(RightPath)?.Object.Get<Renderer>() is { } rightEye)
        {
            left = Find(leftEye, EyeSide.Left);
            right = Find(rightEye, EyeSide.Right);
        }
        var found = new List<EyeMaterial>(new[] { left, right }.OfType<EyeMaterial>());
        if (found.Count == 2) return [.. found];
        foreach (var renderer in Object.FindAll<Renderer>())
        {
            if (left == null && (left = Find(renderer, EyeSide.Left)) != null) found.Add(left);
            if (right == null && (right = Find(renderer, EyeSide.Right)) != null) found.Add(right);
        }
        return [.. found];

        EyeMaterial? Find(Renderer renderer, EyeSide side)
        {
            string token = side == EyeSide.Left ? Data.leftEyeMaterialToken : Data.rightEyeMaterialToken;
            int slot = Array.FindIndex(renderer.Materials, m => m != null && m.Name.Contains(token, StringComparison.OrdinalIgnoreCase));
            return slot < 0 ? null : new(renderer, slot, side);
        }
    }

    public void Apply()
    {
        IEyeLookProvider provider = mode switch
        {
            EyeLookMode.LookAtTarget => eyeLookAtTarget!,
            EyeLookMode.Override => eyeLookOverride!,
            _ => AnimationEyeLookProvider!,
        };
        provider.ComputeUVs(Data, eyeOffsets, eyeHighlightRotations, eyeHighlightOffsets);
        for (int i = 0; i < listeners.Count; i++) listeners[i].OnPostComputeUVs(eyeOffsets, eyeHighlightOffsets);
        for (int i = 0; i < eyeMaterials.Length; i++)
        {
            var eye = eyeMaterials[i];
            if (!eye.Renderer.IsAlive) continue;
            var values = eye.Renderer.SlotValues(eye.SubMeshIndex);
            values.Set(offsetScaleProperty, eyeOffsets[i]);
            values.Set(rotationProperty, eyeHighlightRotations[i]);
            values.Set(highlightOffsetProperty, eyeHighlightOffsets[i]);
        }
    }

    /// <summary>Highlights as from a light on the other side, in both eyes.</summary>
    public void SetMirrorHighlights(bool shouldMirror)
    {
        if (shouldMirror == MirrorHighlights) return;
        MirrorHighlights = shouldMirror;
        foreach (var eye in eyeMaterials)
        {
            var material = eye.GetMaterial();
            material.Set(mirrorHighlightProperty, shouldMirror ? 1 : 0);
            material.Keywords[Data.mirrorHighlightShaderKeyword] = shouldMirror;
        }
    }

    public void AddPostUpdateListener(IEyeLookListener listener)
    {
        if (!listeners.Contains(listener)) listeners.Add(listener);
    }

    /// <summary>The eyes look straight ahead until something animates them again.</summary>
    public void ResetEyeLookAnimation() => AnimationEyeLookProvider?.ResetHelperTransforms();

    /// <summary>Offsets of pupils as a shader wants them, with highlights at rest.</summary>
    public static void BuildLookAtTargetUVs(Vector2[] eyeUVs, Vector4[] workEyeOffsets, Vector4[] workEyeHighlightRotations,
        Vector4[] workEyeHighlightOffsets)
    {
        for (int i = 0; i < Math.Min(eyeUVs.Length, workEyeOffsets.Length); i++)
        {
            workEyeOffsets[i] = new(eyeUVs[i], 1, 1);
            workEyeHighlightRotations[i].X = 0;
            (workEyeHighlightOffsets[i].X, workEyeHighlightOffsets[i].Y) = (0, 0);
        }
    }
}
