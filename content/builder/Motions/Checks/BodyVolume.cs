namespace Content.Motions;

/// <summary>How far the body reaches around its joints, skin and usual clothes: enough to see what goes through the floor or the trunk.</summary>
static class BodyVolume
{
    readonly record struct Ball(int Bone, Vector3 Middle, float Radius);

    static readonly Ball[] All = [.. Build()];

    static IEnumerable<Ball> Build()
    {
        yield return At("Hips", new(0, -.05f, -.02f), .095f);
        yield return At("Hips", new(.07f, -.06f, -.035f), .08f);
        yield return At("Hips", new(-.07f, -.06f, -.035f), .08f);
        yield return At("Spine2", new(0, 0, 0), .09f);
        yield return At("Spine3", new(0, .02f, .005f), .10f);
        yield return At("Head", new(0, .10f, -.01f), .095f);
        foreach (string side in Figure.Sides)
        {
            yield return At(side + "Arm", default, .05f);
            yield return At(side + "ForeArm", default, .038f);
            yield return At(side + "Hand", default, .026f);
            yield return At(side + "Leg", default, .048f);
            yield return At(side + "Foot", new(0, -.045f, -.03f), .035f);
            yield return At(side + "ToeBase", default, .022f);
            yield return At(side + "ToeBase", new(0, 0, .07f), .018f);
            foreach (string finger in Skeleton.Fingers) yield return At($"{side}Hand{finger}4_end", default, .008f);
        }

        static Ball At(string bone, Vector3 middle, float radius) => new(Skeleton.IndexOf(bone), middle, radius);
    }

    /// <summary>Trunk and head as rounded blocks, by their half sizes: what hands must not go through.</summary>
    static readonly (int Bone, Vector3 Middle, Vector3 Size)[] Blocks =
    [
        (Skeleton.IndexOf("Hips"), new(0, -.02f, -.01f), new(.145f, .13f, .10f)),
        (Skeleton.IndexOf("Spine1"), new(0, 0, .01f), new(.125f, .13f, .09f)),
        (Skeleton.IndexOf("Spine3"), new(0, -.01f, .01f), new(.145f, .16f, .105f)),
        (Skeleton.IndexOf("Head"), new(0, .09f, 0), new(.075f, .115f, .09f)),
    ];

    /// <summary>How deep a hand or forearm is inside the trunk or the head, in metres, and which one.</summary>
    public static (float Depth, string Bone) Deepest(Vector3[] joints, Quaternion[] turns)
    {
        var (deepest, found) = (0f, "");
        foreach (string side in Figure.Sides)
        {
            Vector3 elbow = joints[Skeleton.IndexOf(side + "ForeArm")], wrist = joints[Skeleton.IndexOf(side + "Hand")];
            Vector3 knuckle = joints[Skeleton.IndexOf(side + "HandMiddle1")];
            foreach (var point in (Vector3[])[Vector3.Lerp(elbow, wrist, .5f), Vector3.Lerp(elbow, wrist, .8f), wrist, knuckle])
                foreach (var (bone, middle, size) in Blocks)
                {
                    var local = Vector3.Transform(point - joints[bone], Quaternion.Conjugate(turns[bone])) - middle;
                    float depth = (1 - (local / size).Length()) * MathF.Min(size.X, size.Z);
                    if (depth > deepest) (deepest, found) = (depth, $"{side}Hand");
                }
        }
        return (deepest, found);
    }

    /// <summary>The lowest point above the floor, in metres, and the bone there.</summary>
    public static (float Height, string Bone) Lowest(Vector3[] joints, Quaternion[] turns)
    {
        var (lowest, bone) = (float.MaxValue, 0);
        foreach (var ball in All)
        {
            float height = (joints[ball.Bone] + Vector3.Transform(ball.Middle, turns[ball.Bone])).Y - ball.Radius;
            if (height < lowest) (lowest, bone) = (height, ball.Bone);
        }
        return (lowest, Skeleton.Bones[bone].Name);
    }
}
