using static Content.Cast.Sdf;

namespace Content.Cast;

/// <summary>Up to four bones of <see cref="Bones"/>, with shares that add up to one.</summary>
readonly record struct VertexWeights((int Bone, float Share) A, (int Bone, float Share) B, (int Bone, float Share) C, (int Bone, float Share) D)
{
    /// <summary>0 when the same bones move both, 1 when no bone moves both.</summary>
    public float Unlike(VertexWeights other) =>
        1 - Common(A, other) - Common(B, other) - Common(C, other) - Common(D, other);

    static float Common((int Bone, float Share) mine, VertexWeights other) => MathF.Min(mine.Share, other.ShareOf(mine.Bone));

    float ShareOf(int bone) =>
        (A.Bone == bone ? A.Share : 0) + (B.Bone == bone ? B.Share : 0) + (C.Bone == bone ? C.Share : 0) + (D.Bone == bone ? D.Share : 0);

    /// <summary>Adds up shares of the same bone and keeps the four largest.</summary>
    public static VertexWeights Of(Span<(int Bone, float Share)> shares)
    {
        Span<(int Bone, float Share)> best = stackalloc (int, float)[5];
        int count = 0;
        for (int i = 0; i < shares.Length; i++)
        {
            var next = shares[i];
            if (next.Share <= 0) continue;
            for (int k = i + 1; k < shares.Length; k++)
                if (shares[k].Bone == next.Bone)
                {
                    next.Share += shares[k].Share;
                    shares[k].Share = 0;
                }
            int place = count;
            while (place > 0 && best[place - 1].Share < next.Share)
            {
                best[place] = best[place - 1];
                place--;
            }
            best[place] = next;
            count = Math.Min(count + 1, 4);
        }
        float sum = 0;
        for (int i = 0; i < count; i++) sum += best[i].Share;
        for (int i = 0; i < 4; i++) best[i] = i < count ? (best[i].Bone, best[i].Share / sum) : (best[0].Bone, 0);
        return new(best[0], best[1], best[2], best[3]);
    }

    public static VertexWeights Only(int bone) => new((bone, 1), (bone, 0), (bone, 0), (bone, 0));

    public IEnumerable<(int Bone, float Share)> All => [A, B, C, D];
}

/// <summary>
/// Which bones move a place of the figure. The answer depends on the place only, never on the mesh: so skin, cloth and ink that lie
/// on each other move together.
/// </summary>
sealed class BodyWeights(BodyShape body)
{
    static readonly (int Bone, float Height, float Blend)[] Column =
    [
        (Bone("Hips"), 95, 5), (Bone("Spine"), 103, 5), (Bone("Spine1"), 112, 5), (Bone("Spine2"), 121, 5), (Bone("Spine3"), 130, 5),
        (Bone("Neck"), 143.5f, 3), (Bone("Head"), 147.8f, 3),
    ];
    static readonly Side Left = new("Left"), Right = new("Right");

    sealed class Side(string name)
    {
        public readonly int Shoulder = Bone(name + "Shoulder"), Arm = Bone(name + "Arm"), HalfElbow = Bone(name + "ForeArmHalf"),
            ForeArm = Bone(name + "ForeArm"), Hand = Bone(name + "Hand"), Thigh = Bone(name + "UpLeg"), HalfHip = Bone(name + "UpLegHalf"),
            HalfKnee = Bone(name + "LegHalf"), Shin = Bone(name + "Leg"), Foot = Bone(name + "Foot"), Toes = Bone(name + "ToeBase"),
            Biceps = Bone(name + "Biceps"), Calf = Bone(name + "Calf");
        public readonly int[] Fingers = [.. Skeleton.Fingers.SelectMany(f => (int[])[1, 2, 3], (f, k) => Bone($"{name}Hand{f}{k}"))];
    }

    static int Bone(string name) => Skeleton.IndexOf(name);

    /// <summary>Collects shares without allocating.</summary>
    ref struct Shares(Span<(int, float)> room)
    {
        readonly Span<(int, float)> room = room;
        int count;

        public void Add(int bone, float share)
        {
            if (share > 1e-3f) room[count++] = (bone, share);
        }

        public readonly VertexWeights Best => VertexWeights.Of(room[..count]);
    }

    public VertexWeights At(Vector3 p)
    {
        var found = new Shares(stackalloc (int, float)[40]);
        var (side, other) = p.X >= 0 ? (Left, Right) : (Right, Left);
        float arm = ArmShare(p), leg = LegShare(p);
        if (arm > 0) AddArm(ref found, p, side, arm);
        if (leg > 0) AddLegs(ref found, p, side, other, (1 - arm) * leg, leg);
        AddSpine(ref found, p, side, (1 - arm) * (1 - leg));
        return found.Best;
    }

