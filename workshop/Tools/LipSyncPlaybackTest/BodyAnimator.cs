/*
 * Turns a list of names into records and plays each as a start, loop and end state on one layer of
 * the animator. Initialize must have built the cache before anything plays; OnStarted does so and
 * then plays the initial animation. PlayAnimation looks up a record by name or index, fades to its
 * start state and hooks the loop to that state's end. StopAnimation fades to the end state and
 * forgets the active record. Faults are logged and leave the active animation as it is.
 */
namespace Tavit.LipSyncPlaybackTest;

/// <summary>
/// Plays body animations of an animator by their names. Each has several states there: it begins with "NAME_1", goes on with "NAME_2", if there
/// is one, and ends with "NAME_3".
/// </summary>
public sealed class BodyAnimator : Component
{
    /// <summary>
    /// Records compare by value, so an animation still counts as the active one after the cache has
    /// been rebuilt with new objects.
    /// </summary>
    public sealed record AnimationRecord(string animationName)
    {
        public string StartClipId { get; } = animationName + "_1";

        public string LoopClipId { get; } = animationName + "_2";

        public string EndClipId { get; } = animationName + "_3";

        public override string ToString() => animationName;
    }

    [Authored] public Animator? characterAnimator;
    [Authored] public int layerIndex;
    /// <summary>Seconds.</summary>
    [Authored] public float crossFadeTime = 1;
    /// <summary>Played from the start; empty means the first of the list.</summary>
    [Authored] public string initialAnimationName = "";
    /// <summary>A name in each line.</summary>
    [Authored] string? animationClipList;

    RecordCache<AnimationRecord>? recordCache;
    AnimationRecord? activeAnimationRecord;

    public bool IsInitialized => recordCache != null;

    public int AnimationCount => recordCache?.Count ?? 0;

    public string ActiveAnimationName => activeAnimationRecord?.animationName ?? "";

    public string GetAnimationName(int index) => recordCache?.GetName(index) ?? "";

    protected override void OnStarted()
    {
        Initialize(forceRecache: false);
        if (!string.IsNullOrWhiteSpace(initialAnimationName)) PlayAnimation(initialAnimationName);
        else if (AnimationCount > 0) PlayAnimation(0);
    }

    public void Initialize(bool forceRecache)
    {
        // Keeps the cache unless forced; SetAnimationList sets it to null, so a plain call is
        // enough after that.
        if (IsInitialized && !forceRecache) return;
        recordCache = new(SimpleListReader.ReadItemsFromSourceText(animationClipList).Select(name => new AnimationRecord(name)),
            record => record.animationName);
    }

    /// <summary>Counts from the next <see cref="Initialize"/> on.</summary>
    public void SetAnimationList(string? newAnimationList) => (animationClipList, recordCache) = (newAnimationList, null);

    public void PlayAnimation(string animationName) => Play(cache => cache.Get(animationName), $"アニメーションが見つかりません: <b>{animationName}</b>");

    public void PlayAnimation(int animationIndex) => Play(cache => cache.Get(animationIndex), $"アニメーション番号が無効: <b>{animationIndex}</b>");

    /// <summary>
    /// Checks run in order of dependence: animator, cache, then the lookup. Asking for the
    /// animation that is already active does nothing, so it doesn't start over.
    /// </summary>
    void Play(Func<RecordCache<AnimationRecord>, AnimationRecord?> find, string missing)
    {
        if (characterAnimator == null) Report("characterAnimatorが設定されていません");
        else if (recordCache == null) Report("Initializeが呼び出されていません！");
        else if (find(recordCache) is not { } record) Report(missing);
        else if (record != activeAnimationRecord)
        {
            activeAnimationRecord = record;
            // CrossFade gives null when the start state is missing; the layer is then released and
            // no loop follows, though the record stays active. The loop is looked up beforehand
            // because fading to a missing one would release the layer when the start ends.
            if (characterAnimator.CrossFade(record.StartClipId, crossFadeTime, layerIndex) is { } start && characterAnimator.Find(record.LoopClipId) != null)
                start.Ended = () => characterAnimator.CrossFade(record.LoopClipId, (1 - start.Weight) * crossFadeTime, layerIndex);
        }
    }

    public void StopAnimation()
    {
        if (characterAnimator == null) Report("characterAnimatorが設定されていません");
        else if (activeAnimationRecord is { } record)
        {
            /// <summary>
            /// Forgotten so that the same animation can be played again, and so that a second stop
            /// does nothing.
            /// </summary>
            activeAnimationRecord = null;
            characterAnimator.CrossFade(record.EndClipId, crossFadeTime, layerIndex);
        }
    }

    void Report(string fault) => Log.Error($"<b>{this}</b> : {fault}");
}
