namespace DALU2.Live.Character;

/// <summary>
/// Lets a hand or foot, on which it sits, reach a place after the animation has posed the limb. Two wishes may count at the same time. With
/// none the animated pose stays.
/// </summary>
public sealed class CharacterIKSolver : Component
{
    public const int MaxSettingCount = 2;

    /// <summary>The last part of its reach, which a limb stretches through ever more slowly: an elbow that locks at once jumps.</summary>
    const float LastPart = .015f;

    /// <summary>Bones between the limb's root and its end.</summary>
    [Authored] int _chainLength = 2;
    /// <summary>Metres that don't matter.</summary>
    [Authored] float _epsilon = .001f;
    [Authored] int _maxIterationCount = 50;

    /// <summary>From the root to this object.</summary>
    Transform[] joints = [];
    /// <summary>From each joint to the next, in the world.</summary>
    float[] lengths = [];
    (Vector3 Position, Quaternion Rotation)[] rest = [];
    Pose animated = new(0);
    readonly Setting[] settings = new Setting[MaxSettingCount];

    /// <summary>Of the limb in the world.</summary>
    sealed class Pose(int count)
    {
        public readonly Vector3[] Positions = new Vector3[count];
        public readonly Quaternion[] Rotations = new Quaternion[count];
    }

    /// <summary>One wish.</summary>
    sealed class Setting(int count)
    {
        public Vector3 TargetPosition, HintPosition;
        public Quaternion TargetRotation = Quaternion.Identity;
        public bool RootRotationOnly;
        public float MaxTargetDistanceScale = 1, MotionWeight, RotationWeight, HintWeight, SettingWeight;
        public readonly Pose Result = new(count);
    }

    /// <summary>How many wishes count in this frame.</summary>
    public int SettingCount { get; set; }

    public bool EnabledSettingExists => Array.Exists(settings, static setting => setting is { SettingWeight: > 0 });

    /// <summary>Takes the present pose for the limb's rest.</summary>
    public void Initialize()
    {
        joints = new Transform[_chainLength + 1];
        var joint = Transform;
        for (int i = _chainLength; i >= 0; i--, joint = joint.Parent)
            joints[i] = joint ?? throw new InvalidOperationException($"{Object} has less than {_chainLength} parents.");
        rest = [.. joints.Select(j => (j.LocalPosition, j.LocalRotation))];
        animated = new(joints.Length);
        for (int i = 0; i < MaxSettingCount; i++) settings[i] = new(joints.Length);
        OnUpdateScale();
    }

    protected override void OnEnabled() => Initialize();

    /// <summary>Call it when the performer has got another size.</summary>
    public void OnUpdateScale()
    {
        lengths = new float[joints.Length];
        for (int i = 0; i < joints.Length - 1; i++) lengths[i] = Vector3.Distance(joints[i].Position, joints[i + 1].Position);
    }

    /// <summary>Before the animation: what it leaves alone must not keep yesterday's reach.</summary>
    public void ResetJoints()
    {
        for (int i = 0; i < joints.Length; i++) (joints[i].LocalPosition, joints[i].LocalRotation) = rest[i];
    }

    /// <param name="settingWeight">Of the second wish against the first; above 0 it counts.</param>
    /// <param name="rotationWeight">How far the end turns as the target does.</param>
    /// <param name="hintWeight">How far the middle joint bends towards the hint.</param>
    /// <param name="motionWeight">0 for the animated pose, 1 for the target.</param>
    /// <param name="rootRotationOnly">The limb keeps its bend and only swings about its root.</param>
    /// <param name="maxTargetDistanceScale">How far the limb stretches, against its length: below 1 elbow or knee stay bent.</param>
    public void SetSetting(int settingIndex, float settingWeight, float rotationWeight, float hintWeight, float motionWeight,
        bool rootRotationOnly, float maxTargetDistanceScale)
    {
        if (settingIndex is < 0 or >= MaxSettingCount) return;
        var setting = settings[settingIndex];
        (setting.SettingWeight, setting.RotationWeight, setting.HintWeight) = (settingWeight, rotationWeight, Math.Clamp(hintWeight, 0, 1));
        (setting.MotionWeight, setting.RootRotationOnly) = (Math.Clamp(motionWeight, 0, 1), rootRotationOnly);
        setting.MaxTargetDistanceScale = maxTargetDistanceScale;
    }

    /// <summary>All in the world.</summary>
    public void SetTargetPositionAndRotation(int settingIndex, Vector3 targetPosition, Quaternion targetRotation, Vector3 hintPosition)
    {
        if (settingIndex is < 0 or >= MaxSettingCount) return;
        var setting = settings[settingIndex];
        (setting.TargetPosition, setting.TargetRotation, setting.HintPosition) = (targetPosition, targetRotation, hintPosition);
    }

