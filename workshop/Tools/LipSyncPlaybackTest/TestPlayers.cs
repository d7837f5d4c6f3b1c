namespace Tavit.LipSyncPlaybackTest;

/// <summary>A list of things to play, one at a time, as a tool shows it.</summary>
/// <param name="ActiveName">Blank while nothing plays.</param>
public sealed record PlaybackColumn(string Header, Func<int> Count, Func<int, string> GetName, Func<string> ActiveName, Action<int> Play, Action Stop)
{
    public const string StopLabel = "■ 停止";

    public static PlaybackColumn? Of(BodyAnimator? body) => body is not { IsInitialized: true } ? null
        : new("体アニメ", () => body.AnimationCount, body.GetAnimationName, () => body.ActiveAnimationName, body.PlayAnimation, body.StopAnimation);

    public static PlaybackColumn? Of(VoicePlayer? voice) => voice is not { IsInitialized: true } ? null
        : new("ボイス", () => voice.VoiceClipCount, voice.GetVoiceClipName, () => voice.ActiveVoiceClipName, voice.PlayVoice, voice.StopVoice);

    public static PlaybackColumn? Of(SoundSourceAudioPlayer? voice) => voice == null ? null
        : new("ボイス", () => voice.AudioClipCount, voice.GetAudioClipName, () => voice.ActiveAudioClipName, voice.PlayAudio, voice.StopAudio);
}

/// <summary>Checks mouths that were animated before against their voices.</summary>
public sealed class LipSyncTestPlayer : Component
{
    [Authored] public BodyAnimator? bodyAnimator;
    [Authored] public VoicePlayer voicePlayer = new();

    /// <summary>Bodies and voices; what can't be listed yet is none.</summary>
    public (PlaybackColumn? Body, PlaybackColumn? Voice) Columns => (PlaybackColumn.Of(bodyAnimator), PlaybackColumn.Of(voicePlayer));

    protected override void OnStarted() => voicePlayer.Initialize();
}

/// <summary>Checks a mouth that follows the voice while it sounds.</summary>
public sealed class RealtimeLipSyncTestPlayer : Component
{
    [Authored] public BodyAnimator? bodyAnimator;
    [Authored] public SoundSourceAudioPlayer? voicePlayer;

    /// <inheritdoc cref="LipSyncTestPlayer.Columns"/>
    public (PlaybackColumn? Body, PlaybackColumn? Voice) Columns => (PlaybackColumn.Of(bodyAnimator), PlaybackColumn.Of(voicePlayer));
}
