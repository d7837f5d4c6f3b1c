namespace Vemlo;

/// <summary>Lays the demonstrations, and what is drawn over the stage between exercises, onto a program's timeline.</summary>
sealed class TrainingDemoTimeline(TimelineAsset timeline, Director director, Animator overlay)
{
    const float BlindSecondsAtEnd = 30;

    readonly AnimationTrack track = timeline.Add<AnimationTrack>("Animation Track");

    /// <summary>The states of the overlay's animator.</summary>
    static class State
    {
        public const string Appear = "demo_appear", Idle = "demo_idle", Disappear = "demo_disappear", None = "demo_none",
            BlindAppear = "demo_blind_appear", BlindIdle = "demo_blind_idle",
            ShiftPoseAppear = "shift_pose_appear", ShiftPoseClose = "shift_pose_close";
    }

    public TrainingDemoTrack Build(ProgramLayout layout)
    {
        director.Bind(track, overlay);
        var demos = timeline.Add<TrainingDemoTrack>("Training Demo Track");
        if (layout.IsStretch)
        {
            AddDemo(demos, layout.Exercises[0].Model, 0, layout.StretchDuration);
            return demos;
        }
        float blindSince = 0;
        for (int i = 0; i < layout.Demos.Length; i++)
        {
            float start = layout.Demos[i].ActualStartSecond, end = layout.Demos[i].ActualEndSecond, countdown = end - ProgramLayout.CountdownSeconds;
            AddDemo(demos, layout.Exercises[i].Model, start, end);
            // Before the first one the instructor needn't catch his breath.
            if (i > 0) Show(State.BlindIdle, blindSince, start);
            float idle = start + LengthOf(State.Appear);
            Show(State.Appear, i > 0 ? start : 0, idle);
            Show(State.Idle, idle, countdown);
            blindSince = ShowExercise(layout, i, ShowOnce(State.Disappear, countdown));
        }
        Show(State.BlindIdle, blindSince, blindSince + BlindSecondsAtEnd);
        return demos;
    }

    static void AddDemo(TrainingDemoTrack track, TrainingModel model, float start, float end) =>
        track.AddClip(new TrainingDemoPlayableAsset { Template = { TrainingModel = model } }, start, end - start);

    /// <summary>Nothing lies over the exercise but a word where the side changes. Then the blind closes.</summary>
    /// <returns>When it is closed.</returns>
    float ShowExercise(ProgramLayout layout, int slot, float from)
    {
        var segments = layout.ActualKeySeconds.Where(segment => segment.AnimationIndex == slot);
        if (segments.FirstOrDefault(segment => segment.SeparationChanged) is { } otherSide)
        {
            float appear = otherSide.Start - LengthOf(State.ShiftPoseAppear);
            Show(State.None, from, appear);
            ShowOnce(State.ShiftPoseAppear, appear);
            from = ShowOnce(State.ShiftPoseClose, otherSide.Start);
        }
        float end = segments.Last(segment => segment.PlayingAnimationType == BeatKeyAsset.ActualKeySecond.AnimationType.WithEnd).End;
        float blind = end - LengthOf(State.BlindAppear);
        Show(State.None, from, blind);
        ShowOnce(State.BlindAppear, blind);
        return end;
    }

    /// <returns>When the movement has ended.</returns>
    float ShowOnce(string state, float start)
    {
        float end = start + LengthOf(state);
        Show(state, start, end);
        return end;
    }

    /// <summary>Stretches a state over the time that it has.</summary>
    void Show(string state, float start, float end)
    {
        // Very short demonstrations leave no time for some of it.
        if (end > start) track.AddClip(ClipOf(state), start, end - start).TimeScale = LengthOf(state) / (end - start);
    }

    float LengthOf(string state) => ClipOf(state).Length;

    AnimationClip ClipOf(string state) => overlay.States.First(s => s.Name == state).Clip;
}
