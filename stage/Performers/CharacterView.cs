using Tavit.SceneObjectExtensions;

namespace DALU2.Live.Character;

/// <summary>
/// A performer on the stage. His object stands where the scene puts him; below it <see cref="CharacterOffset"/> gives him his size, and
/// <see cref="CharacterRoot"/> is the figure that clips move.
/// </summary>
public sealed class CharacterView : Component
{
    static readonly CharacterBodyType[] LimbEnds =
        [CharacterBodyType.LeftHand, CharacterBodyType.RightHand, CharacterBodyType.LeftFoot, CharacterBodyType.RightFoot];

    const string IntercomAnchor = "C_Intercom";

    readonly Dictionary<string, Transform> bones = new(SceneObjectUtil.NameComparer);
    AutoLookAtTargetToggle? lookAtTarget;

    public ILiveCharacterModelData LiveCharacter { get; private set; } = null!;

    public LiveCostumeSet Costume => LiveCharacter.CostumeSet!;

    /// <summary>The present part of the show does without him.</summary>
    public bool Hidden { get; set; }

    /// <summary>Authored offsets count for him.</summary>
    public bool EnablePositionOffset { get; set; } = true;

    public Transform CharacterOffset { get; private set; } = null!;

    public Transform CharacterRoot { get; private set; } = null!;

    /// <summary>The node that stands on the floor.</summary>
    public Transform CharacterScaleRoot { get; private set; } = null!;

    /// <summary>His hips: where he is in his dance.</summary>
    public Transform CharacterPositionRoot { get; private set; } = null!;

    public Transform CharacterHead { get; private set; } = null!;

    public Animator Animator { get; private set; } = null!;

    /// <summary>Everything that draws him, switched off things included.</summary>
    public IReadOnlyList<Renderer> CharacterRenderers { get; private set; } = [];

    /// <summary>Those of his headset, if he wears one.</summary>
    public IReadOnlyList<Renderer> IntercomRenderers { get; private set; } = [];

    /// <summary>What a hand touches that means his headset.</summary>
    public Transform? IntercomTarget { get; private set; }

    public EyeLookNew? EyeLook { get; private set; }

    public CharacterLookAtSolver LookAtSolver { get; private set; } = null!;

    /// <summary>What lets his hands and feet reach for something, as far as he has them.</summary>
    public IReadOnlyList<CharacterIKSolver> LimbSolvers { get; private set; } = [];

    public CharacterIKSolver? LeftHandIKSolver => SolverOf(CharacterBodyType.LeftHand);

    public CharacterIKSolver? RightHandIKSolver => SolverOf(CharacterBodyType.RightHand);

    public CharacterIKSolver? LeftFootIKSolver => SolverOf(CharacterBodyType.LeftFoot);

    public CharacterIKSolver? RightFootIKSolver => SolverOf(CharacterBodyType.RightFoot);

    public PerformerRig Rig { get; private set; } = null!;

    public CharaLighting CharaLighting { get; private set; } = null!;

    /// <summary>His size against the one for which all motions are made.</summary>
    public float BodyScale { get; private set; } = 1;

    public float HeadScale { get; private set; } = 1;

    /// <summary>1 while all performers are shown in the usual size.</summary>
    public float CurrentBodyScale { get; private set; } = 1;

    /// <summary>Puts a performer together below a parent. He stands in the bind pose and has no size yet.</summary>
    /// <returns>Null, after a line in the log, when his costume set lacks something important.</returns>
    public static CharacterView? Create(int index, ILiveCharacterModelData character, Transform parent, bool withHeadset = true)
    {
        var costume = character.CostumeSet ?? throw new ArgumentException("The costume set isn't loaded.", nameof(character));
        var view = new SceneObject($"CharacterView ({index}, {costume.CharacterName})", parent).Add<CharacterView>();
        view.LiveCharacter = character;
        if (view.Assemble(costume, withHeadset)) return view;
        Log.Error($"\"{costume.Name}\" gives no performer.");
        view.Object.DestroyNow();
        return null;
    }

    bool Assemble(LiveCostumeSet costume, bool withHeadset)
    {
        CharacterOffset = new SceneObject("CharacterOffset", Transform).Transform;
        if (LiveCharacter.CreateFigure(CharacterOffset) is not { } figure) return false;
        CharacterRoot = figure.Transform;
        AddBones(figure);
        (CharacterPositionRoot, CharacterHead, CharacterScaleRoot) = (bones["Hips"], bones["Head"], bones["Reference"]);
        CharacterScaleRoot.LocalScale = Vector3.One;
        if (withHeadset && costume.IntercomTemplate?.Instantiate(CharacterHead) is { } headset)
        {
            IntercomRenderers = headset.FindAll<Renderer>(inactive: true);
            AddBones(headset);
        }
        IntercomTarget = GetBodyTransform(IntercomAnchor);
        CharacterRenderers = figure.FindAll<Renderer>(inactive: true);
        foreach (var part in Object.AllTransforms()) part.Object.Layer = Layers.Character;
        SetUpRig(figure);
        return true;

        void AddBones(SceneObject part)
        {
            foreach (var bone in part.AllTransforms()) bones.TryAdd(bone.Name, bone);
        }
    }

