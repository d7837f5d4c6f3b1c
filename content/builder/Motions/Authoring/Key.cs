namespace Content.Motions;

/// <summary>Numbers that are blended between keys, in degrees and metres.</summary>
enum Channel
{
    Lean, Turn, Roll, Tip,
    Bend, Side, Twist,
    Nod, Look, Tilt, Shrug,
    LeftKnee, RightKnee, LeftElbow, RightElbow, LeftHeel, RightHeel,
    /// <summary>Weight on one foot: -1 left, 1 right.</summary>
    Weight,
    /// <summary>1 = the centre of mass stays above the feet.</summary>
    Balance,
    /// <summary>1 = the hips are steered to SwayX, SwayZ relative to the feet instead.</summary>
    Steered, SwayX, SwayZ,
    RestHips, RestChest, RestFeet,
    /// <summary>1 = trunk and legs form a plank; Pike lifts the hips out of it.</summary>
    Plank, Pike,
    /// <summary>1 = the trunk may pitch freely because the hands carry it.</summary>
    FreePitch,
    /// <summary>Which leg is ahead: 1 left, -1 right. Follows from the legs, never authored.</summary>
    Gait,
    Count,
}

/// <summary>A pose that a motion passes at a certain beat, in the author's terms: bends, directions and things touched.</summary>
sealed class Key
{
    public float Time, Hold;
    /// <summary>File and line, for messages.</summary>
    public string Source = "";
    /// <summary>Height of the jump that ends at this key.</summary>
    public float Hop;
    public string Posture = "stand";
    public float[] Values = new float[(int)Channel.Count];
    /// <summary>Index 0 is the left side, 1 the right one, as everywhere.</summary>
    public LegGoal[] Legs = new LegGoal[2];
    public ArmGoal[] Arms = new ArmGoal[2];
    public string[] Grips = ["relaxed", "relaxed"];
    /// <summary>This key says nothing about the arm: it swings through.</summary>
    public bool[] ArmPasses = [false, false];
    public Face Face = new();
    /// <summary>The instructor stands as he does when he does nothing.</summary>
    public bool IsStance;

    public float this[Channel channel]
    {
        get => Values[(int)channel];
        set => Values[(int)channel] = value;
    }

    public Key At(float time)
    {
        var copy = (Key)MemberwiseClone();
        (copy.Values, copy.Legs, copy.Arms) = ([.. Values], [.. Legs], [.. Arms]);
        (copy.Grips, copy.ArmPasses) = ([.. Grips], [.. ArmPasses]);
        copy.Time = time;
        return copy;
    }

    /// <summary>How far the left leg is ahead of the right one, for the counter-swing of arms and trunk.</summary>
    public void MeasureGait()
    {
        this[Channel.Gait] = Posture == "stand" ? Math.Clamp(Ahead(Legs[0]) - Ahead(Legs[1]), -1, 1) : 0;

        static float Ahead(LegGoal leg) => leg.Contact == LegContact.None ? Vector3.Normalize(leg.Thigh.Local + leg.Thigh.World).Z
            : leg.Place.Z * 1.6f + leg.Height * 1.2f;
    }
}
