using Tavit.SceneObjectExtensions;

namespace DALU2.Live.Character;

/// <summary>
/// When one clip with a hand behind the back is mixed with one without, the straight way would lead the arm through the body. This leads it
/// round the outside, by way of the bind pose, in which the arms hang away from the body. Sits beside the animator.
/// </summary>
[Runs(Animation = AnimationOrder.Corrections)]
public sealed class ArmsAroundBody : Component
{
    /// <summary>Metres behind the middle of the chest at which a hand is wholly behind the back.</summary>
    const float WhollyBehind = .2f;
    /// <summary>Halfway between both clips the arm is halfway to the bind pose.</summary>
    const float Detour = 2;

    Animator animator = null!;
    Arm[] arms = [];

    protected override void OnCreated()
    {
        animator = Object.Get<Animator>()!;
        var bones = Object.AllTransforms().ToLookup(t => t.Name);
        arms = [.. new[] { "Left", "Right" }.Where(side => bones.Contains(side + "Hand")).Select(side => new Arm(bones, side))];
    }

    protected override void OnAnimate()
    {
        if (animator.Mix.Length < 2) return;
        foreach (var arm in arms) arm.Correct(animator.Mix);
    }

    sealed class Arm
    {
        /// <summary>From the collarbone to the hand; only the first three turn the arm.</summary>
        readonly Transform[] joints;
        readonly Dictionary<AnimationClip, PoseTrack?[]?> known = [];

        public Arm(ILookup<string, Transform> bones, string side) =>
            joints = [.. new[] { "Shoulder", "Arm", "ForeArm", "Hand" }.Select(name => bones[side + name].First())];

        public void Correct(ReadOnlySpan<PoseSample> mix)
        {
            // The clips' disagreement: nothing for one alone, most when two of equal weight want opposite things.
            float mean = 0, square = 0, left = 1, below = 1;
            for (int i = mix.Length - 1; i >= 0 && left > 0; i--)
            {
                ref readonly var sample = ref mix[i];
                if (i + 1 < mix.Length && sample.Layer != mix[i + 1].Layer) left = below;
                if (sample.Weight <= 0 || FindTracks(sample.Clip) is not { } tracks) continue;
                float weight = sample.Weight * left, behind = Behind(tracks, sample.Time);
                below -= weight;
                mean += weight * behind;
                square += weight * behind * behind;
            }
            float share = Math.Clamp(Detour * (square - mean * mean), 0, 1);
            if (share < .001f) return;
            for (int i = 0; i < 3; i++) Straighten(joints[i], share);
        }

        static void Straighten(Transform joint, float share) =>
            joint.LocalRotation = Quaternion.Slerp(joint.LocalRotation, Quaternion.Identity, share);

        /// <summary>How far a clip has the hand behind the back, from 0 to 1.</summary>
        float Behind(PoseTrack?[] tracks, float time)
        {
            var hand = joints[3].LocalPosition;
            for (int i = 2; i >= 0; i--)
                hand = joints[i].LocalPosition + (tracks[i] is { } track ? Vector3.Transform(hand, track.TurnAt(time)) : hand);
            return Ease.SmoothStep.At(-hand.Z / WhollyBehind);
        }

        /// <returns>Null for a clip that leaves the arm alone.</returns>
        PoseTrack?[]? FindTracks(AnimationClip clip)
        {
            if (known.TryGetValue(clip, out var tracks)) return tracks;
            tracks = [.. joints.Take(3).Select(joint =>
                Array.Find(clip.Poses, t => t.Rotations.Length > 0 && t.Path.EndsWith("/" + joint.Name, StringComparison.Ordinal)))];
            return known[clip] = Array.Exists(tracks, track => track != null) ? tracks : null;
        }
    }
}
