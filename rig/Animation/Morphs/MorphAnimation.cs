/*
 * Loads the weight curves of face shapes, from a JSON block or from the older word text, whichever
 * AnimationBase.LoadFromString recognises. Both ways set the timing first, because key frames are
 * divided by frameRate to become seconds, and then replace the whole array of curves. An
 * unsupported block returns false, while broken older text throws a FormatException that the base
 * logs and turns into false.
 */
namespace Tavit.Legacy;

/// <summary>How strongly one shape of a mesh shows over the seconds, 0 to 1.</summary>
public sealed class MorphTargetWeightAnimation(string baseObjectName, string targetName, params (float Time, float Value)[] weights)
    : AnimationFrameSet(weights)
{
    public string baseObjectName { get; } = baseObjectName;
    public string targetName { get; } = targetName;
}

/// <summary>The shapes of a face that belong to an animation.</summary>
public sealed class MorphAnimation : AnimationBase
{
    public MorphTargetWeightAnimation[] morphTargetAnimations { get; private set; } = [];

    internal override bool LoadFromSerializedAnimation(SerializedAnimationData document)
    {
        if (document.blendShapeAnimation is not { } block || !block.Is("HM_BlendShapeAnim", 2, 2))
        {
            Log.Error($"{Name} : ID or version is unsupported");
            return false;
        }
        // Must precede the query, which divides by the rate set here: at 30, frame 15 lands at 0.5
        // seconds.
        SetFrameCountAndRate(block.length, block.frameRate);
        morphTargetAnimations =
        [
            .. from shape in block.shapes
               from target in shape.targetValues
               let weights = target.Keys.Select(key => (key.Frame / frameRate, key.Value)).ToArray()
               select new MorphTargetWeightAnimation(shape.name, target.name, weights),
        ];
        return true;
    }

    internal override bool LoadFromLegacyString(AnimData texts)
    {
        try
        {
            Read(LegacyAnimationLoading.SplitWords(texts.MorphString));
            return true;
        }
        catch (FormatException e)
        {
            throw new FormatException($"モーフアニメーション「{Name}」の読み込みは失敗しました！ {e.Message}", e);
        }
    }

    void Read(Queue<string> words)
    {
        words.Expect("name");
        words.DequeueText();
        words.Expect("duration");
        int frames = words.ReadInt();
        words.Expect("frameRate");
        // Throws for a rate below 1e-5, before any key is divided by it.
        this.ReadTiming(frames, words.ReadFloat());
        var targets = new List<MorphTargetWeightAnimation>();
        words.ReadList("objs", () =>
        {
            string mesh = words.DequeueText();
            words.Expect("{");
            words.ReadList("morphTargets", () =>
            {
                string target = words.DequeueText();
                words.Expect("{");
                var weights = new List<(float, float)>();
                // Arguments are evaluated left to right, so the frame is dequeued before its
                // weight: "30 1" at rate 30 gives weight 1 at 1 second.
                words.ReadList("weightAnimation", () => weights.Add((words.ReadFloat() / frameRate, words.ReadFloat())));
                // ReadList leaves its closing brace to the caller: this one ends the weights, the
                // next one the target.
                words.Expect("}");
                words.Expect("}");
                targets.Add(new(mesh, target, [.. weights]));
            });
            words.Expect("}");
            words.Expect("}");
        });
        // Reached only once all lists are read, so a text that breaks midway leaves the earlier
        // curves in place.
        morphTargetAnimations = [.. targets];
    }
}
