using static System.MathF;

namespace Content.Music;

/// <summary>Friends cheering: thirty-six noisy throats that glide upwards, and scattered claps.</summary>
public static class Crowd
{
    public static Stereo Cheer(double seconds)
    {
        var sound = new Stereo((int)(seconds * Tone.Rate) + 900);
        var noise = new Noise(7);
        for (int person = 0; person < 36; person++)
        {
            int start = (int)(noise.Between(0, .25f) * Tone.Rate), length = (int)(noise.Between(.55f, 1) * seconds * Tone.Rate) - start;
            float pitch = noise.Share() < .6f ? noise.Between(150, 240) : noise.Between(260, 400), pan = noise.Share(), turn = 0;
            SweptFilter open = new(), middle = new(), bright = new();
            open.Tune(noise.Between(620, 880), 6);
            middle.Tune(noise.Between(1150, 1650), 7);
            bright.Tune(2800, 5);
            for (int i = 0; i < length; i++)
            {
                float share = i / (float)length;
                turn = (turn + pitch * (1 + .35f * Sin(PI * Min(1, share * 1.6f))) / Tone.Rate) % 1;
                float throat = (2 * turn - 1) * .7f + noise.Next() * .45f;
                float voice = open.BandPass(throat) + .7f * middle.BandPass(throat) + .3f * bright.BandPass(throat);
                Put(start + i, voice * Min(1, i / 3000f) * (1 - share) * .2f, pan);
            }
        }
        for (int clap = 0; clap < seconds * 45; clap++)
        {
            int start = (int)(seconds * Pow(noise.Share(), 1.25f) * Tone.Rate);
            float pan = noise.Share(), level = noise.Between(.12f, .32f);
            var hands = new SweptFilter();
            hands.Tune(noise.Between(900, 1800), 1.4f);
            for (int i = 0; i < 900; i++) Put(start + i, hands.BandPass(noise.Next()) * Exp(-i / 160f) * level, pan);
        }
        return sound;

        void Put(int at, float sample, float pan)
        {
            if (at >= sound.Length) return;
            sound.Left[at] += sample * Cos(pan * PI / 2);
            sound.Right[at] += sample * Sin(pan * PI / 2);
        }
    }
}
