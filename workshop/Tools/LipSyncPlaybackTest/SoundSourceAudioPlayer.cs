/*
 * Plays cues from an authored list of names through a sound source and remembers which was asked
 * for last. Initialize reads the list, at the latest in OnStarted; until then each request to play
 * is logged as invalid. Playing by index checks the range and passes the name on to PlayAudio.
 */
namespace Tavit.LipSyncPlaybackTest;

/// <summary>Plays cues by their names on a source that a lip sync may listen to.</summary>
public sealed class SoundSourceAudioPlayer : Component
{
    [Authored] public SoundSource? soundSource;
    /// <summary>A name in each line.</summary>
    [Authored] public string? audioClipList;

    List<string>? audioClips;

    public bool IsInitialized => audioClips != null;

    public int AudioClipCount => audioClips?.Count ?? 0;

    public string ActiveAudioClipName { get; private set; } = "";

    /// <summary>
    /// Gives "" before Initialize; afterwards the index must lie below AudioClipCount, or the list
    /// throws.
    /// </summary>
    public string GetAudioClipName(int index) => audioClips?[index] ?? "";

    protected override void OnStarted() => Initialize(forceRecache: false);

    public void Initialize(bool forceRecache)
    {
        if (!IsInitialized || forceRecache) audioClips = SimpleListReader.ReadItemsFromSourceText(audioClipList);
    }

    /// <param name="clipName">Letter case counts.</param>
    public void PlayAudio(string clipName)
    {
        // Comparing with true also catches the null of a list not yet read.
        if (audioClips?.Contains(clipName) != true)
        {
            Log.Error($"<b>{this}</b> : ボイス名が無効: <b>{clipName}</b>");
            return;
        }
        // Set even without a source, and kept after the cue has run out, until StopAudio or
        // another cue.
        ActiveAudioClipName = clipName;
        soundSource?.Play(clipName);
    }

    public void PlayAudio(int clipIndex)
    {
        if (clipIndex >= 0 && clipIndex < AudioClipCount) PlayAudio(audioClips![clipIndex]);
        else Log.Error($"<b>{this}</b> : ボイスクリップ番号が無効: <b>{clipIndex}</b>");
    }

    public void StopAudio()
    {
        ActiveAudioClipName = "";
        soundSource?.Player.Stop();
    }
}
