using System.Runtime.Intrinsics;
using static System.MathF;

namespace Content.Music;

/// <summary>"Hey!": a dozen friends at the edge of the stage.</summary>
public sealed record Shout : Drum
{
    protected override void Strike(float[] to, Tone note)
    {
        for (int friend = 0; friend < 12; friend++)
        {
            var mouth = new Mouth("ei");
            float pitch = note.Noise.Between(150, 330), level = note.Noise.Between(.5f, 1), turn = 0;
            float length = note.Noise.Between(.15f, .21f) * Tone.Rate;
            int start = (int)note.Noise.Between(0, 700), breath = (int)note.Noise.Between(600, 1100);
            for (int i = 0; i < length && start + i < to.Length; i++)
            {
                if (i % 16 == 0) mouth.Move(i / (float)Tone.Rate);
                float share = i / length;
                turn = (turn + pitch * (1.12f - .3f * share) / Tone.Rate) % 1;
                bool aspirated = i < breath;
                float throat = (2 * turn - 1) * (aspirated ? .25f * i / breath : 1) + note.Noise.Next() * (aspirated ? .5f : .12f);
                to[start + i] += mouth.Shape(Vector256.Create(throat))[0] * level * Min(1, i / 300f) * Min(1, (1 - share) * 5);
            }
        }
    }
}
