/*
 * Turns a few proportions into locks on a HairBuilder. AddTo is the way in: it lays the cap, then
 * the nape, two rows of clumps, the tufts near the crown, the sides and last the fringe. Each lock
 * pairs a strand shape with a fall, which runs from an azimuth and polar angle at the root to an
 * azimuth and height at the tip. The record only holds settings; what is made goes into the
 * builder.
 */
using static Content.Cast.Sdf;

namespace Content.Cast;

/// <summary>The cut that most heads share: rows of locks from the crown, sides that leave the ears free, and a fringe.</summary>
sealed record LayeredCut
{
    /// <summary>Direction of the parting in degrees.</summary>
    public float Part { get; init; } = -20;
    /// <summary>
    /// The ends are heights, not lengths: a smaller number lets the hair hang lower.
    /// </summary>
    public float NapeEnd { get; init; } = 3.2f;
    public float MiddleEnd { get; init; } = 6.8f;
    public float TopEnd { get; init; } = 11;
    public float SideEnd { get; init; } = 4.9f;
    public float Forehead { get; init; } = 18;
    public float Flick { get; init; } = 1;
    /// <summary>
    /// Scales root lift and most bulges; the nape and the first side lock ignore it and stay close
    /// to the head.
    /// </summary>
    public float Lift { get; init; } = 1;
    public float FringeBulge { get; init; } = 1.25f;
    /// <summary>How far fringe locks run along the parting before they turn down.</summary>
    public float Fan { get; init; } = .85f;
    /// <summary>
    /// Widens the scatter of rows, nape tips and fringe heights; tufts and sides keep a fixed
    /// scatter.
    /// </summary>
    public float Untidy { get; init; } = 1;
    public float Taper { get; init; } = 1.45f;
    public int Tufts { get; init; } = 3;
    /// <summary>One lock each: where it ends, how low, how wide, how bent.</summary>
    public (float Azimuth, float Height, float Width, float Bend)[] Fringe { get; init; } = [];

    public void AddTo(HairBuilder hair)
    {
        // The first limit stays 2 above the nape tips but not under 4.2: a NapeEnd of 3.2 gives
        // 5.2.
        hair.Cap(HairBuilder.Hairline(MathF.Max(4.2f, NapeEnd + 2), Forehead), .75f, Paint.HairDeep, Paint.Hair);
        AddNape(hair);
        // AddRow multiplies its lift by Lift but takes the bulge as it is, so the bulge must be
        // scaled here.
        AddRow(hair, 10, 20, 16, .28f, MiddleEnd, 2, 2.9f, .7f, .8f * Lift, 2.2f, 1.5f);
        AddRow(hair, 11, 23, 24, .06f, TopEnd, 2.8f, 3.2f, .9f, Lift, 3.2f, 1.2f);
        for (int i = 0; i < Tufts; i++)
        {
            // Three tufts start from 110, 160 and 210 degrees, before the scatter; each then
            // sweeps 50 degrees around the crown.
            float azimuth = 110 + i * 150f / Tufts + hair.Jitter(14);
            hair.Lock(new(1.25f, .7f) { Steps = 8 }, new(azimuth - 30, .03f, azimuth + 20, 19.9f - .2f * i + hair.Jitter(.8f))
            {
                RootLift = 1.2f * Lift, Bulge = 1.5f * Lift, TipLift = 2.6f + Flick * .8f + hair.Jitter(.5f), Bend = hair.Jitter(10),
                Clearance = .8f,
            });
        }
        AddSides(hair);
        AddFringe(hair);
    }

    void AddNape(HairBuilder hair)
    {
        for (int i = 0; i < 9; i++)
        {
            // Nine locks cover 104 to 256 degrees. The middle one hangs lowest, and the outermost
            // end 1.8 higher.
            float azimuth = 180 + (i - 4) * 19;
            hair.Lock(new(2.4f, .8f) { Paint = Paint.HairDeep, Steps = 8, Taper = Taper },
                new(azimuth + 10, .75f, azimuth + hair.Jitter(5), NapeEnd + MathF.Abs(i - 4) * .45f + hair.Jitter(.6f * Untidy))
                {
                    RootLift = .5f, Bulge = .5f, TipLift = .1f + hair.Jitter(.3f) + Flick * .2f, Bend = hair.Jitter(8), Clearance = .3f,
                });
        }
    }

