using System.Runtime.Intrinsics;

namespace Content.Music;

/// <summary>Four resonances of a tenor's mouth that glide from one vowel to the next.</summary>
public sealed class Mouth(string vowels)
{
    // Hertz and level of the first four formants
    static readonly Dictionary<char, (float Hertz, float Level)[]> Vowels = new()
    {
        ['a'] = [(690, 1f), (1080, 1.3f), (2650, .9f), (3250, .6f)],
        ['e'] = [(430, .8f), (1700, .34f), (2600, .34f), (3250, .25f)],
        ['i'] = [(290, .9f), (2050, .25f), (2800, .30f), (3400, .22f)],
        ['o'] = [(430, .8f), (830, .50f), (2600, .26f), (3100, .20f)],
        ['u'] = [(340, .9f), (640, .32f), (2500, .14f), (3000, .10f)],
    };

    const float GlideStart = .03f, GlideSeconds = .11f;

    // Lanes: left and right of the first formant, of the second …
    SweptFilter filter;
    Vector256<float> level;

    public void Move(float seconds)
    {
        if (seconds > GlideStart + GlideSeconds + .01f) return;                      // the vowel is reached, nothing moves any more
        float share = Math.Clamp((seconds - GlideStart) / GlideSeconds, 0, 1);
        for (int i = 0; i < 4; i++)
        {
            var (from, to) = (Vowels[vowels[0]][i], Vowels[vowels[^1]][i]);
            for (int lane = 2 * i; lane < 2 * i + 2; lane++)
            {
                filter.Tune(lane, from.Hertz + (to.Hertz - from.Hertz) * share, 5 + i);
                level = level.WithElement(lane, 2.2f * (from.Level + (to.Level - from.Level) * share));
            }
        }
    }

    /// <param name="pair">Left and right in turn, four times over; so is the result, whose first two lanes count.</param>
    public Vector256<float> Shape(Vector256<float> pair)
    {
        var rung = filter.BandPass(pair) * level;
        var half = rung.GetLower() + rung.GetUpper();
        half += Vector128.Shuffle(half, Vector128.Create(2, 3, 0, 1));
        return Vector256.Create(half) + pair * .16f;                                // some of the throat, or it sounds like a telephone
    }
}
