/*
 * Puts an instructor's figure on the stage and drives its body, voice, lips and face. The
 * constructor hangs the players on the figure; Prepare and PrepareLine then load motions and
 * spoken lines when they are wanted, and come before playing, as GoOnFrom shows. Update is meant
 * to run again and again: it keeps the recorder and the props in step with the active motion and
 * brings him back to the idle. A chosen face plays on a layer of its own, so it can change without
 * touching the motion.
 */
using Content.Motions;
using DALU2.Live.Character;
using Tavit.LipSync;
using Tavit.LipSyncPlaybackTest;

namespace Gallery;

/// <summary>An instructor on the stage and all that he can do there.</summary>
sealed class ViewerActor
{
    /// <summary>Over the body's own clip.</summary>
    const int MoodLayer = 1;
    /// <summary>
    /// Shared by the body's motions, the return to the idle and a change of face.
    /// </summary>
    const float Fade = .25f;
    /// <summary>
    /// The mouth has to stay first: the constructor reads the moods from the first part found, and
    /// the recorder ties its lip recording to the same one.
    /// </summary>
    static readonly string[] FaceParts = ["M_Mth_B_Def", "M_Eye_B_Def", ViewerRecorder.Brows, "M_PupALL_L_A_Def", "M_PupALL_R_A_Def"];

    readonly AnimationClip idle;
    readonly SkinnedRenderer[] face;
    readonly ViewerProps props;

    public ViewerActor(ViewerPerson person, CharacterView view, AnimationClip idle)
    {
        props = new(person, view.Costume.CostumeName);
        (Person, this.idle, Animator) = (person, idle, view.Animator);
        Figure = Animator.Object;
        if (view.EyeLook is { } eyes) eyes.mode = EyeLookNew.EyeLookMode.LookAtTarget;
        // Named as Prepare names the parts of a motion, so the idle can be asked for like one.
        Animator.AddState(person.Idle + "_1", idle);
        Animator.AddState(person.Idle + "_3", idle);
        Body = Figure.Add<BodyAnimator>();
        (Body.characterAnimator, Body.crossFadeTime, Body.initialAnimationName) = (Animator, Fade, person.Idle);
        Body.SetAnimationList(string.Join('\n', person.Motions));
        Body.Initialize(forceRecache: false);
        Animator.Play(idle);
        Animator.Apply();
        Voice = new SceneObject("Voice", Figure.Transform).Add<SoundSource>();
        Lines = Voice.Object.Add<SoundSourceAudioPlayer>();
        (Lines.soundSource, Lines.audioClipList) = (Voice, string.Join('\n', person.Lines.Select(line => line.AudioPath)));
        Lines.Initialize(forceRecache: false);
        Player = Figure.Add<RealtimeLipSyncTestPlayer>();
        (Player.bodyAnimator, Player.voicePlayer) = (Body, Lines);
        Lips = StageExhibit.AddLips<LipSyncher>(Figure, Voice);
        Lips.lipSyncTargetMap = StageExhibit.Speaking(new LipSyncTargetMap(), "closed");
        Lips.Initialize(Figure);

        // Keeps the order of FaceParts, not that of the figure; a part that isn't found is
        // dropped.
        face = [.. FaceParts.Select(part => Figure.FindAll<SkinnedRenderer>().Find(renderer => renderer.Object.Name == part)).OfType<SkinnedRenderer>()];
        // Vowels and the blink are left out, so the clip that Show builds has no tracks for them.
        Moods = [.. face[0].Mesh!.BlendShapes.Select(shape => shape.Name).Except(Faces.Vowels).Except([Faces.Blinking])];
        (Recorder, Bones) = (new(this, face), new(view));
    }

    public ViewerPerson Person { get; }

    public Animator Animator { get; }

    public SceneObject Figure { get; }

    public BodyAnimator Body { get; }

    public SoundSource Voice { get; }

    public SoundSourceAudioPlayer Lines { get; }

    /// <summary>Lists what he can do and say.</summary>
    public RealtimeLipSyncTestPlayer Player { get; }

    public LipSyncher Lips { get; }

    public ViewerRecorder Recorder { get; }

    public ViewerBones Bones { get; }

    /// <summary>What his face can show, as its mesh names it.</summary>
    public string[] Moods { get; }

    /// <summary>Gets everything of a motion ready; without an end of its own it leads back to how he stands.</summary>
    public async Task Prepare(string motion)
    {
        // The props remember by themselves what is ready, so this call needs no check here.
        await props.Prepare(motion);
        for (int part = 1; part <= 3; part++)
        {
            string state = $"{motion}_{part}", address = $"motions/{state}";
            // Part 3 gets a state in any case, so a second call for the same motion meets a known
            // state there at the latest and loads nothing twice.
            if (Animator.States.Any(known => known.Name == state)) return;
            // If only "motions/wave_1" exists, wave_1 comes from the content, wave_2 gets no
            // state, and wave_3 is the idle.
            if (AddressSystem.Locate(address).Count > 0) Animator.AddState(state, await StageExhibit.Load<AnimationClip>(address));
            else if (part == 3) Animator.AddState(state, idle);
        }
    }

    public async Task PrepareLine(string line)
    {
        // The voice's cues serve as the cache, so a line is loaded only while its name is missing
        // there.
        if (!Voice.Cues.ContainsKey(line)) Voice.Cues[line] = await StageExhibit.LoadLine(line);
    }

    /// <summary>He has only changed his clothes.</summary>
    public async Task GoOnFrom(ViewerActor before)
    {
        Bones.IsShown = before.Bones.IsShown;
        string motion = before.Body.ActiveAnimationName;
        // He was making no motion, and the constructor has already put the new figure into its
        // idle.
        if (motion == "") return;
        // The new figure has its own animator, which doesn't know the motion's states yet.
        await Prepare(motion);
        Body.initialAnimationName = motion;
        Body.PlayAnimation(motion);
    }

    /// <summary>He stands as usual when a motion is over.</summary>
    public void Update()
    {
        Recorder.Update();
        props.Show(Body.ActiveAnimationName);
        // An empty name alone isn't enough: the clip must also have run its full length, so he
        // isn't torn out of its ending. A looping clip is left to go on.
        if (Body.ActiveAnimationName == "" && Animator.Current is { Clip.Loop: false, NormalizedTime: >= 1 }) Animator.Play(idle, Fade);
    }

    /// <param name="mood">One of <see cref="Moods"/>; empty leaves his face to the motion.</param>
    public void Show(string mood, float strength)
    {
        // A mood is a clip of constant curves for all of Moods, not just the chosen one. With
        // "smile" at 0.6, each part that has the shape gets 0.6 for it and 0 for its other moods,
        // so nothing of the face before remains.
        if (mood == "") Animator.Stop(MoodLayer);
        else Animator.Play(new AnimationClip
        {
            Name = mood,
            Values = [.. from part in face
                         from shape in Moods
                         where part.IndexOfShape(shape) >= 0
                         select new ValueTrack($"MODEL/{part.Object.Name}", $"blendShape.{shape}", Curve.Constant(0, 1, shape == mood ? strength : 0))],
        }, Fade, MoodLayer);
    }

    /// <summary>He begins his motion anew.</summary>
    public void Restart(string motion)
    {
        // With an empty motion he is only stopped, and Update sees to the idle.
        Body.StopAnimation();
        if (motion != "") Body.PlayAnimation(motion);
    }
}
