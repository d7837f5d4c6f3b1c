namespace Content.Cast;

/// <summary>What any instructor's face does. Each of them becomes a blend shape of the same name.</summary>
sealed record Expression
{
    /// <summary>1 = closed.</summary>
    public float Blink { get; init; }
    /// <summary>Closed lids bow upwards when he is happy (1), downwards when he strains (below 0).</summary>
    public float LidArc { get; init; }
    public float Wide { get; init; }
    public float Squint { get; init; }
    public float Iris { get; init; } = 1;
    /// <summary>Only his left eye follows.</summary>
    public bool Wink { get; init; }

    public float BrowUp { get; init; }
    /// <summary>How much higher his left brow is.</summary>
    public float BrowWry { get; init; }
    /// <summary>Inner ends down: anger, will power. Below 0: up, worry.</summary>
    public float BrowFrown { get; init; }
    public float BrowPinch { get; init; }

    /// <summary>Centimetres, as all sizes of the mouth.</summary>
    public float MouthWidth { get; init; } = 3.1f;
    public float MouthOpen { get; init; }
    public float MouthRound { get; init; }
    /// <summary>How far the corners are lifted; Skew lifts only his left one.</summary>
    public float MouthCurve { get; init; } = .26f;
    public float MouthDrop { get; init; }
    public float Skew { get; init; }
    public float Teeth { get; init; }
    public float LowerTeeth { get; init; }
    public float Tongue { get; init; }

    public float Jaw { get; init; }
    public float Cheeks { get; init; }

    public static readonly Expression Neutral = new();

    public static readonly IReadOnlyList<(string Name, Expression Face)> All =
    [
        ("closed", new() { MouthWidth = 2.9f, MouthCurve = .2f }),
        ("a", new() { MouthWidth = 2.9f, MouthOpen = 2.3f, MouthRound = .35f, MouthDrop = .35f, Teeth = .42f, Tongue = .8f, Jaw = 1 }),
        ("i", new() { MouthWidth = 3.5f, MouthOpen = .85f, MouthRound = .1f, Teeth = .40f, Tongue = .1f, Jaw = .15f }),
        ("u", new() { MouthWidth = 1.45f, MouthOpen = .95f, MouthRound = 1, MouthCurve = 0, Tongue = .2f, Jaw = .25f }),
        ("e", new() { MouthWidth = 3.1f, MouthOpen = 1.35f, MouthRound = .2f, MouthDrop = .1f, Teeth = .42f, Tongue = .5f, Jaw = .45f }),
        ("o", new() { MouthWidth = 2.1f, MouthOpen = 2.1f, MouthRound = 1, MouthCurve = 0, MouthDrop = .25f, Tongue = .6f, Jaw = .8f }),
        ("blink", new() { Blink = 1 }),
        ("wink", new() { Blink = 1, LidArc = .6f, Wink = true, MouthWidth = 3.4f, MouthCurve = .4f, Skew = .2f, Cheeks = .4f }),
        ("idle", new() { Squint = .12f, BrowUp = .12f, MouthWidth = 2.9f, MouthCurve = .36f, Cheeks = .2f }),
        ("smile", new()
        {
            MouthWidth = 3.7f, MouthOpen = 1.25f, MouthRound = .05f, MouthCurve = .42f, Teeth = .5f, Tongue = .3f, Jaw = .25f,
            Cheeks = .8f, Squint = .25f, BrowUp = .2f,
        }),
        ("glad", new()
        {
            Blink = 1, LidArc = 1, BrowUp = .55f, MouthWidth = 3.8f, MouthOpen = 2.0f, MouthRound = .1f, MouthCurve = .40f,
            MouthDrop = .1f, Teeth = .5f, Tongue = .8f, Cheeks = 1, Jaw = .7f,
        }),
        ("guts", new()
        {
            Squint = .35f, BrowFrown = .95f, BrowPinch = .5f, BrowUp = -.25f,
            MouthWidth = 3.6f, MouthOpen = .95f, MouthCurve = .34f, Skew = .38f, Teeth = .75f, Cheeks = .4f, Jaw = .1f,
        }),
        ("effort", new()
        {
            Blink = 1, LidArc = -.45f, BrowFrown = 1, BrowPinch = .7f, BrowUp = -.35f,
            MouthWidth = 3.3f, MouthOpen = .95f, MouthCurve = -.12f, Teeth = .5f, LowerTeeth = .5f, Cheeks = .6f,
        }),
        ("surprise", new()
        {
            Wide = 1.25f, Iris = .84f, BrowUp = 1, MouthWidth = 1.8f, MouthOpen = 1.7f, MouthRound = 1, MouthCurve = 0,
            MouthDrop = .2f, Tongue = .4f, Jaw = .7f,
        }),
        ("troubled", new()
        {
            Squint = .1f, BrowFrown = -.75f, BrowPinch = .5f, BrowUp = .1f, MouthWidth = 2.3f, MouthCurve = -.16f, MouthDrop = .05f,
        }),
        ("moved", new()
        {
            Squint = .3f, BrowFrown = -1.05f, BrowPinch = .35f, BrowUp = .2f, MouthWidth = 3.2f, MouthCurve = .44f, Cheeks = .55f,
        }),
        ("wry", new() { BrowWry = 1 }),
    ];

    public static Expression Named(string name) => All.First(e => e.Name == name).Face;
}
