using System.Text.RegularExpressions;
using Tavit.Legacy;

namespace Tavit.LipSync;

/// <summary>How loud a voice has to be for each step.</summary>
public sealed class AudioMagnitudeThresholds : DataAsset
{
    /// <summary>A steady tone has this share of its peak.</summary>
    const float ToneShare = .70710677f;

    [Authored] public float[] thresholds = [.09f, .58f];

    /// <summary>0 for silence, and one more for each threshold that is passed.</summary>
    public int GetTargetIndex(ReadOnlySpan<float> samples)
    {
        float peak = 0;
        foreach (float sample in samples) peak = MathF.Max(peak, MathF.Abs(sample));
        int index = 0;
        while (index < thresholds.Length && peak * ToneShare > thresholds[index]) index++;
        return index;
    }
}

public sealed class BlendShapeLipSyncData : DataAsset
{
    public sealed class LipSyncAnimationSet
    {
        /// <summary>The animation, or the expression, that these mouths belong to.</summary>
        [Authored] public string baseAnimation = "";
        /// <summary>From the softest to the loudest.</summary>
        [Authored] public MorphAnimation[] lipSyncAnimations = [];
    }

    /// <summary>Seconds between two measurements.</summary>
    [Authored] public float analyzeInterval = .1f;
    [Authored] public float startFadeTime = .125f, endFadeTime = .25f;
    [Authored] public AudioMagnitudeThresholds thresholds = new();
    [Authored] public string mouthPartPattern = ".*_Mth.*";
    [Authored] public int blendShapeMouthLayer = 2;
    /// <summary>For animations that have no mouths of their own.</summary>
    [Authored] public int defaultSet;
    [Authored] public LipSyncAnimationSet[] lipSyncAnimationSets = [];
}

/// <summary>
/// Opens a mouth as far as a voice is loud, with drawn mouths that fit the face of the present animation. They play on a layer of the
/// <see cref="MultiBlendShapeAnimator"/> that moves nothing but the mouth.
/// </summary>
public sealed class BlendShapeLipSyncher : Component
{
    [Authored] public SoundSource? synchedAudioSource;
    [Authored] public BlendShapeLipSyncData? lipSyncData;

    CharaAnimationPlayer? charaAnimationPlayer;
    MultiBlendShapeAnimator? blendShapeAnimator;
    /// <summary>Whose mouth layer is ready.</summary>
    BlendShapeLipSyncData? preparedData;
    float[] samples = [];
    int lastLoudnessIndex;
    float timeToNextAnalyze;

    /// <summary>In place of the animation that plays.</summary>
    public string? CurrentFacialExpression { get; set; }

    protected override void OnStarted()
    {
        synchedAudioSource = synchedAudioSource.Alive() ?? Object.Find<SoundSource>() ?? Object.Add<SoundSource>();
        charaAnimationPlayer = Object.Find<CharaAnimationPlayer>();
        blendShapeAnimator = Object.Find<MultiBlendShapeAnimator>();
    }

    protected override void OnUpdate()
    {
        if (lipSyncData is not { } data || blendShapeAnimator.Alive()?.GetLayer(data.blendShapeMouthLayer) is not { } mouth) return;
        if (data != preparedData) Prepare(data, mouth);
        if ((timeToNextAnalyze -= Time.Delta) <= 0)
        {
            timeToNextAnalyze = MathF.Max(timeToNextAnalyze + data.analyzeInterval, 0);
            AnalyzeAudioAndUpdateAnimation(data, mouth);
        }
        if (synchedAudioSource.Alive()?.Player is { Status: PlayerStatus.Playing } player) mouth.overriddenAnimationTime = (float)player.Time;
    }

    void Prepare(BlendShapeLipSyncData data, MorphAnimationLayer mouth)
    {
        preparedData = data;
        Array.Clear(mouth.objectWeights);
        blendShapeAnimator!.SetLayerObjectWeightsByRegularExpression(data.blendShapeMouthLayer, 1, data.mouthPartPattern, RegexOptions.IgnoreCase);
        samples = new float[(int)MathF.Round(data.analyzeInterval * Sound.Rate)];
    }

    void AnalyzeAudioAndUpdateAnimation(BlendShapeLipSyncData data, MorphAnimationLayer mouth)
    {
        int loudness = synchedAudioSource.Alive()?.Player.Listen(samples) == true ? data.thresholds.GetTargetIndex(samples) : 0;
        if (data.lipSyncAnimationSets.Length == 0 || loudness == lastLoudnessIndex) return;
        lastLoudnessIndex = loudness;
        string face = GetBaseAnimationName(data);
        int set = Array.FindIndex(data.lipSyncAnimationSets, set => set.baseAnimation.Equals(face, StringComparison.OrdinalIgnoreCase));
        var mouths = data.lipSyncAnimationSets[set >= 0 ? set : data.defaultSet].lipSyncAnimations;
        if (loudness == 0) mouth.FadeOutAnimation(data.endFadeTime);
        else if (loudness <= mouths.Length)
        {
            // The next mouth goes on where this one was.
            float time = mouth.GetAnimationTime();
            blendShapeAnimator!.PlayAnimation(data.blendShapeMouthLayer, mouths[loudness - 1], data.startFadeTime, looping: true);
            mouth.SetAnimationTime(time);
        }
    }

    string GetBaseAnimationName(BlendShapeLipSyncData data)
    {
        string name = CurrentFacialExpression ?? charaAnimationPlayer?.ActiveAnimationSource.Name ?? "";
        for (int layer = data.blendShapeMouthLayer - 1; name == "" && layer >= 0; layer--)
            name = blendShapeAnimator!.GetLayer(layer)?.GetActiveAnimation()?.Name ?? "";
        return name;
    }
}
