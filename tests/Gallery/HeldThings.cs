/*
 * Puts the same bottle model in both hands of one instructor and then drives the two copies in
 * different ways. The right one, prop 0, gets its shine from a helper object whose X is rewritten
 * as the frames go by; the left one, prop 1, follows a looping timeline of two clips. The props
 * are fetched after BeginShow has been given both bottles, and the camera is placed in AfterShow.
 */
using DALU2;

namespace Gallery;

/// <summary>"--who 51": bottles in both hands. The right one flashes like a mirror; clips hide the left one and let it float.</summary>
public sealed class HeldThings : StageExhibit
{
    public override string About => "Two bottles: one flashes like a mirror, the other vanishes and floats.";

    sealed record Bottle(Template PropTemplate) : ILiveMotionPropModelData
    {
        public int CharacterIndex => 0;

        public string ParentBoneName => "";
    }

    public override async Task Build()
    {
        await OpenStage(Number("--who", 51), "motions/press_2", LiveSceneType.Training);
        var bottle = new Bottle(await Load<Template>("props/bottle"));
        BeginShow(bottle, bottle);
        var props = LiveTimelineManager.Instance.CurrentTimelineBranch!.PropManager;
        // The order of the names gives the prop index, right 0 and left 1, and _motionPropIndex
        // and AllPropIndex below count on it.
        foreach (var (i, hand) in new[] { "right", "left" }.Index())
            props.GetPropViewFromAll(i)!.Animator.Play(await Load<AnimationClip>($"props/bottle_{hand}/press_2"));

        var light = new Template("""
            <Object> <Object id="flash" /> <CharacterSpecular _motionPropIndex="0" _ignoreSpecularAngleRate="#flash" /> </Object>
            """, "light").Instantiate();
        var flash = light.Transform.Children[0];
        // X is 1 for the first fifth of a second and 0 for the rest of it.
        EachFrame(() => flash.LocalPosition = new(Time.Now % 1 < .2 ? 1 : 0, 0, 0));

        var timeline = new TimelineAsset();
        var track = timeline.Add<PropTimelineTrack>("Left bottle");
        track.AllPropIndex = 1;
        track.AddClip(new PropTimelineClip { Setting = { Enabled = true, Hidden = true } }, 1, 1);
        track.AddClip(new PropTimelineClip { Setting = { Enabled = true, PositionOffset = new(0, .3f, 0) } }, 2, 1);
        // The loop lasts 4 seconds though the last clip ends at 3: the bottle is plain until 1,
        // hidden until 2, raised by 0.3 until 3, and plain again to the end.
        var director = light.Add<Director>();
        (director.Asset, director.FixedDuration, director.Wrap) = (timeline, 4, DirectorWrap.Loop);
        director.Play();
        AfterShow(() =>
        {
            LiveApplication.Instance.MainCamera.FieldOfView = 30;
            LiveApplication.Instance.MainCamera.Transform.SetPlace(new(0, 1.5f, 3.4f), Turn.Look(new(0, .05f, -1)));
        });
    }
}
