using DALU2.Live.ColorV2;

namespace DALU2.Live;

/// <summary>After the work the stage breathes in a song's colours: arch, haze, and a ring on the floor that grows to breathe in and shrinks to breathe out.</summary>
[Runs(Late = LateOrder.ColorMerges)]
public sealed class EveningLight : Component
{
    static readonly PropertyId Beat = "_Beat", Screen = "_ScreenColor", ScreenAccent = "_ScreenAccent", ScreenStrength = "_ScreenStrength", Fog = "_FogColor",
        SunHaze = "_SunHaze", Ring = "_BreathingRing", Gain = "_StageGain", SideCalm = "_SideCalm", Sky = "_SkyTint";

    static readonly Vector3 Lilac = new(.27f, .33f, .87f);

    [Authored] ColorObject _light = null!, _second = null!, _haze = null!;
    /// <summary>Its lightness counts: 0 is breathed out, 1 is breathed in.</summary>
    [Authored] ColorObject _breath = null!;

    protected override void OnLateUpdate()
    {
        Vector3 light = SongColors.Read(_light), second = SongColors.Read(_second);
        float breath = _breath.GetGammaColorMultiplier();
        var values = Shader.Globals;
        // The arch swells as slowly as he breathes, not with the beat.
        values.Set(Beat, breath);
        values.Set(ScreenStrength, .30f + .35f * breath);
        SongColors.Set(Screen, Vector3.Lerp(light, Lilac, .45f));
        SongColors.Set(ScreenAccent, second);
        var haze = SongColors.Read(_haze);
        SongColors.Set(Fog, haze);
        values.Set(Sky, new Vector4(haze * .1f, .6f));
        SongColors.Set(SunHaze, light * (.34f + .10f * breath));
        values.Set(Ring, new Vector4(Vector3.Lerp(second, Vector3.One, .3f) * (.45f + .3f * breath), 1.1f + breath));
        values.Set(Gain, new Vector3(.86f, .80f, .84f));
        values.Set(SideCalm, new Vector2(.3f));
    }
}
