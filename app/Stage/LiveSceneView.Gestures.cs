using DALU2.Live;

namespace Vemlo;

/// <remarks>What the instructor does when he talks, and what he holds.</remarks>
partial class LiveSceneView
{
    const float PutAwaySeconds = .25f;

    /// <summary>Laid over a thing's own movement, so that it shrinks where it is.</summary>
    static readonly AnimationClip PutAway = new() { Name = "put away", Length = 1, Poses = [new(PropView.MovedNode, 1) { Scales = [Vector3.Zero] }] };

    Animator[] heldThings = [];

    /// <returns>False when no motion was named.</returns>
    /// <exception cref="KeyNotFoundException">There is no such motion.</exception>
    public async Task<bool> LoadTalkAnimation(string? motion)
    {
        if (string.IsNullOrEmpty(motion)) return false;
        return await LoadTalkAnimation(MasterManager.Instance.Database.TalkAnimationTable.FindByMotion(motion));
    }

    public async Task<bool> LoadTalkAnimation(TalkAnimation talkAnimation)
    {
        talkAnimations.AddTalkAnimationModel(new(talkAnimation));
        foreach (var (row, prop) in PropsOf(talkAnimation))
        {
            talkAnimations.AddTalkPropAnimationModel(new(row));
            talkAnimations.AddPropModel(new(prop));
        }
        await talkAnimations.LoadAsync();
        return true;
    }

    /// <summary>What the instructor does in a way of his own ("breather"); null when he has none.</summary>
    public async Task<GestureClips?> LoadOwnMotion(string name)
    {
        if (!MasterManager.Instance.Database.TalkAnimationTable.TryFindByMotion($"{name}_{CurrentCharacterId}", out var row)) return null;
        await LoadTalkAnimation(row);
        return talkAnimations.GetTalkAnimationModel(row.Id);
    }

    /// <summary>Plays a motion that has been loaded, and then its loop.</summary>
    /// <param name="callback">Called once at the end of the motion, which then has no loop.</param>
    /// <param name="pauseAfterPlay">Only show how it begins.</param>
    public void PlayTalkAnimation(string? motion, Action? callback, bool pauseAfterPlay)
    {
        if (string.IsNullOrEmpty(motion)) return;
        var row = MasterManager.Instance.Database.TalkAnimationTable.FindByMotion(motion);
        var clips = talkAnimations.GetTalkAnimationModel(row.Id)!;
        var moved = PropsOf(row).ToList();
        // Who has his cup in his hands already doesn't fetch it again.
        if (moved.Count > 0 && callback == null && !pauseAfterPlay
            && clips.LoopAnimationClip is { } loop && CurrentCharacterAnimator!.Current?.Clip == loop) return;
        // The show begins anew with what he holds now, so it comes before his pose.
        var animators = moved.Count == 0 ? [] : CreateProps([.. moved.Select(m => talkAnimations.GetPropModel(m.Prop.Id)!).Distinct()]);
        if (moved.Count == 0)
            foreach (var thing in heldThings) thing.Alive()?.Play(PutAway, PutAwaySeconds, layer: 1);
        heldThings = [.. animators.Values];
        bool goesOn = callback == null;
        var gesture = Play(CurrentCharacterAnimator!, clips, goesOn, pauseAfterPlay);
        if (!goesOn) gesture.Ended = callback;
        // What he holds rests when he does.
        foreach (var (animation, prop) in moved)
            Play(animators[prop.Id], talkAnimations.GetTalkPropAnimationModel(animation.Id)!, goesOn, pauseAfterPlay);
    }

    /// <summary>A gesture is on its way to its end; neither a loop nor a held last pose counts.</summary>
    public bool IsMotionPlaying => CurrentCharacterAnimator.Alive()?.Current is { IsPlaying: true, Clip.Loop: false, NormalizedTime: < 1 };

    /// <summary>
    /// He gets ready, and the camera moves with him. Ends with his motion, or when another one takes its place; the camera stays where it
    /// is then.
    /// </summary>
    public async Task PlayTrainingStartAnimation(string? motion)
    {
        if (!await LoadTalkAnimation(motion)) return;
        PlayTalkAnimation(motion, null, pauseAfterPlay: false);
        var animator = CurrentCharacterAnimator!;
        var state = animator.Current!;
        _cameraAnimationUpdater.Play();
        await Frames.Until(() => state.NormalizedTime >= 1 || animator.Alive()?.Current != state);
    }

    static ClipState Play(Animator animator, GestureClips clips, bool goesOn, bool pauseAfterPlay)
    {
        var state = animator.Play(clips.StartAnimationClip!, pauseAfterPlay ? 0 : 1);
        if (pauseAfterPlay)
        {
            state.Speed = 0;
            // A new instructor is not animated before the next frame, but seen in this one.
            animator.Apply();
        }
        // A gesture may be shorter than its way in; the loop then takes over the rest of that way.
        else if (goesOn && clips.LoopAnimationClip is { } loop) state.Ended = () => animator.Play(loop, 1 - state.Weight);
        return state;
    }

    static IEnumerable<(TalkPropAnimation Animation, Prop Prop)> PropsOf(TalkAnimation talkAnimation)
    {
        var facts = MasterManager.Instance.Database;
        foreach (var animation in facts.TalkPropAnimationTable.FindByTalkAnimationId(talkAnimation.Id))
            yield return (animation, facts.PropTable.FindById((int)animation.PropId));
    }
}
