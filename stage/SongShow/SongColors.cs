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
    static readonly PropertyId Fog = "_FogColor", StageLight = "_StageLight", StageShade = "_StageShade", Track = "_TrackColor", TrackShade = "_TrackShade",
        Grass = "_GrassColor", FloorLight = "_FloorLight", Pool = "_PoolColor", PoolRadius = "_PoolRadius", Screen = "_ScreenColor", ScreenAccent = "_ScreenAccent",
        ScreenStrength = "_ScreenStrength", Lamps = "_LampLight", People = "_PeopleColor", Aura = "_AuraColor", ShowLight = "_ShowColor", SecondLight = "_SecondColor",
        BeamStrength = "_BeamStrength", Beat = "_Beat", Sky = "_SkyTint", CrowdMood = "_CrowdMood", SideCalm = "_SideCalm", LaneLight = "_LaneLight", PlayStrength = "_PlayStrength", Gain = "_StageGain", Vignette = "_Vignette";

    static readonly Vector3 Moonlight = new(.55f, .75f, 1);

    [Authored] ColorObject _light = null!, _second = null!, _night = null!;
    /// <summary>Their lightness counts: how much light there is, a flash that fades, and how far the stage holds its breath.</summary>
    [Authored] ColorObject _power = null!, _hit = null!, _breath = null!;

    protected override void OnLateUpdate()
    {
        Vector3 light = Read(_light), second = Read(_second), night = Read(_night);
        float breath = _breath.GetGammaColorMultiplier(), hit = _hit.GetGammaColorMultiplier();
        float power = _power.GetGammaColorMultiplier() * (1 - .92f * breath), dim = (1 - .55f * breath) * (.72f + .28f * power);

        Set(Fog, night * (.40f + .20f * power) + light * (.035f * power) + second * (.12f * hit));
        Set(StageLight, night * (1.1f * dim) + light * .05f);
        Set(StageShade, night * (.3f * dim));
        // A trace of blue-green keeps the ground from turning black.
        Set(Track, night * 1.15f + new Vector3(.006f, .02f, .05f));
        Set(TrackShade, night * .95f + new Vector3(.004f, .014f, .035f));
        Set(Grass, night * .55f + new Vector3(.004f, .02f, .02f));
        Set(FloorLight, new Vector3(.24f * dim) + night * .3f + light * (.25f * hit));
        Set(Pool, new(.74f, .76f, .84f));
        Set(Screen, (Calm(light) * .95f + night * .25f) * (.75f + .25f * power));
        Set(ScreenAccent, Vector3.Lerp(second, Vector3.One, .35f));
        Set(Lamps, Vector3.Lerp(second, Vector3.One, .25f) * (.5f + .5f * power));
        Set(People, night * .30f + light * .012f);
        Set(Aura, (night * 1.25f + light * .05f) * (1 - .5f * breath) + light * (.35f * hit));
        Set(Sky, night);
        Set(LaneLight, Vector3.Lerp(second, Vector3.One, .15f) * power);
        float pulse = StageShow.Instance.Pulse * (1 - breath);
        var values = Shader.Globals;
        values.Set(Beat, pulse);
        values.Set(ShowLight, _light.GetGammaColor());
        values.Set(SecondLight, _second.GetGammaColor());
        values.Set(PoolRadius, 2.1f);
        values.Set(ScreenStrength, (.33f + .6f * power + .5f * hit) * (1 - .7f * breath));
        values.Set(BeamStrength, .5f * power + .45f * hit);
        values.Set(PlayStrength, (.4f + .6f * power) * (1 + hit));
        values.Set(CrowdMood, new Vector3(breath, hit, power));
        values.Set(SideCalm, new Vector2(.12f));
        values.Set(Gain, Vector3.One);
        values.Set(Vignette, .42f);
        // White stays in it: it parts him from the stage.
        var edge = Vector3.Lerp(Vector3.Lerp(second, Moonlight, .45f), Vector3.One, .2f) * (.95f + .35f * power * pulse);
        if (CharacterLightingView.HasInstance) CharacterLightingView.Instance.Light.RimLightColor = new Color(edge.X, edge.Y, edge.Z).ToGamma();
    }

    /// <summary>The arch stands right behind him: in yellow or white it would outshine him, so bright colours are turned down there.</summary>
    static Vector3 Calm(Vector3 light) => light * Math.Min(1, .42f / Math.Max(Vector3.Dot(light, new(.2126f, .7152f, .0722f)), .01f));

    internal static Vector3 Read(ColorObject color) => color.GetLinearColor() is var light ? new(light.R, light.G, light.B) : default;

    internal static void Set(PropertyId id, Vector3 light) => Shader.Globals.Set(id, new Vector4(light, 1));
}
