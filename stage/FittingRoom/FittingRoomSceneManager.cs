using DALU2.Live.Character;

namespace DALU2.Live;

/// <summary>Shows one performer in his clothes: he greets, strikes his pose, holds it for a while and rests before the next time.</summary>
public sealed class FittingRoomSceneManager : StageSingleton<FittingRoomSceneManager>
{
    const float Fade = .25f;

    public enum AnimatorState { Greeting, PoseStart, PoseLoop, Rest }

    static readonly LiveDanceTemplate DanceTemplate = new();

    IFittingRoomMotion motion = null!;
    Animator animator = null!;
    ClipState playing = null!;
    float speed = 1;

    public AnimatorState CurrentState { get; private set; }

    /// <summary>He begins something, goes on with it, or has ended it.</summary>
    public event Action<AnimatorState>? OnAnimatorStateEnter, OnAnimatorStateUpdate, OnAnimatorStateExit;

    /// <summary>How often he repeats his pose; it is also finished once more.</summary>
    public int PoseLoopCount { get; set; } = 3;

    /// <summary>Puts the performer on the open stage in place of the one before.</summary>
    public void Initialize(IFittingRoomPlaySetting playSetting, bool forceActualScale)
    {
        var performers = LiveCharacterManager.Instance;
        performers.Initialize([playSetting.LiveCharacter], [], DanceTemplate, forceActualScale);
        LiveTimelineManager.Instance.Initialize([], null, DanceTemplate, autoUpdateTimelineBranch: false, DirectorWrap.Loop);
        var view = performers.GetCharacterView(0) ?? throw new InvalidDataException("His costume gives no performer.");
        (animator, motion) = (view.Animator, playSetting.FittingRoomMotion);
        if (view.EyeLook is { } eyes) eyes.mode = EyeLookNew.EyeLookMode.LookAtTarget;
        LiveApplication.Initialized = true;
        speed = 1;
        Begin(AnimatorState.Greeting, 0);
        animator.Apply();
        performers.WarmUpSpring(resetToAnimation: true, 60);
    }

    public void Play()
    {
        LiveCharacterManager.Instance.Pause(isPaused: false);
        playing.Speed = speed = 1;
    }

    /// <summary>He stops in the middle of his movement and goes on from there later.</summary>
    public void Pause()
    {
        LiveCharacterManager.Instance.Pause(isPaused: true);
        playing.Speed = speed = 0;
    }

    void Begin(AnimatorState state, float fade)
    {
        CurrentState = state;
        playing = animator.Play(state switch
        {
            AnimatorState.Greeting => motion.GreetingAnimationClip, AnimatorState.PoseStart => motion.PoseStartAnimationClip,
            AnimatorState.PoseLoop => motion.PoseLoopAnimationClip, _ => motion.RestAnimationClip,
        }, fade);
        playing.Speed = speed;
        OnAnimatorStateEnter?.Invoke(state);
    }

    protected override void OnUpdate()
    {
        if (speed == 0 || animator.Alive() == null) return;
        OnAnimatorStateUpdate?.Invoke(CurrentState);
        float time = playing.NormalizedTime;
        if (CurrentState == AnimatorState.PoseLoop ? time <= PoseLoopCount : time < 1) return;
        OnAnimatorStateExit?.Invoke(CurrentState);
        Begin(CurrentState == AnimatorState.Rest ? AnimatorState.PoseStart : CurrentState + 1, Fade);
    }
}
