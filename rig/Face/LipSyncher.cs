using Engine;

namespace Tavit.LipSync;

/// <summary>Moves a mouth with a voice, over what the animation has set in this frame.</summary>
[Runs(Late = LateOrder.LipSync)]
public class LipSyncher : Component
{
    const string MouthName = "M_Mth_B_Def";

    public enum DefaultMouthState
    {
        /// <summary>In silence the animation keeps the mouth.</summary>
        Animation = 0,
        /// <summary>In silence the mouth closes.</summary>
        DefaultBlendShape = 1,
    }

    /// <summary>Share of the voice against the animation.</summary>
    [Authored] public float weight = 1;
    [Authored] public LipSyncTargetMap? lipSyncTargetMap;
    [Authored] public SkinnedRenderer? mouthRenderer;
    [Authored] public DefaultMouthState defaultMouthState;
    /// <summary>Decibels.</summary>
    [Authored] public float silenceThreshold = -40;

    /// <summary>The voice that moves the mouth; owned by whoever plays it.</summary>
    protected CuePlayer? _player;
    protected VowelAnalyser? audioAnalyzer;

    LipSyncTargetCache? targets;
    BlendShapeBlender? mouth;
    bool isInitialized;

    /// <summary>Looks for the mouth of a character and moves it from now on. May be called again for another one.</summary>
    public void Initialize(SceneObject rootObject)
    {
        FindDefaultMouthRenderer(rootObject);
        SetUp();
        if (_player != null)
        {
            _player.StopWithoutRelease();
            audioAnalyzer!.Attach(_player);
        }
        isInitialized = true;
    }

    public void FindDefaultMouthRenderer(SceneObject? rootObject = null)
    {
        mouthRenderer = (rootObject ?? Object).FindAll<SkinnedRenderer>(inactive: true).Find(renderer => renderer.Object.Name == MouthName);
        if (mouthRenderer == null) Log.Warning($"{Object.Name} FacialLipSyncher: SkinnedMeshRenderer が見つかりません: <b>{MouthName}</b>");
    }

    protected override void OnStarted()
    {
        SetUp();
        if (_player != null) audioAnalyzer!.Attach(_player);
    }

    protected override void OnLateUpdate()
    {
        if (!isInitialized || mouth == null || mouthRenderer.Alive() == null || MathF.Abs(weight) < BlendShapeBlender.Tolerance) return;
        var heard = audioAnalyzer!.Read();
        float voice = heard.Sum, scale = voice > 1 ? 1 / voice : 1;
        if (voice < BlendShapeBlender.Tolerance && defaultMouthState == DefaultMouthState.Animation) return;

        mouth.GetSourceWeightsFromRenderer();
        mouth.ResetTargetWeights();
        mouth.SetTargetWeight(targets!.A, heard.A * scale);
        mouth.SetTargetWeight(targets.I, heard.I * scale);
        mouth.SetTargetWeight(targets.U, heard.U * scale);
        mouth.SetTargetWeight(targets.E, heard.E * scale);
        mouth.SetTargetWeight(targets.O, heard.O * scale);
        float closed = Math.Clamp((1 - voice * scale) * targets.ClosedRate, 0, 1);
        if (defaultMouthState == DefaultMouthState.Animation) mouth.BlendWeights((1 - closed) * weight);
        else
        {
            mouth.SetTargetWeight(targets.Closed, closed);
            mouth.BlendWeights(weight);
        }
        mouth.ApplyToRenderer();
    }

    protected override void OnDestroyed() => _player?.StopWithoutRelease();

    void SetUp()
    {
        targets = new(mouthRenderer?.Mesh, lipSyncTargetMap);
        mouth = targets.CanSpeak ? new(mouthRenderer!) : null;
        if (mouthRenderer != null && mouth == null) Log.Warning($"{Object.Name}: {MouthName} has none of the shapes for speaking.");
        audioAnalyzer ??= new();
        audioAnalyzer.SilenceThreshold = silenceThreshold;
    }
}