    /// <summary>After the animation: bends the limb.</summary>
    public void ResolveIK()
    {
        if (_chainLength == 0) return;
        Setting? first = null;
        for (int i = 0; i < Math.Min(SettingCount, MaxSettingCount); i++)
        {
            var setting = settings[i];
            if (setting.SettingWeight <= 0) continue;
            if (first == null) Record();
            Solve(setting);
            if (first == null) first = setting;
            else Blend(first.Result, setting.Result, Math.Clamp(setting.SettingWeight, 0, 1));
        }
        if (first == null) return;
        for (int i = 0; i < joints.Length; i++)
            (joints[i].Position, joints[i].Rotation) = (first.Result.Positions[i], first.Result.Rotations[i]);
    }

    void Record()
    {
        for (int i = 0; i < joints.Length; i++) (animated.Positions[i], animated.Rotations[i]) = (joints[i].Position, joints[i].Rotation);
    }

    static void Blend(Pose pose, Pose other, float share)
    {
        for (int i = 0; i < pose.Positions.Length; i++)
        {
            pose.Positions[i] = Vector3.Lerp(pose.Positions[i], other.Positions[i], share);
            pose.Rotations[i] = Quaternion.Slerp(pose.Rotations[i], other.Rotations[i], share);
        }
    }

    void Solve(Setting s)
    {
        TurnRoot(s);
        if (!s.RootRotationOnly) Bend(s);
        if (joints.Length == 3 && s.HintWeight > 0) FollowHint(s);
        int end = joints.Length - 1;
        for (int i = 0; i <= end; i++)
        {
            // The end has no bone of its own and turns with the one before.
            int bone = Math.Min(i, end - 1);
            var turn = Turn.Between(animated.Positions[bone + 1] - animated.Positions[bone], s.Result.Positions[bone + 1] - s.Result.Positions[bone]);
            s.Result.Rotations[i] = turn * animated.Rotations[i];
        }
        s.Result.Rotations[end] = Quaternion.Slerp(s.Result.Rotations[end], s.TargetRotation, Math.Clamp(s.RotationWeight * s.MotionWeight, 0, 1));
    }

    /// <summary>Swings the animated limb until it points at the target.</summary>
    void TurnRoot(Setting s)
    {
        Vector3 root = animated.Positions[0], end = animated.Positions[^1];
        var turn = Turn.Between(end - root, Vector3.Lerp(end, s.TargetPosition, s.MotionWeight) - root);
        for (int i = 0; i < joints.Length; i++) s.Result.Positions[i] = root + Vector3.Transform(animated.Positions[i] - root, turn);
    }

    /// <summary>Again and again: hang the limb on the target, then on its root, always with bones of the right length.</summary>
    void Bend(Setting s)
    {
        var p = s.Result.Positions;
        Vector3 root = p[0], target = s.TargetPosition;
        float reach = lengths.Sum() * s.MaxTargetDistanceScale, last = reach * LastPart, beyond = Vector3.Distance(root, target) - reach + last;
        if (beyond > 0) target = root + (target - root).Normal() * (reach - last * MathF.Exp(-beyond / last));
        for (int round = 0; round < _maxIterationCount; round++)
        {
            p[^1] = target;
            for (int i = p.Length - 2; i > 0; i--) p[i] = p[i + 1] + (p[i] - p[i + 1]).Normal() * lengths[i];
            for (int i = 0; i < p.Length - 1; i++) p[i + 1] = p[i] + (p[i + 1] - p[i]).Normal() * lengths[i];
            if (Vector3.DistanceSquared(p[^1], target) < _epsilon * _epsilon) break;
        }
        for (int i = 0; i < p.Length; i++) p[i] = Vector3.Lerp(animated.Positions[i], p[i], s.MotionWeight);
    }

    /// <summary>Turns elbow or knee about the line from root to end.</summary>
    static void FollowHint(Setting s)
    {
        var p = s.Result.Positions;
        var axis = (p[2] - p[0]).Normal();
        Vector3 middle = OnAxis(p[1]), bend = p[1] - middle;
        var hinted = middle + Vector3.Transform(bend, Turn.Between(bend, s.HintPosition - OnAxis(s.HintPosition)));
        p[1] = Vector3.Lerp(p[1], hinted, s.HintWeight * s.MotionWeight);

        Vector3 OnAxis(Vector3 place) => p[0] + axis * Vector3.Dot(place - p[0], axis);
    }
}
