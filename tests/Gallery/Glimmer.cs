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
        LiveEffectDatabaseGlowStickAsset[] swings =
        [
            .. new[] { "Pump", "Wave" }.Select(static name => Resources.Load<LiveEffectDatabaseGlowStickAsset>($"Live/Swings/{name}")!)
                .Order(),
        ];
        EachFrame(() =>
        {
            net.SetTime(Time.Now);
            dust.SetAnimationIndex((int)(Time.Now % 2 * 15));
            sticks.SetAnimation(0, swings[(int)(Time.Now / 4) % swings.Length].Animation);
        });
    }
}