    static void AddArm(ref Shares found, Vector3 p, Side side, float share)
    {
        float along = BodyShape.AlongArm(p), hand = Ramp(-2.5f, 2.5f, along - BodyShape.Wrist);
        // Upper arm and forearm press against each other in the crook: a wide passage between them would come out at the side as a fold.
        float towardsCrook = (p.Z - BodyShape.Shoulder.Z) / (LeftSide(p) - BodyShape.OnArm(along)).Length();
        var (upper, half, lower) = Hinge(along - BodyShape.UpperArm, Mix(5.5f, 2, Ramp(0, .6f, towardsCrook)));
        float biceps = Bell(along - 15.5f, 4.2f) * Ramp(-.5f, 3.5f, p.Z - BodyShape.Shoulder.Z);
        found.Add(side.Arm, share * upper * (1 - biceps));
        found.Add(side.Biceps, share * upper * biceps);
        found.Add(side.HalfElbow, share * half);
        found.Add(side.ForeArm, share * lower * (1 - hand));
        if (hand <= 0) return;
        var (finger, joint, beyond) = NearestFinger(LeftSide(p));
        float past = Ramp(-.8f, .8f, beyond), all = share * lower * hand;
        found.Add(side.Fingers[finger * 3 + joint], all * past);
        found.Add(joint > 0 ? side.Fingers[finger * 3 + joint - 1] : side.Hand, all * (1 - past));
    }

    static void AddLegs(ref Shares found, Vector3 p, Side side, Side other, float share, float legShare)
    {
        var (thigh, half, shin) = Hinge(BodyShape.Knee.Y - p.Y, 6);
        float foot = Ramp(12.5f, 7.5f, p.Y), toes = Ramp(6.5f, 11.5f, p.Z) * foot;
        // The crotch belongs to both legs; below it each goes its own way, however close to the other.
        float aside = MathF.Abs(p.X), apart = aside + MathF.Min(.8f, aside * 5) * MathF.Max(0, BottomGarment.Crotch + .5f - p.Y);
        float calf = Bell(p.Y - 35.5f, 5.5f) * Ramp(0, -4.5f, p.Z + 1.5f);
        float bentHip = Ramp(.35f, 1, legShare), shared = MathF.Max(0, 1 - apart / 4), own = 1 - .5f * shared * shared;
        Add(ref found, side, share * own);
        Add(ref found, other, share * (1 - own));

        void Add(ref Shares found, Side leg, float part)
        {
            found.Add(leg.Thigh, part * thigh * bentHip);
            found.Add(leg.HalfHip, part * thigh * (1 - bentHip));
            found.Add(leg.HalfKnee, part * half);
            found.Add(leg.Shin, part * shin * (1 - foot) * (1 - calf));
            found.Add(leg.Calf, part * shin * (1 - foot) * calf);
            found.Add(leg.Foot, part * shin * (foot - toes));
            found.Add(leg.Toes, part * shin * toes);
        }
    }

    static void AddSpine(ref Shares found, Vector3 p, Side side, float share)
    {
        float collarbone = Ramp(2.5f, 13, MathF.Abs(p.X)) * Ramp(128, 139, p.Y) * .85f * Ramp(150, 143, p.Y);
        for (int i = Column.Length - 1; i >= 0 && share > 0; i--)
        {
            var (bone, height, blend) = Column[i];
            // The chin hangs over the neck but belongs to the head; collars below it do not.
            float level = i == Column.Length - 1 ? p.Y + MathF.Max(0, p.Z + 1) * Ramp(145, 147, p.Y) : p.Y;
            float part = i == 0 ? share : share * Ramp(height - blend, height + blend, level);
            share -= part;
            bool nearShoulder = i is >= 3 and <= 5;
            if (nearShoulder) found.Add(side.Shoulder, part * collarbone);
            found.Add(bone, nearShoulder ? part * (1 - collarbone) : part);
        }
    }

    float ArmShare(Vector3 p)
    {
        var left = LeftSide(p);
        if (left.Y < 84 && left.X < 24) return 0;
        float toArm = Cone(left, BodyShape.OnArm(1), BodyShape.OnArm(BodyShape.Wrist), 5.2f, 3);
        float along = BodyShape.AlongArm(p), share = Ramp(-3.4f, 3.6f, body.Trunk(p) - 1 - .9f * toArm) * Ramp(-4, 5, along);
        // Below the armpit an arm belongs to itself, however close to a broad chest: a raised one would leave half its sleeve there.
        return Mix(share, 1, Ramp(8, 13, along) * Ramp(3, 1, toArm));
    }

    /// <summary>The border between pelvis and thigh runs lower behind, where the seat stays with the pelvis.</summary>
    static float LegShare(Vector3 p)
    {
        float x = MathF.Abs(p.X), height = p.Y - (p.Z < 0 ? p.Z * .75f : p.Z * .3f);
        return Ramp(96 + .15f * x, 80 + .35f * x, height);
    }

    /// <summary>Shares of the bone before a joint, of the helper that turns half as far, and of the bone behind it.</summary>
    static (float Before, float Half, float After) Hinge(float beyond, float blend)
    {
        float t = Math.Clamp((beyond + blend) / (2 * blend), 0, 1);
        float before = t < .5f ? 1 - Ramp(0, .5f, t) : 0, after = t > .5f ? Ramp(.5f, 1, t) : 0;
        return (before, 1 - before - after, after);
    }

    static (int Finger, int Joint, float Beyond) NearestFinger(Vector3 p)
    {
        (int, int, float) best = default;
        float nearest = float.MaxValue;
        for (int i = 0; i < BodyShape.Fingers.Length; i++)
            for (int k = 0; k < 3; k++)
            {
                Vector3 from = BodyShape.Fingers[i].Joints[k], to = BodyShape.Fingers[i].Joints[k + 1];
                float distance = Cone(p, from, to, 0, 0);
                if (distance >= nearest) continue;
                nearest = distance;
                best = (i, k, Vector3.Dot(p - from, Unit(to - from)));
            }
        return best;
    }
}