    /// <summary>Long and short clumps alternate; equal ones would look like a pine cone.</summary>
    void AddRow(HairBuilder hair, int count, float spacing, float turn, float polar, float end, float shorter, float width,
        float lift, float bulge, float flick, float sidesShorter)
    {
        for (int i = 0; i < count; i++)
        {
            // Centred on the back of the head: 10 clumps 20 degrees apart reach from 90 to 270.
            float place = i - (count - 1) / 2f, azimuth = 180 + place * spacing;
            // With an odd count the odd places are long, so the middle clump is long and both ends
            // are short.
            bool isLong = (i & 1) == count % 2;
            // Adding height shortens a clump. The limit of 3.8 picks one clump at each end of a
            // row of 10, and two of a row of 11.
            float tip = end + (isLong ? 0 : shorter) + hair.Jitter(Untidy) + (MathF.Abs(place) > 3.8f ? sidesShorter : 0);
            hair.Clump(new(isLong ? width : width * .79f, 1) { Taper = Taper }, new(azimuth + turn, polar, azimuth + hair.Jitter(6), tip)
            {
                RootLift = (isLong ? lift : lift * 1.43f) * Lift, Bulge = bulge, TipLift = Flick * flick + hair.Jitter(.8f * Untidy),
                Bend = hair.Jitter(15 * Untidy), Clearance = .6f,
            });
        }
    }

    void AddSides(HairBuilder hair)
    {
        // Azimuth and bend change sign with the side, while the scatter is drawn anew, so the
        // sides are not exact mirror images.
        foreach (int s in (int[])[1, -1])
        {
            hair.Lock(new(1.45f, .7f), new(s * 55, .5f, s * 80, SideEnd + hair.Jitter(.5f))
                { RootLift = .9f, Bulge = .5f, TipLift = .15f, Bend = s * -6, Clearance = .3f });
            hair.Lock(new(2.5f, .9f), new(s * 50, .35f, s * 100, MathF.Min(10, SideEnd + 5) + hair.Jitter(.4f))
                { RootLift = 1.1f * Lift, Bulge = .9f, TipLift = Flick, Bend = s * -4 });
            hair.Lock(new(2.1f, .9f), new(s * 40, .25f, s * 74, SideEnd + 3.4f + hair.Jitter(.4f))
                { RootLift = 1.2f * Lift, Bulge = 1.1f * Lift, TipLift = .7f * Flick, Bend = s * -8 });
        }
    }

    void AddFringe(HairBuilder hair)
    {
        for (int i = 0; i < Fringe.Length; i++)
        {
            var (azimuth, height, width, bend) = Fringe[i];
            // Roots gather near the parting: with Part -20 and a tip at 30 degrees, the root sits
            // at -9, or at -5 if Fan is above 1.
            var fall = new HairBuilder.Fall(Part + (azimuth - Part) * (Fan > 1 ? .30f : .22f), .30f, azimuth, height + hair.Jitter(.3f * Untidy))
            {
                RootLift = 1.15f * Lift, Bulge = FringeBulge * Lift, TipLift = .75f, Bend = bend, Clearance = .5f, TurnPower = Fan,
            };
            hair.Lock(new(width * 1.12f, .85f + .1f * (i & 1)) { Root = .6f, Steps = 12, Taper = Taper }, fall);
            if (width <= 1.8f) continue;
            int side = (i & 1) * 2 - 1;
            // A thin strand over the broad lock keeps its root azimuth, bend and turn, but ends
            // about 5 degrees aside and 1.6 higher, and stands further off so that it does not
            // sink in.
            hair.Lock(new(.6f, .32f) { Root = .3f, Twist = 0, Steps = 12 }, fall with
            {
                FromPolar = .5f, ToAzimuth = azimuth + side * 5 + hair.Jitter(1.5f), TipHeight = height + 1.6f + hair.Jitter(.6f * Untidy),
                RootLift = 1.85f * Lift, Bulge = FringeBulge * Lift + .25f, TipLift = 1.3f, Clearance = 1.1f,
            });
        }
    }
}
