using SkiaSharp;

namespace Content.Stage.Crowd;

enum Hair { Short, Bob, Long, Tails, Bun, Spikes, Curls }

enum Wear { None, Cap, Band, Towel, Ears, Glasses, Beanie }

enum Held { None, Sign, Towel, Fan }

/// <summary>A figure of the crowd. A new one is one line in <see cref="All"/>.</summary>
/// <param name="Wide">Share of the usual width.</param>
/// <param name="Tall">Metres above the usual height.</param>
sealed record Spectator(Hair Hair, Wear Wear = Wear.None, Held Held = Held.None, float Wide = 1, float Tall = 0, bool HasSleeves = false)
{
    public static readonly Spectator[] All =
    [
        new(Hair.Short, Wear.Band), new(Hair.Tails, Held: Held.Fan, Tall: -.06f), new(Hair.Spikes, Wear.Towel, Wide: 1.08f, Tall: .03f),
        new(Hair.Bob, Wear.Glasses, Tall: -.03f, HasSleeves: true), new(Hair.Short, Wear.Cap, Held.Towel, 1.12f, .04f), new(Hair.Long, Wear.Ears, Tall: -.04f),
        new(Hair.Curls, Wide: 1.05f), new(Hair.Bun, Wear.Towel, Tall: -.02f), new(Hair.Bob, Wear.Beanie, Held.Sign, HasSleeves: true),
        new(Hair.Spikes, Wear.Glasses, Tall: .05f, HasSleeves: true), new(Hair.Long, Wear.Band, Held.Towel), new(Hair.Tails, Wear.Cap, Tall: -.08f),
    ];
}

/// <summary>How spectators may stand, in the order that the crowd's shader knows. Metres from the middle and from the feet.</summary>
/// <param name="Right">Elbow and hand of the arm on the viewer's right.</param>
/// <param name="Low">How far he bends his knees.</param>
/// <param name="Aside">Where his head is.</param>
sealed record Stance(string Name, (SKPoint Elbow, SKPoint Hand) Right, (SKPoint Elbow, SKPoint Hand) Left, float Low, float Aside)
{
    public static readonly Stance[] All =
    [
        new("rest", (new(.27f, .56f), new(.17f, .72f)), (new(-.25f, .55f), new(-.20f, .32f)), 0, 0),
        new("bounce", (new(.31f, .60f), new(.24f, .84f)), (new(-.31f, .60f), new(-.24f, .84f)), .06f, .01f),
        new("clap", (new(.32f, 1.03f), new(.045f, 1.37f)), (new(-.32f, 1.03f), new(-.045f, 1.37f)), 0, 0),
        new("wave", (new(.31f, 1), new(.33f, 1.33f)), (new(-.26f, .55f), new(-.19f, .34f)), .01f, -.03f),
        new("up", (new(.31f, 1.02f), new(.37f, 1.36f)), (new(-.31f, 1.02f), new(-.37f, 1.36f)), -.02f, 0),
        new("turn", (new(.27f, .56f), new(.17f, .70f)), (new(-.24f, .56f), new(-.12f, .66f)), .01f, .035f),
    ];

    public bool IsTurned => Name == "turn";

    public bool IsHappy => Name is "clap" or "wave" or "up";

    /// <summary>Hair and bands fly.</summary>
    public bool IsLively => Name is "bounce" or "up";
}
