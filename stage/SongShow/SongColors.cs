using DALU2.Live.Character;
using DALU2.Live.ColorV2;

namespace DALU2.Live;

/// <summary>
/// Paints the whole stage in a song's three colours: a light, a second light and the night. The instructor keeps his own light and stays the
/// brightest; only the edge of light around him takes part.
/// </summary>
[Runs(Late = LateOrder.ColorMerges)]
public sealed class SongColors : Component
{
    static readonly Vector3 Moonlight = new(.55f, .75f, 1);

    [Authored] ColorObject _light = null!, _second = null!, _night = null!;
    /// <summary>Their lightness counts: how much light there is, a flash that fades, and how far the stage holds its breath.</summary>
    [Authored] ColorObject _power = null!, _hit = null!, _breath = null!;

    protected override void OnLateUpdate()
    {
        Vector3 light = Read(_light), second = Read(_second), night = Read(_night);
        float breath = _breath.GetGammaColorMultiplier(), hit = _hit.GetGammaColorMultiplier();
        float power = _power.GetGammaColorMultiplier() * (1 - .92f * breath), dim = (1 - .55f * breath) * (.72f + .28f * power);
        float pulse = StageShow.Instance.Pulse * (1 - breath);
        (StageLooks.Instance.Light with
        {
            SkyTint = Seen(night),
            Fog = Seen(night * (.40f + .20f * power) + light * (.035f * power) + second * (.12f * hit)),
            Aura = Seen((night * 1.25f + light * .05f) * (1 - .5f * breath) + light * (.35f * hit)),
            Lit = Seen(night * (1.1f * dim) + light * .05f),
            Shade = Seen(night * (.3f * dim)),
            Lamps = Seen(Vector3.Lerp(second, Vector3.One, .25f) * (.5f + .5f * power)),
            BeamStrength = .5f * power + .45f * hit,
            Show = _light.GetGammaColor(),
            Second = _second.GetGammaColor(),
            People = Seen(night * .30f + light * .012f),
            CrowdMood = new(breath, hit, power),
            // A trace of blue-green keeps the ground from turning black.
            Track = Seen(night * 1.15f + new Vector3(.006f, .02f, .05f)),
            TrackShade = Seen(night * .95f + new Vector3(.004f, .014f, .035f)),
            Grass = Seen(night * .55f + new Vector3(.004f, .02f, .02f)),
            Floor = Seen(new Vector3(.24f * dim) + night * .3f + light * (.25f * hit)),
            Pool = Seen(new(.74f, .76f, .84f)),
            PoolRadius = 2.1f,
            Lanes = Seen(Vector3.Lerp(second, Vector3.One, .15f) * power),
            Play = (.4f + .6f * power) * (1 + hit),
            Screen = Seen((Calm(light) * .95f + night * .25f) * (.75f + .25f * power)),
            ScreenAccent = Seen(Vector3.Lerp(second, Vector3.One, .35f)),
            ScreenStrength = (.33f + .6f * power + .5f * hit) * (1 - .7f * breath),
            Beat = pulse,
            SideCalm = new(.12f),
            Gain = Vector3.One,
            Vignette = .42f,
        }).Publish();
        // White stays in it: it parts him from the stage.
        var edge = Vector3.Lerp(Vector3.Lerp(second, Moonlight, .45f), Vector3.One, .2f) * (.95f + .35f * power * pulse);
        if (CharacterLightingView.HasInstance) CharacterLightingView.Instance.Light.RimLightColor = Seen(edge);
    }

    protected override void OnDisabled() => StageLooks.GiveBack();

    /// <summary>The arch stands right behind him: in yellow or white it would outshine him, so bright colours are turned down there.</summary>
    static Vector3 Calm(Vector3 light) => light * Math.Min(1, .42f / Math.Max(Vector3.Dot(light, new(.2126f, .7152f, .0722f)), .01f));

    internal static Vector3 Read(ColorObject color) => color.GetLinearColor() is var light ? new(light.R, light.G, light.B) : default;

    /// <summary>Light as it is seen on screen.</summary>
    internal static Color Seen(Vector3 light) => new Color(light.X, light.Y, light.Z).ToGamma();
}
