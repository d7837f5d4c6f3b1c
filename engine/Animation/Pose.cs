namespace Engine;

/// <summary>
/// Mixes clips into the transforms and values below one object, each layer over those below. Whatever any bound clip moves is written
/// every time: what the present clips leave alone goes back to how it was when it was first bound, so that no mouth stays open and no head
/// drifts.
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

    /// <summary>One value of the pose while layers are laid over each other, from the highest down: each gets what is left.</summary>
    struct Mixture
    {
        Vector4 sum;
        float weight, left;

        public void Begin() => (sum, weight, left) = (default, 0, 1);

        public void BeginLayer() => left = weight < .9999f ? 1 - weight : 0;

        public readonly bool IsOpen => left > 0;

        public void Add(Vector4 value, float share)
        {
            sum += value * (share * left);
            weight += share * left;
        }

        public readonly Vector4 Over(Vector4 rest) => weight < .9999f ? sum + rest * (1 - weight) : sum / weight;
    }

    sealed class Bone(Transform transform)
    {
        public readonly Transform Transform = transform;
        public readonly Vector4 RestPosition = new(transform.LocalPosition, 0), RestScale = new(transform.LocalScale, 0);
        public readonly Quaternion RestTurn = transform.LocalRotation;
        public bool MovesPosition, MovesTurn, MovesScale;
        public Mixture Position, Turn, Scale;
    }

    sealed class Value(ValueBinding target)
    {
        public readonly ValueBinding Target = target;
        public readonly Vector4 Rest = new(target.Value, 0, 0, 0);
        public Mixture Mixture;
    }

    public void Apply(ReadOnlySpan<PoseSample> samples)
    {
        if (treeVersion != root.TreeVersion)
        {
            // Something moved in the tree: paths may lead elsewhere. Rest poses stay known.
            bindings.Clear();
            treeVersion = root.TreeVersion;
        }
        foreach (ref readonly var sample in samples)
            if (!bindings.ContainsKey(sample.Clip)) bindings[sample.Clip] = Bind(sample.Clip);
        foreach (var bone in bones)
        {
            bone.Position.Begin();
            bone.Turn.Begin();
            bone.Scale.Begin();
        }
        foreach (var value in values) value.Mixture.Begin();
        for (int i = samples.Length - 1; i >= 0; i--)
        {
            ref readonly var sample = ref samples[i];
            if (i + 1 < samples.Length && sample.Layer != samples[i + 1].Layer) BeginLayer();
            if (sample.Weight > 0) Add(sample.Clip, sample.Time, sample.Weight);
        }
        foreach (var bone in bones)
        {
            if (bone.MovesTurn) bone.Transform.LocalRotation = Quaternion.Normalize(bone.Turn.Over(bone.RestTurn.AsVector4()).AsQuaternion());
            if (bone.MovesPosition) bone.Transform.LocalPosition = bone.Position.Over(bone.RestPosition).AsVector3();
            if (bone.MovesScale) bone.Transform.LocalScale = bone.Scale.Over(bone.RestScale).AsVector3();
        }
        foreach (var value in values) value.Target.Value = value.Mixture.Over(value.Rest).X;
    }

    void BeginLayer()
    {
        foreach (var bone in bones)
        {
            bone.Position.BeginLayer();
            bone.Turn.BeginLayer();
            bone.Scale.BeginLayer();
        }
        foreach (var value in values) value.Mixture.BeginLayer();
    }

    void Add(AnimationClip clip, float time, float weight)
    {
        var binding = bindings[clip];
        for (int i = 0; i < binding.Bones.Length; i++)
        {
            if (binding.Bones[i] < 0) continue;
            var bone = bones[binding.Bones[i]];
            var track = clip.Poses[i];
            if (track.Rotations.Length > 0 && bone.Turn.IsOpen)
            {
                var turn = track.TurnAt(time);
                // Every turn has two signs, which are two ways round. Bodies bend by way of their rest: the shortest way between two
                // moving clips may change sides in the middle, and an arm would jump.
                if (Quaternion.Dot(turn, bone.RestTurn) < 0) turn = -turn;
                bone.Turn.Add(turn.AsVector4(), weight);
            }
            if (track.Positions.Length > 0 && bone.Position.IsOpen) bone.Position.Add(new(track.PositionAt(time), 0), weight);
            if (track.Scales.Length > 0 && bone.Scale.IsOpen) bone.Scale.Add(new(track.ScaleAt(time), 0), weight);
        }
        for (int i = 0; i < binding.Values.Length; i++)
            if (binding.Values[i] >= 0 && values[binding.Values[i]] is { Mixture.IsOpen: true } value)
                value.Mixture.Add(new(clip.Values[i].Curve.Evaluate(time), 0, 0, 0), weight);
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
