namespace Engine;

/// <summary>
/// Mixes clips into the transforms and values below one object. Whatever any bound clip moves is written every time: what the present
/// clips leave alone goes back to how it was when it was first bound, so that no mouth stays open and no head drifts.
/// </summary>
sealed class Pose(Transform root)
{
    readonly Dictionary<AnimationClip, Binding> bindings = [];
    readonly Dictionary<Transform, int> boneIndices = [];
    readonly Dictionary<(SceneObject, string), int> valueIndices = [];
    readonly List<Bone> bones = [];
    readonly List<Value> values = [];
    int treeVersion = -1;

    sealed record Binding(int[] Bones, int[] Values);

    sealed class Bone(Transform transform)
    {
        public readonly Transform Transform = transform;
        public readonly Vector3 RestPosition = transform.LocalPosition, RestScale = transform.LocalScale;
        public readonly Quaternion RestTurn = transform.LocalRotation;
        public bool MovesPosition, MovesTurn, MovesScale;
        public Vector3 Position, Scale;
        public Quaternion Turn;
        public float PositionWeight, TurnWeight, ScaleWeight;
    }

    sealed class Value(ValueBinding target)
    {
        public readonly ValueBinding Target = target;
        public readonly float Rest = target.Value;
        public float Sum, Weight;
    }

    public void Apply(ReadOnlySpan<PoseSample> samples)
    {
        if (treeVersion != root.TreeVersion)
        {
            // Something moved in the tree: paths may lead elsewhere. Rest poses stay known.
            bindings.Clear();
            treeVersion = root.TreeVersion;
        }
        foreach (var bone in bones) bone.PositionWeight = bone.TurnWeight = bone.ScaleWeight = 0;
        foreach (var value in values) value.Weight = value.Sum = 0;
        foreach (ref readonly var sample in samples)
            if (sample.Weight > 0) Add(sample.Clip, sample.Time, sample.Weight);
        foreach (var bone in bones) Write(bone);
        foreach (var value in values)
            if (value.Weight < .9999f) value.Target.Value = value.Sum + value.Rest * (1 - value.Weight);
            else value.Target.Value = value.Sum / value.Weight;
    }

    void Add(AnimationClip clip, float time, float weight)
    {
        if (!bindings.TryGetValue(clip, out var binding)) bindings[clip] = binding = Bind(clip);
        for (int i = 0; i < binding.Bones.Length; i++)
        {
            if (binding.Bones[i] < 0) continue;
            var bone = bones[binding.Bones[i]];
            var track = clip.Poses[i];
            if (track.Rotations.Length > 0)
            {
                var turn = track.TurnAt(time);
                // Every turn has two signs, which are two ways round. Bodies bend by way of their rest: the shortest way between two
                // moving clips may change sides in the middle, and an arm would jump.
                if (Quaternion.Dot(turn, bone.RestTurn) < 0) turn = -turn;
                bone.Turn = bone.TurnWeight == 0 ? turn * weight : bone.Turn + turn * weight;
                bone.TurnWeight += weight;
            }
            if (track.Positions.Length > 0)
            {
                var position = track.PositionAt(time);
                bone.Position = bone.PositionWeight == 0 ? position * weight : bone.Position + position * weight;
                bone.PositionWeight += weight;
            }
            if (track.Scales.Length > 0)
            {
                var scale = track.ScaleAt(time);
                bone.Scale = bone.ScaleWeight == 0 ? scale * weight : bone.Scale + scale * weight;
                bone.ScaleWeight += weight;
            }
        }
        for (int i = 0; i < binding.Values.Length; i++)
        {
            if (binding.Values[i] < 0) continue;
            var value = values[binding.Values[i]];
            value.Sum += clip.Values[i].Curve.Evaluate(time) * weight;
            value.Weight += weight;
        }
    }

    static void Write(Bone bone)
    {
        if (bone.MovesTurn)
        {
            var turn = bone.Turn;
            if (bone.TurnWeight < .9999f)
            {
                var rest = bone.RestTurn * (1 - bone.TurnWeight);
                turn = bone.TurnWeight == 0 ? rest : turn + rest;
            }
            bone.Transform.LocalRotation = Quaternion.Normalize(turn);
        }
        if (bone.MovesPosition) bone.Transform.LocalPosition = Mix(bone.Position, bone.PositionWeight, bone.RestPosition);
        if (bone.MovesScale) bone.Transform.LocalScale = Mix(bone.Scale, bone.ScaleWeight, bone.RestScale);

        static Vector3 Mix(Vector3 sum, float weight, Vector3 rest) =>
            weight >= .9999f ? sum / weight : weight == 0 ? rest : sum + rest * (1 - weight);
    }

    Binding Bind(AnimationClip clip)
    {
        var binding = new Binding(new int[clip.Poses.Length], new int[clip.Values.Length]);
        for (int i = 0; i < clip.Poses.Length; i++)
        {
            var track = clip.Poses[i];
            binding.Bones[i] = -1;
            if ((track.Path == "" ? root : root.Find(track.Path)) is not { } transform) continue;
            if (!boneIndices.TryGetValue(transform, out int index))
            {
                boneIndices[transform] = index = bones.Count;
                bones.Add(new(transform));
            }
            var bone = bones[index];
            bone.MovesTurn |= track.Rotations.Length > 0;
            bone.MovesPosition |= track.Positions.Length > 0;
            bone.MovesScale |= track.Scales.Length > 0;
            binding.Bones[i] = index;
        }
        for (int i = 0; i < clip.Values.Length; i++)
        {
            var track = clip.Values[i];
            binding.Values[i] = -1;
            if ((track.Path == "" ? root : root.Find(track.Path))?.Object is not { } target) continue;
            if (!valueIndices.TryGetValue((target, track.Property), out int index))
            {
                if (ValueBinding.Create(target, track.Property) is not { } value) continue;
                valueIndices[(target, track.Property)] = index = values.Count;
                values.Add(new(value));
            }
            binding.Values[i] = index;
        }
        return binding;
    }
}
