using Content.Motions;
using Tavit.LipSyncPlaybackTest;

namespace Gallery;

/// <summary>A face that was performed for a motion.</summary>
/// <param name="Parts">The mouth first.</param>
sealed record FaceTake(string Motion, BlendShapeRecorder.BlendShapeRecording[] Parts)
{
    public bool IsSaved { get; private set; }

    /// <summary>From the next build on he makes this face with this gesture.</summary>
    public void Save(string instructor)
    {
        RecordedFace.Save(instructor, Motion + "_1", Parts.Single(part => part.rendererName.EndsWith(ViewerRecorder.Brows)));
        IsSaved = true;
    }
}

/// <summary>Records his face while he makes a motion and speaks, and shows it again.</summary>
sealed class ViewerRecorder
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
    string motion = "";
    int count;

    /// <param name="face">The mouth first.</param>
    public ViewerRecorder(ViewerActor actor, SkinnedRenderer[] face)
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

    public bool IsRecording { get; private set; }

    bool IsShown => actor.Lips.weight == 0;

    List<FaceTake> Takes => actor.Person.Takes;

    /// <summary>He begins his motion and his line anew.</summary>
    public void Start()
    {
        EndReplay();
        actor.Restart(motion = actor.Body.ActiveAnimationName);
        if (actor.Voice.Player.Cue == null) recorders[0].RestartRecording(); else mouth.StartRecording();
        foreach (var recorder in recorders.Skip(1)) recorder.RestartRecording();
        IsRecording = true;
    }

    /// <returns>The new take, which takes the place of an older one of the same motion. Null when there was no time to record anything.</returns>
    public FaceTake? Stop()
    {
        IsRecording = false;
        var take = new FaceTake(motion, [.. recorders.Skip(1).Select(recorder => recorder.FinishAndGetRecording()).Prepend(mouth.StopRecording())
            .OfType<BlendShapeRecorder.BlendShapeRecording>()]);
        if (take.Parts.Length == 0) return null;
        Takes.RemoveAll(older => older.Motion == motion);
        Takes.Add(take);
        return take;
    }

    /// <summary>The same again, with the recorded face in place of the live one: that of his motion, or the last one.</summary>
    public void Replay()
    {
        if ((Takes.Find(take => take.Motion == actor.Body.ActiveAnimationName) ?? Takes.LastOrDefault()) is not { } take) return;
        EndReplay();
        actor.Restart(take.Motion);
        actor.Lips.weight = 0;
        var tracks = take.Parts.SelectMany(part => part.ToTracks()).ToArray();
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
}
