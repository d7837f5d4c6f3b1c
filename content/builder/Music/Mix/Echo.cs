namespace Content.Music;

/// <summary>Repeats that jump from side to side and lose bass and treble.</summary>
public static class Echo
{
    public static void Run(Stereo sound, double seconds, float feedback)
    {
        int length = (int)(seconds * Tone.Rate), at = 0;
        float[] left = new float[length], right = new float[length];
        float lowL = 0, lowR = 0, bassL = 0, bassR = 0;
        for (int i = 0; i < sound.Length; i++)
        {
            lowL += .35f * (left[at] - lowL);
            lowR += .35f * (right[at] - lowR);
            bassL += .03f * (lowL - bassL);
            bassR += .03f * (lowR - bassR);
            float l = lowL - bassL, r = lowR - bassR;
            left[at] = (sound.Left[i] + sound.Right[i]) * .5f + r * feedback;
            right[at] = l * .95f;
            if (++at == length) at = 0;
            sound.Left[i] = l;
            sound.Right[i] = r;
        }
    }
}
