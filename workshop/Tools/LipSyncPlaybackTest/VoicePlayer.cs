/*
 * Plays one recorded voice at a time and cross-fades the character's animator to the mouth state
 * that belongs to it. Initialize has to run first, because it builds the cache in which both
 * PlayVoice overloads look up a clip, by name or by index. They share one private Play, which
 * remembers the active clip, and StopVoice forgets it and sends the mouth back to its silent
 * state. Faults are logged, not thrown.
 */
namespace Tavit.LipSyncPlaybackTest;

/// <summary>A recorded voice, and the state of the animator that moves the mouth with it.</summary>
public sealed record VoiceClip(string animationName, Cue audioClip)
{
    public override string ToString() => animationName;
}

/// <summary>Plays voices together with mouths that were animated before.</summary>
public sealed class VoicePlayer
{
    [Authored] public Animator? characterAnimator;
    [Authored] public SoundSource? audioSource;
    [Authored] public int layerIndex = 1;
    /// <summary>Seconds.</summary>
    [Authored] public float crossFadeTime = .1f;
    /// <summary>The state of a silent mouth.</summary>
    [Authored] public string defaultTalkAnimation = "None";

    VoiceClip[]? voiceClips;
    RecordCache<VoiceClip>? recordCache;
    VoiceClip? activeVoiceClipRecord;

    public bool IsInitialized => recordCache != null;

    public int VoiceClipCount => recordCache?.Count ?? 0;

    public string ActiveVoiceClipName => activeVoiceClipRecord?.animationName ?? "";

    public string GetVoiceClipName(int index) => recordCache?.GetName(index) ?? "";

    public void Initialize()
    {
        // An empty list still gives a cache, with a count of zero; only a null list leaves the
        // player uninitialized and is reported.
        recordCache = voiceClips == null ? null : new(voiceClips, clip => clip.animationName);
        if (recordCache != null) return;
        activeVoiceClipRecord = null;
        Report("voiceClipsが設定されていません！");
    }

    public void Initialize(IEnumerable<VoiceClip>? newVoiceClips, string newDefaultTalkAnimation)
    {
        (voiceClips, defaultTalkAnimation) = ([.. newVoiceClips ?? []], newDefaultTalkAnimation);
        Initialize();
    }

    /// <summary>
    /// The lookup is handed over as a function, so Play can check the actors and the cache before
    /// it searches.
    /// </summary>
    public void PlayVoice(string clipName) => Play(cache => cache.Get(clipName), $"ボイスクリップが見つかりません: <b>{clipName}</b>");

    public void PlayVoice(int clipIndex) => Play(cache => cache.Get(clipIndex), $"ボイスクリップ番号が無効: <b>{clipIndex}</b>");

    void Play(Func<RecordCache<VoiceClip>, VoiceClip?> find, string missing)
    {
        if (!HasActors()) return;
        if (recordCache == null) Report("Initializeが呼び出されていません！");
        else if (find(recordCache) is not { } record) Report(missing);
        else if (record != activeVoiceClipRecord)
        {
            // Reached only for a clip that differs from the active one, so asking for the active
            // clip again neither restarts the sound nor the fade.
            activeVoiceClipRecord = record;
            var player = audioSource!.Player;
            player.StopWithoutRelease();
            (player.Cue, player.Loop, player.StartTime) = (record.audioClip, false, 0);
            player.Start();
            characterAnimator!.CrossFade(record.animationName, crossFadeTime, layerIndex);
        }
    }

    public void StopVoice()
    {
        if (!HasActors()) return;
        audioSource!.Player.Stop();
        // The sound is stopped in any case, but without an active clip the mouth is left alone, so
        // a second stop starts no new fade.
        if (activeVoiceClipRecord == null) return;
        activeVoiceClipRecord = null;
        characterAnimator!.CrossFade(defaultTalkAnimation, crossFadeTime, layerIndex);
    }

    bool HasActors()
    {
        if (characterAnimator == null) Report("characterAnimatorが設定されていません");
        else if (audioSource == null) Report("audioSource が指定されていません");
        return characterAnimator != null && audioSource != null;
    }

    void Report(string fault) => Log.Error($"<b>{this}</b> : {fault}");

    public override string ToString() => $"{nameof(VoicePlayer)}({characterAnimator})";
}
