namespace Content.Motions;

/// <summary>How far the body reaches around its joints, skin and usual clothes: enough to see what goes through the floor or the trunk.</summary>
static class Volume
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
