using DALU2.Live.ColorV2;
using static DALU2.Live.SongColors;

namespace DALU2.Live;

/// <summary>
/// After the work the stage breathes in a song's colours: arch, haze, and a ring on the floor that grows to breathe in and shrinks to breathe
/// out.
/// </summary>
[Runs(Late = LateOrder.ColorMerges)]
public sealed class EveningLight : Component
{
    static readonly Vector3 Lilac = new(.27f, .33f, .87f);

    [Authored] ColorObject _light = null!, _second = null!, _haze = null!;
    /// <summary>Its lightness counts: 0 is breathed out, 1 is breathed in.</summary>
    [Authored] ColorObject _breath = null!;

    protected override void OnLateUpdate()
    {
        Vector3 light = Read(_light), second = Read(_second), haze = Read(_haze);
        float breath = _breath.GetGammaColorMultiplier();
        (StageLooks.Instance.Light with
        {
            SkyTint = Seen(haze * .1f) with { A = .6f },
            Fog = Seen(haze),
            SunHaze = Seen(light * (.34f + .10f * breath)),
            Ring = Seen(Vector3.Lerp(second, Vector3.One, .3f) * (.45f + .3f * breath)),
            RingRadius = 1.1f + breath,
            Screen = Seen(Vector3.Lerp(light, Lilac, .45f)),
            ScreenAccent = Seen(second),
            ScreenStrength = .30f + .35f * breath,
            // The arch swells as slowly as he breathes, not with the beat.
            Beat = breath,
            SideCalm = new(.3f),
            Gain = new(.86f, .80f, .84f),
        }).Publish();
    }

    protected override void OnDisabled() => StageLooks.GiveBack();
}
