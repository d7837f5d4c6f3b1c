using Content.Motions;
using Engine;
using Tavit;
using Tavit.LipSyncPlaybackTest;

namespace Gallery;

/// <summary>A face that is performed while he makes a motion and speaks: recorded, shown again, and kept for the game.</summary>
sealed class ViewerTake
{
    public const string Brows = "M_Brw_B_Def";
    /// <summary>Over the body's own clip and the face that was chosen.</summary>
    const int Layer = 2;
    /// <summary>No state at all: the layer lets go.</summary>
    const string Silence = "None";

    readonly ViewerActor actor;
    readonly BlendShapeRecorderBehaviour[] recorders;
    readonly LipSyncRecorder mouth;
    readonly VoicePlayer playback;
    BlendShapeRecorder.BlendShapeRecording[] parts = [];
    string motion = "";
    int count;
    bool isNew;

    /// <param name="face">The mouth first.</param>
    public ViewerTake(ViewerActor actor, SkinnedRenderer[] face)
    {
        this.actor = actor;
        recorders = [.. face.Select(part =>
        {
            var recorder = part.Object.Add<BlendShapeRecorderBehaviour>();
            (recorder.rootObject, recorder.targetRenderer) = (actor.Figure.Transform, part);
            return recorder;
        })];
        mouth = actor.Voice.Object.Add<LipSyncRecorder>();
        (mouth.soundSource, mouth.recorder) = (actor.Voice, recorders[0]);
        playback = actor.Figure.Add<LipSyncTestPlayer>().voicePlayer;
        (playback.characterAnimator, playback.audioSource, playback.layerIndex) = (actor.Animator, actor.Voice, Layer);
        playback.Initialize([], Silence);
    }

    /// <summary>He has only changed his clothes.</summary>
    public void GoOnFrom(ViewerTake before) => (parts, motion, isNew) = (before.parts, before.motion, before.isNew);

    public bool IsRecording { get; private set; }

    bool IsShown => actor.Lips.weight == 0;

    /// <summary>He begins his motion and his line anew.</summary>
    public void Start()
    {
        EndReplay();
        actor.Restart(motion = actor.Body.ActiveAnimationName);
        if (actor.Voice.Player.Cue == null) recorders[0].RestartRecording(); else mouth.StartRecording();
        foreach (var recorder in recorders.Skip(1)) recorder.RestartRecording();
        IsRecording = true;
    }

    /// <returns>False when there was no time to record anything.</returns>
    public bool Stop()
    {
        IsRecording = false;
        parts = [.. recorders.Skip(1).Select(recorder => recorder.FinishAndGetRecording()).Prepend(mouth.StopRecording())
            .OfType<BlendShapeRecorder.BlendShapeRecording>()];
        return isNew = parts.Length > 0;
    }

    /// <summary>The same again, with the recorded face in place of the live one.</summary>
    public void Replay()
    {
        if (parts.Length == 0) return;
        EndReplay();
        actor.Restart(motion);
        actor.Lips.weight = 0;
        var tracks = parts.SelectMany(part => part.ToTracks()).ToArray();
        var clip = new AnimationClip { Name = $"take {++count}", Length = tracks.Max(track => track.Curve.Length), Values = tracks };
        actor.Animator.AddState(clip.Name, clip);
        if (actor.Voice.Player.Cue is { } line)
        {
            playback.Initialize([new(clip.Name, line)], Silence);
            playback.PlayVoice(0);
        }
        else actor.Animator.Play(clip, playback.crossFadeTime, Layer);
    }

    public void Update()
    {
        if (IsShown && actor.Animator.Playing.FirstOrDefault(state => state.Layer == Layer) is not { NormalizedTime: < 1 }) EndReplay();
    }

    void EndReplay()
    {
        if (!IsShown) return;
        playback.StopVoice();
        actor.Animator.Stop(Layer);
        actor.Lips.weight = 1;
    }

    /// <summary>From the next build on he makes this face with this gesture; exercises have none of their own.</summary>
    /// <returns>Whether there was anything new.</returns>
    public bool Save(ViewerPerson person)
    {
        if (!isNew || !person.Gestures.Contains(motion)) return false;
        RecordedFace.Save(person.FileName, motion + "_1", parts.Single(part => part.rendererName.EndsWith(Brows)));
        isNew = false;
        return true;
    }
}
