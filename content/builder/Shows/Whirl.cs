using DALU2.Live;

namespace Content.Shows;

/// <summary>A spark that winds round the instructor every four bars: up, and the next time down again. Others trail behind it.</summary>
sealed class Whirl : ShowPart
{
    /// <summary>Beats from one to the next, and how long each takes.</summary>
    const int Round = 16, Flight = 4;
    const float Turns = 2.5f;
    const string Word = "whirl", Way = "Shows/Whirl";

    public override IEnumerable<string> OwnWords => [Word];

    public override IEnumerable<Track> Write(Show show)
    {
        var spark = new AnimationTrack { Name = "Whirl" };
        var trail = new ParticleSystemControlTrack { Name = "WhirlTrail", SnapTarget = "Whirl" };
        foreach (var cue in show.Cues.Where(cue => cue.Words[this] == Word))
        {
            spark.Play(cue.Start, cue.Seconds, Way, 0, 1 / show.Beat);
            trail.Add(cue.Start, cue.Seconds, new ParticleSystemControlClip
            {
                RateOverTime = 0, RateOverDistance = 42, ColorOverLifetime = new() { Alphas = [1, 0], AlphaTimes = [.3f, 1] },
            });
        }
        return spark.Clips.Count > 0 ? [spark, trail] : [];
    }

    public override void Ship(AssetPack pack)
    {
        const int Rate = 24;
        pack.Add(Way, AssetType.Clip, new AnimationClip
        {
            Name = Word, Length = 2 * Round, Loop = true,
            Poses = [new("", Rate) { Positions = [.. Enumerable.Range(0, 2 * Round * Rate + 1).Select(i => PlaceAt((float)i / Rate))] }],
        }.ToBytes());
    }

    /// <summary>In between it waits under the floor or above the picture.</summary>
    static Vector3 PlaceAt(float beat)
    {
        float share = Math.Clamp(beat % Round / Flight, 0, 1), up = beat < Round ? share : 1 - share;
        var (sin, cos) = MathF.SinCos(up * Turns * MathF.Tau);
        float radius = .95f - .4f * up;
        return new(sin * radius, 2.9f * up - .15f, cos * radius);
    }
}
