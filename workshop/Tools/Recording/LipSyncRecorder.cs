/*
 * Couples a sound source with a face recorder, so that one call starts both and another ends both.
 * Every refused start is logged and answered with false.
 */
namespace Tavit;

/// <summary>Lets a voice speak and records the mouth that follows it.</summary>
public sealed class LipSyncRecorder : Component
{
    [Authored] public SoundSource? soundSource;
    [Authored] public BlendShapeRecorderBehaviour? recorder;

    public bool IsRecording => recorder?.IsRecording == true;

    public bool StartRecording()
    {
        if (soundSource == null) return Fail("soundSource is not set");
        if (recorder == null) return Fail("recorder is not set");
        if (recorder.IsRecording) return Fail("Already recording");
        if (!recorder.RestartRecording()) return Fail($"recorder failed to record: <b>{recorder.Object.Name}</b>");
        // The voice starts only after the recorder has accepted, so a refusal leaves it silent.
        soundSource.Play();
        return true;

        bool Fail(string fault)
        {
            Log.Error($"<b>{Object.Name}</b> : {fault}");
            return false;
        }
    }

    public BlendShapeRecorder.BlendShapeRecording? StopRecording()
    {
        soundSource?.Player.Stop();
        // Null without a recorder, or when stopped before the recorder's first late update.
        return recorder?.FinishAndGetRecording();
    }

    public BlendShapeRecorder.BlendShapeRecording? GetLastRecording() => recorder?.LastRecording;
}
