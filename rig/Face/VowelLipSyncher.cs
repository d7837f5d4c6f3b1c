namespace Tavit.LipSync;

/// <summary>
/// Moves a face with a voice, over what the animation has set in this frame. Derive from it to say which shapes the vowels make.
/// </summary>
[Runs(Late = LateOrder.LipSync)]
public abstract class VowelLipSyncher : Component
{
    protected const string MouthName = "M_Mth_B_Def";

    /// <summary>Share of the voice against the animation.</summary>
    [Authored] public float weight = 1;
    [Authored] public SkinnedRenderer? mouthRenderer;
    /// <summary>Heard from the start on.</summary>
    [Authored] public SoundSource? audioSource;
    /// <summary>Decibels.</summary>
    [Authored] public float silenceThreshold = -40;

    protected readonly VowelAnalyser audioAnalyzer = new();
    /// <summary>The voice that moves the mouth; owned by its player.</summary>
    protected CuePlayer? _player;

    protected override void OnStarted()
    {
        SetUp();
        _player ??= audioSource.Alive()?.Player;
        if (_player != null) audioAnalyzer.Attach(_player);
    }

    protected override void OnDestroyed() => _player?.StopWithoutRelease();

    protected void SetUp()
    {
        audioAnalyzer.SilenceThreshold = silenceThreshold;
        FindShapes();
    }

    protected abstract void FindShapes();

    protected SkinnedRenderer? FindPart(SceneObject? rootObject, string name) =>
        (rootObject ?? Object).FindAll<SkinnedRenderer>(inactive: true).Find(renderer => renderer.Object.Name == name);
}
