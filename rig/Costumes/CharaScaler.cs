namespace Tavit;

/// <summary>How much larger or smaller some nodes of a character are than the skeleton that all characters share.</summary>
public sealed class CharaScalerData : DataAsset
{
    public const string DefaultPositionJointName = "Hips";

    public sealed class NamedScale
    {
        [Authored] public string name = "";
        [Authored] public Vector3 localScale = Vector3.One;
    }

    [Authored] public string positionJointName = DefaultPositionJointName;
    [Authored] public NamedScale[] scaleEntries = [];
}

/// <summary>Carries a head's sizes to the body that it is put on.</summary>
public sealed class CharaScalerDataHolder : Component
{
    [Authored] public CharaScalerData? charaScalerData;
}

/// <summary>
/// Gives a character his size after each animation step. The hips keep their place above the floor, and the floor its height. The stage
/// switches it off, reads the data and scales by itself.
/// </summary>
[Runs(Update = UpdateOrder.PerformersEarly, Late = LateOrder.Performers)]
public sealed class CharaScaler : Component
{
    [Authored] public float floorHeight;
    [Authored] public bool computeHeightFromFeet;
    /// <summary>Keeps hips and floor in place.</summary>
    [Authored] public bool applyPosition = true;
    [Authored] CharaScalerData? scalerData;

    Transform? positionJoint, leftFoot, rightFoot;
    (Transform Node, Vector3 Scale)[] scaled = [];

    public CharaScalerData? ScalerData => scalerData;

    public void SetScalerData(CharaScalerData? newScalerData)
    {
        // The new data may leave alone what the old has scaled.
        Reset();
        scalerData = newScalerData;
        Resolve();
    }

    void Resolve()
    {
        (positionJoint, scaled) = (null, []);
        if (scalerData == null) return;
        Dictionary<string, Transform>? names = null;
        if (!SceneObjectUtil.LazyTryFindChild(Transform, "Reference/Hips", "Hips", ref names, out positionJoint))
            Log.Error($"<b>{Object.Name}</b> : キャラスケール用の移動値ジョイント <b>Hips</b> が見つかりません");
        names ??= SceneObjectUtil.BuildNameToObjectMap(Object.AllTransforms());
        scaled = [.. scalerData.scaleEntries.Where(entry => names.ContainsKey(entry.name)).Select(entry => (names[entry.name], entry.localScale))];
    }

    protected override void OnStarted()
    {
        Resolve();
        leftFoot = SkeletonDefinition.Usual.GetBone(Object, HumanBone.LeftFoot);
        rightFoot = SkeletonDefinition.Usual.GetBone(Object, HumanBone.RightFoot);
    }

    protected override void OnUpdate()
    {
        if (applyPosition) Reset();
    }

    protected override void OnLateUpdate() => Apply();

    protected override void OnDisabled() => Reset();

    void Reset()
    {
        foreach (var (node, _) in scaled) node.LocalScale = Vector3.One;
        if (positionJoint?.Parent is { } parent) parent.LocalPosition = default;
    }

    public void Apply()
    {
        if (scalerData == null) return;
        if (computeHeightFromFeet && leftFoot != null && rightFoot != null) floorHeight = MathF.Min(leftFoot.Position.Y, rightFoot.Position.Y);
        foreach (var (node, scale) in scaled) node.LocalScale = scale;
        if (applyPosition && positionJoint?.Parent is { } parent)
            parent.LocalPosition = (Vector3.One - parent.LocalScale) * (positionJoint.LocalPosition with { Y = floorHeight });
    }
}
