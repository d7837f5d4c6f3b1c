using static Content.Motions.Words;

namespace Content.Motions;

/// <summary>What each word of the notation does to a key. A trailing L or R limits a limb's clause to one side.</summary>
/// <param name="stance">How the instructor stands when he does nothing: the word "stance".</param>
sealed class Clauses(Temperament temperament, Func<Key?> stance)
{
    static readonly Dictionary<string, Channel> Plain = new()
    {
        ["lean"] = Channel.Lean, ["turn"] = Channel.Turn, ["roll"] = Channel.Roll, ["tip"] = Channel.Tip, ["bend"] = Channel.Bend,
        ["side"] = Channel.Side, ["twist"] = Channel.Twist, ["nod"] = Channel.Nod, ["look"] = Channel.Look, ["tilt"] = Channel.Tilt,
        ["shrug"] = Channel.Shrug, ["weight"] = Channel.Weight, ["balance"] = Channel.Balance, ["pike"] = Channel.Pike,
        ["freepitch"] = Channel.FreePitch,
    };

    static readonly Dictionary<string, Channel> PerSide = new()
    {
        ["knee"] = Channel.LeftKnee, ["elbow"] = Channel.LeftElbow, ["heel"] = Channel.LeftHeel,
    };

    /// <exception cref="FormatException">The clause is not understood.</exception>
    public void Apply(Key key, string clause)
    {
        string[] words = clause.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (words is ["stance"]) TakeStance(key);
        else if (Postures.Apply(key, words[0])) { }
        else if (Plain.TryGetValue(words[0], out var channel)) key[channel] = temperament.Express(channel, Value(words, 1));
        else if (!ApplyToWhole(key, words)) ApplyToLimb(key, words);
    }

    static float Value(string[] words, int index, float missing = 0) => index < words.Length ? Number(words[index]) : missing;

    static string Word(string[] words, int index) =>
        index < words.Length ? words[index] : throw new FormatException($"\"{words[0]}\" says too little");

    void TakeStance(Key key)
    {
        var copy = (stance() ?? throw new FormatException("nobody has said how he stands")).At(0);
        (key.Posture, key.Values, key.Legs, key.Arms, key.Grips, key.Face) =
            (copy.Posture, copy.Values, copy.Legs, copy.Arms, copy.Grips, copy.Face);
        key.IsStance = true;
    }

    bool ApplyToWhole(Key key, string[] words)
    {
        switch (words[0])
        {
            case "hop": key.Hop = Value(words, 1) * temperament.Energy; return true;
            case "hold": key.Hold = Value(words, 1); return true;
            case "hips":
                (key[Channel.Steered], key[Channel.Balance]) = (1, 0);
                (key[Channel.SwayX], key[Channel.SwayZ]) = (Value(words, 1), Value(words, 2));
                return true;
            case "rest":
                key[Channel.RestHips] = words.Contains("hips") ? 1 : 0;
                key[Channel.RestChest] = words.Contains("chest") ? 1 : 0;
                key[Channel.RestFeet] = words.Contains("feet") ? 1 : 0;
                key[Channel.FreePitch] = words.Contains("hips") ? 0 : 1;
                key[Channel.Balance] = 0;
                return true;
            case "feet":
                for (int side = 0; side < 2; side++)
                    key.Legs[side] = temperament.Express(
                        Postures.Foot(side, Value(words, 1) / 2, Value(words, 3, .12f), Value(words, 2, 9)));
                return true;
            case "face":
                string mood = words.Length < 2 || words[1] == "neutral" ? "" : words[1];
                if (mood != "" && !Faces.Moods.Contains(mood)) throw new FormatException($"\"{mood}\" is no expression");
                key.Face = key.Face with { Mood = mood, Strength = Value(words, 2, 1) };
                return true;
            case "lids": key.Face = key.Face with { Lids = Value(words, 1) }; return true;
            case "blush": key.Face = key.Face with { Blush = Value(words, 1) }; return true;
            case "tears": key.Face = key.Face with { Tears = Value(words, 1) }; return true;
            case "dull": key.Face = key.Face with { Dull = Value(words, 1) }; return true;
            case "tail": key.Face = key.Face with { Tail = Value(words, 1) }; return true;
            case "gaze":
                key.Face = key.Face with { Gaze = words is [_, "player"] ? null : new(Value(words, 1), Value(words, 2)) };
                return true;
            default: return false;
        }
    }

    void ApplyToLimb(Key key, string[] words)
    {
        var (limb, sides) = SplitSide(words[0]);
        foreach (int side in sides)
            if (PerSide.TryGetValue(limb, out var channel)) key[channel + side] = Value(words, 1);
            else
                switch (limb)
                {
                    case "foot":
                        key.Legs[side] = temperament.Express(
                            Postures.Foot(side, Value(words, 1), Value(words, 2), Value(words, 3), Value(words, 4)));
                        break;
                    case "kneel": key.Legs[side] = Postures.Knee(side, Value(words, 1), Value(words, 2)); break;
                    case "leg": key.Legs[side] = Postures.Leg(side, Word(words, 1), Value(words, 2, 25)); break;
                    case "arm" when words is [_, "~"]: key.ArmPasses[side] = true; break;
                    case "arm" when Word(words, 1) == "swing":
                        key.Arms[side] = new(ArmContact.Swing) { SwingAngle = Value(words, 2, 35), SwingElbow = Value(words, 3, 70) };
                        break;
                    case "arm": key.Arms[side] = temperament.Express(Postures.Arm(side, words[1])); break;
                    case "hand" when Word(words, 1) == "floor":
                        key.Arms[side] = Postures.Hand(side, Value(words, 2), Value(words, 3));
                        break;
                    case "hand":
                        Anchor.Find(words[1], side);
                        var offset = new Vector3(Sign(side) * Value(words, 2), Value(words, 3), Value(words, 4));
                        key.Arms[side] = temperament.Express(new ArmGoal(ArmContact.Body) { Anchor = words[1], Place = offset });
                        break;
                    case "forearm": key.Arms[side] = Postures.Forearm(side, Value(words, 1), Value(words, 2)); break;
                    case "palm": key.Arms[side] = key.Arms[side] with { Palm = Read(Word(words, 1), side) }; break;
                    case "grip":
                        if (!Grip.All.ContainsKey(Word(words, 1))) throw new FormatException($"\"{words[1]}\" is no grip");
                        key.Grips[side] = words[1];
                        break;
                    default: throw new FormatException($"\"{string.Join(' ', words)}\" is no clause");
                }
    }

    /// <summary>"footL" is the left foot, "knees" both knees.</summary>
    static (string Limb, int[] Sides) SplitSide(string word) => word[^1] switch
    {
        'L' => (word[..^1], [0]),
        'R' => (word[..^1], [1]),
        's' => (word[..^1], [0, 1]),
        _ => (word, [0, 1]),
    };
}
