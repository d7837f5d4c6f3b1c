namespace Content.Motions;

/// <summary>
/// Expressions, eyelids and eyes of a clip. A face changes faster than a body: just before the pose is reached. Eyes blink in between at
/// natural intervals, unless they are closed anyway.
/// </summary>
static class Faces
{
    const string Mouth = "MODEL/M_Mth_B_Def", Lids = "MODEL/M_Eye_B_Def", Brows = "MODEL/M_Brw_B_Def";
    /// <summary>Lids and eyeballs close together.</summary>
    static readonly string[] Eyes = [Lids, "MODEL/M_PupALL_L_A_Def", "MODEL/M_PupALL_R_A_Def"];
    /// <summary>Nodes that steer eyes and blush by their place.</summary>
    const string Gaze = "H_3_LookGrp/C_3_C_FaceLook_rot/C_3_C_FaceLook";
    const string LookAtPlayer = "H_3_LookGrp/C_3_C_FaceLookTargetSwitch_rot/C_3_C_FaceLookTargetSwitch";
    const string Blush = "H_3_BlushGrp/C_3_C_BlushSwitch_rot/C_3_C_BlushSwitch";
    const string Tears = "H_3_LookGrp/C_3_C_TearSwitch_rot/C_3_C_TearSwitch";

    /// <summary>The lip sync moves these; a clip closes the mouth for it.</summary>
    public static readonly string[] Vowels = ["closed", "a", "i", "u", "e", "o"];
    public const string Blinking = "blink";
    public static readonly string[] Moods = ["idle", "smile", "glad", "surprise", "effort", "guts", "moved"];

    static readonly string[] ClosingMoods = ["glad", "effort"];

    /// <summary>Seconds: a change ends a little before its key.</summary>
    const float ChangeTime = .22f, Early = .08f, GlanceTime = .07f, WellingUpTime = 2;
    const float LidsDown = .07f, LidsStay = .03f, LidsUp = .13f;
    /// <summary>Shorter loops would blink in every repetition, which looks nervous.</summary>
    const float ShortestBlinkingLoop = 2.2f, FirstBlink = .6f, ShortestPause = 1.4f, LongestPause = 5.2f;
    /// <summary>Switches are read from the place of a node.</summary>
    const float SwitchedOn = .01f;
    /// <summary>How far the node of the eyes moves for a look to the side and up, per unit of the direction.</summary>
    const float GazeAside = .2f / 150, GazeUp = .1f / 150;

    public static IEnumerable<ValueTrack> Values(Part part)
    {
        var motion = part.Motion;
        foreach (string vowel in Vowels) yield return new(Mouth, Shape(vowel), Still(0));
        var moods = part.Face ?? Moods.ToDictionary(mood => mood, mood => Change(motion, f => f.Mood == mood ? f.Strength : 0));
        foreach (var (mood, curve) in moods)
            foreach (string place in (string[])[Mouth, Brows, .. Eyes]) yield return new(place, Shape(mood), curve);
        var blink = Blink(motion, moods);
        foreach (string eye in Eyes) yield return new(eye, Shape(Blinking), blink);

        const string X = "Transform.LocalPosition.x", Y = "Transform.LocalPosition.y";
        yield return new(Gaze, X, Change(motion, f => MathF.Sin((f.Gaze?.X ?? 0) * Geometry.Degree) * GazeAside, GlanceTime));
        yield return new(Gaze, Y, Change(motion, f => MathF.Sin((f.Gaze?.Y ?? 0) * Geometry.Degree) * GazeUp, GlanceTime));
        yield return new(LookAtPlayer, X, Change(motion, f => f.Gaze == null ? SwitchedOn : 0, GlanceTime));
        yield return new(Blush, X, Change(motion, f => -SwitchedOn * f.Blush));
        if (motion.Keys.Any(key => key.Face.Tears > 0)) yield return new(Tears, X, Change(motion, f => SwitchedOn * f.Tears, WellingUpTime));
        if (motion.Keys.Any(key => key.Face.Dull > 0)) yield return new("", "EyeHighlightFader.allHighlightFade", Change(motion, f => f.Dull));

    }

    /// <summary>What only the mouth does; brows and eyes go on as they are.</summary>
    /// <param name="vowels">How open it is for each of them.</param>
    public static IEnumerable<ValueTrack> Sing(IReadOnlyDictionary<string, Curve> vowels) =>
        Vowels.Concat(Moods).Select(shape => new ValueTrack(Mouth, Shape(shape), vowels.GetValueOrDefault(shape) ?? Still(0)));

    static string Shape(string name) => "blendShape." + name;

    static Curve Still(float value) => new(new CurveKey(0, value));

    /// <summary>A value of the face over the seconds of the clip.</summary>
    public static Curve Change(Motion motion, Func<Face, float> value, float changeTime = ChangeTime)
    {
        var keys = new List<CurveKey>();
        // A loop has changed back to its first face when it ends.
        Key[] around = motion.Loops ? [.. motion.Keys, motion.Keys[0].At(motion.Start + motion.Period)] : [.. motion.Keys];
        for (int i = 1; i < around.Length; i++)
        {
            float from = value(around[i - 1].Face), to = value(around[i].Face);
            if (from == to) continue;
            float earliest = Seconds(around[i - 1]), key = Seconds(around[i]), end = MathF.Max(key - Early, (earliest + key) / 2);
            keys.Add(new(MathF.Max(end - changeTime, earliest), from));
            keys.Add(new(end, to));
        }
        return keys.Count > 0 ? new(keys) : Still(value(around[0].Face));

        float Seconds(Key key) => key.Time - motion.Start;
    }

    static Curve Blink(Motion motion, Dictionary<string, Curve> moods)
    {
        var lids = Change(motion, f => f.Lids);
        var keys = new List<CurveKey>(lids.Keys.ToArray());
        if (motion.Loops && motion.Length < ShortestBlinkingLoop) return lids;
        var random = new Random(motion.Name.Aggregate(17, (sum, letter) => sum * 31 + letter));
        const float Length = LidsDown + LidsStay + LidsUp;
        for (float time = FirstBlink + random.NextSingle(); time < motion.Length - Length - .1f; time += NextPause())
        {
            if (Closed(time) + Closed(time + Length) > .05f) continue;
            keys.Add(new(time, 0));
            keys.Add(new(time + LidsDown, 1));
            keys.Add(new(time + LidsDown + LidsStay, 1));
            keys.Add(new(time + Length, 0));
        }
        return new(keys);

        float Closed(float at) => lids.Evaluate(at) + ClosingMoods.Sum(mood => moods.GetValueOrDefault(mood)?.Evaluate(at) ?? 0);

        // Short pauses are more frequent than long ones.
        float NextPause() => ShortestPause + (LongestPause - ShortestPause) * MathF.Pow(random.NextSingle(), 1.5f);
    }
}