    void SetUpRig(SceneObject figure)
    {
        Animator = figure.GetOrAdd<Animator>();
        figure.Add<ArmsAroundBody>();
        EyeLook = figure.Get<EyeLookNew>();
        lookAtTarget = figure.Get<AutoLookAtTargetToggle>();
        // Other cameras draw floor and screens: without this one the figure might look at them.
        if (lookAtTarget != null && LiveApplication.Instance.MainCamera is { } camera) lookAtTarget.cameraTransform = camera.Transform;
        LookAtSolver = CharacterHead.Object.Add<CharacterLookAtSolver>();
        LimbSolvers = [.. LimbEnds.Select(GetBodyTransform).OfType<Transform>().Select(end => end.Object.GetOrAdd<CharacterIKSolver>())];
        figure.Get<CharaAnimator>()?.InitializeComponents();
        CharaLighting = figure.Add<CharaLighting>();
        CharaLighting.Initialize(CharacterRenderers,
            (EyeLook?.EyeRenderers ?? []).Select(eye => (eye.Renderer, eye.Side == EyeLookNew.EyeSide.Left)));
        Rig = new(figure);
        if (figure.Get<CharaScaler>() is not { } scaler) return;
        // The stage alone gives sizes here.
        scaler.Enabled = false;
        foreach (var entry in scaler.ScalerData?.scaleEntries ?? [])
        {
            if (entry.name == "Reference") BodyScale = entry.localScale.X;
            else if (entry.name == "Head") HeadScale = entry.localScale.X;
        }
    }

    /// <summary>A node of the figure or of his headset, whatever the case of its name, and with or without a namespace.</summary>
    public Transform? GetBodyTransform(string boneName) => bones.GetValueOrDefault(boneName);

    public Transform? GetBodyTransform(CharacterBodyType bodyType) =>
        CharacterUtil.GetJointName(bodyType) is { } name ? GetBodyTransform(name) : null;

    CharacterIKSolver? SolverOf(CharacterBodyType limbEnd) => GetBodyTransform(limbEnd)?.Object.Get<CharacterIKSolver>();

    public void ApplyScale(bool isNormal)
    {
        CurrentBodyScale = isNormal ? 1 : BodyScale;
        CharacterHead.LocalScale = new(isNormal ? 1 : HeadScale);
        if (CharacterOffset.LocalScale.X == CurrentBodyScale) return;
        CharacterOffset.LocalScale = new(CurrentBodyScale);
        foreach (var limb in LimbSolvers) limb.OnUpdateScale();
    }

    /// <summary>Before the animation: limbs that reached for something let go, unless a clip asks again.</summary>
    public void ResetLimbs()
    {
        for (int i = 0; i < LimbSolvers.Count; i++)
        {
            if (LimbSolvers[i].SettingCount == 0) continue;
            LimbSolvers[i].ResetJoints();
            LimbSolvers[i].SettingCount = 0;
        }
    }

    /// <summary>After the animation, when he stands in his place.</summary>
    public void ReachWithLimbs()
    {
        for (int i = 0; i < LimbSolvers.Count; i++)
            if (LimbSolvers[i].SettingCount > 0) LimbSolvers[i].ResolveIK();
    }

    /// <summary>Where his hips would be if he had the usual size, in the space of his own object.</summary>
    public Vector3 GetNormalScaleHipsPosition() => CharacterOffset.ToLocalPoint(CharacterPositionRoot.Position);

    /// <summary>How far his eyes move in this dance.</summary>
    public void SetEyeLookData(EyeLookData eyeLookData)
    {
        if (EyeLook != null) EyeLook.AnimationEyeRatio = Vector2.One / eyeLookData.animationEyeRatio;
    }

    /// <summary>What the stage wants him to look at, against what his dance wants.</summary>
    /// <param name="eyeWeights">How far his eyes follow to the sides, and up and down.</param>
    public void SetLookAtTarget(Transform? target, float weight, Vector2 eyeWeights)
    {
        if (lookAtTarget.Alive() is not { } toggle) return;
        (toggle.overrideTarget, toggle.overrideValue, toggle.overrideValueXY) = (target, weight, eyeWeights);
    }

    /// <summary>He looks where his dance wants.</summary>
    public void ResetLookAtTarget() => SetLookAtTarget(null, 0, Vector2.One);
}
