namespace Tavit;

/// <summary>
/// Turns spine and head towards a place, and brings hands to where other bones are. It starts from the animated pose of each frame.
/// </summary>
[Runs(Late = LateOrder.Performers)]
public sealed class IKHeadLook : Component
{
    [Authored] public bool ikActive;
    [Authored] public Vector3 lookTargetPosition;
    /// <summary>Shares of the way to the target: of the whole, the spine and the head.</summary>
    [Authored] public float lookAtWeight = .4f, bodyWeight = .2f, headWeight = .8f;
    /// <summary>0 lets him look everywhere, 1 only straight ahead.</summary>
    [Authored] public float clampWeight = .8f;
    [Authored] public Transform? leftHandBone, rightHandBone;

    Transform? head, leftHand, rightHand;
    Transform[] spine = [];

    protected override void OnStarted()
    {
        var skeleton = SkeletonDefinition.Usual;
        head = skeleton.GetBone(Object, HumanBone.Head);
        leftHand = skeleton.GetBone(Object, HumanBone.LeftHand);
        rightHand = skeleton.GetBone(Object, HumanBone.RightHand);
        spine = [.. ((string[])["Spine1", "Spine2", "Spine3"]).Select(name => Object.FindBoneByName(name)).OfType<Transform>()];
    }

    protected override void OnLateUpdate()
    {
        if (!ikActive) return;
        if (head.Alive() is { } skull)
        {
            foreach (var bone in spine) TurnTowards(bone, lookAtWeight * bodyWeight / spine.Length);
            // No further than to the target, whatever the spine has done already.
            TurnTowards(skull, lookAtWeight * MathF.Min(headWeight, 1 - bodyWeight));
        }
        Reach(leftHand, leftHandBone);
        Reach(rightHand, rightHandBone);
    }

    void TurnTowards(Transform bone, float weight)
    {
        Vector3 forward = Transform.Forward, wanted = (lookTargetPosition - bone.Position).Normal();
        float angle = float.RadiansToDegrees(MathF.Acos(Math.Clamp(Vector3.Dot(forward, wanted), -1, 1)));
        float allowed = 180 * (1 - clampWeight), share = angle > allowed ? allowed / angle : 1;
        bone.Rotation = Turn.Blend(Quaternion.Identity, Turn.Between(forward, wanted), weight * share) * bone.Rotation;
    }

    /// <summary>Bends the elbow until the hand is as far from the shoulder as its goal, then swings the arm there.</summary>
    void Reach(Transform? hand, Transform? goal)
    {
        if (goal.Alive() == null || hand is not { Parent: { Parent: { } upper } lower }) return;
        Vector3 shoulder = upper.Position, elbow = lower.Position, wrist = hand.Position, target = goal!.Position;
        float a = Vector3.Distance(shoulder, elbow), b = Vector3.Distance(elbow, wrist);
        float distance = Math.Clamp(Vector3.Distance(shoulder, target), MathF.Abs(a - b) + 1e-3f, a + b - 1e-3f);
        float now = Angle(shoulder - elbow, wrist - elbow), then = MathF.Acos(Math.Clamp((a * a + b * b - distance * distance) / (2 * a * b), -1, 1));
        var hinge = Vector3.Cross(shoulder - elbow, wrist - elbow).Normal();
        if (hinge == default) hinge = Transform.Up;
        lower.Rotation = Turn.About(hinge, float.RadiansToDegrees(then - now)) * lower.Rotation;
        upper.Rotation = Turn.Between(hand.Position - shoulder, target - shoulder) * upper.Rotation;

        static float Angle(Vector3 a, Vector3 b) => MathF.Acos(Math.Clamp(Vector3.Dot(a.Normal(), b.Normal()), -1, 1));
    }
}
