using DALU2.Live;
using Vemlo;

namespace Gallery;

/// <summary>A net of travelling lights over the arch, flickering dust on both sides of it, and glow sticks of the older kind on the stands.</summary>
public sealed class Glimmer : StageExhibit
{
    public override string About => "A net of travelling lights, flickering dust, and older glow sticks.";

    public override async Task Build()
    {
        await OpenStage(6, "motions/march_2", LiveSceneType.Training);
        var scene = Resources.Load<Template>("Live/Glimmer")!.Instantiate();
        var (net, dust, sticks) = (scene.Find<LiveParticleSystem>()!, scene.Find<LiveBillboardParticleView>()!, scene.Find<LiveGlowStickView>()!);
        dust.SetBrightnessAnimation(new Curve(new CurveKey(0, 0), new CurveKey(.2f, 1), new CurveKey(.5f, .1f), new CurveKey(1, 0)));
        var swing = new LiveGlowStickAnimation { RotationZ = new(new CurveKey(0, -40), new CurveKey(.5f, 40), new CurveKey(1, -40)), FrameDiffRate = .2f };
        EachFrame(() =>
        {
            net.SetTime(Time.Now);
            dust.SetAnimationIndex((int)(Time.Now % 2 * 15));
            sticks.SetAnimation(0, swing);
        });
    }
}
