using DALU2.Live;
using DALU2.Live.CameraShot;
using DALU2.Live.Character;

namespace Content.Shows;

/// <summary>How a dance is filmed: shots of two or four bars, each a slow flight past the performers that it frames.</summary>
/// <param name="bodyOf">Where a part of a performer's body is at a second of the song, all having the usual size.</param>
sealed class DanceFilm(int people, AssetPack pack, string folder, Func<int, double, CharacterBodyType, Vector3> bodyOf)
{
    static readonly CharacterBodyType[] Noted = [CharacterBodyType.Hip, CharacterBodyType.Head];

    /// <param name="From">Metres from the framed performers.</param>
    /// <param name="LookAt">The height of the picture's middle.</param>
    /// <param name="Lens">Degrees from top to bottom.</param>
    readonly record struct Flight(Vector3 From, Vector3 To, float LookAt, float Lens)
    {
        /// <summary>Where it looks at first, or in the end; none for the framed performers.</summary>
        public Vector3? FirstAim { get; init; }

        public Vector3? LastAim { get; init; }

        /// <param name="away">Stretches it, or leads it along the other side.</param>
        public CameraWay Past(Vector3 middle, Vector3 away)
        {
            var seen = middle with { Y = LookAt };
            return new(middle + From * away, middle + To * away, FirstAim ?? seen, LastAim ?? seen, Lens);
        }
    }

    /// <summary>Places in a flight; in between it goes straight on.</summary>
    const int Steps = 24;

    static readonly Flight[] Groups =
    [
        new(new(-1.3f, 1.05f, 5.4f), new(1.2f, 1.15f, 5.2f), 1.02f, 31), new(new(.3f, 3.4f, 6.2f), new(0, 1.5f, 5.1f), 1, 32),
        new(new(-1.1f, .4f, 4.9f), new(-.4f, .45f, 4.6f), 1.12f, 36), new(new(2.7f, 1.25f, 5), new(1.7f, 1.2f, 4.9f), 1, 33),
        new(new(.4f, 1.2f, 6.4f), new(.1f, 1.15f, 4.8f), 1.02f, 33),
    ];

    static readonly Flight[] Portraits =
    [
        new(new(.45f, 1.45f, 2.4f), new(.15f, 1.42f, 2.1f), 1.41f, 26), new(new(-.6f, 1.1f, 2.8f), new(-.15f, 1.25f, 2.4f), 1.33f, 27),
        new(new(.9f, .7f, 2.8f), new(.35f, .85f, 2.6f), 1.32f, 28),
    ];

    /// <summary>Of a single performer: there is room for what he swings.</summary>
    static readonly Flight[] Solos =
    [
        new(new(1.2f, 1.1f, 3.6f), new(.5f, 1.2f, 3.1f), 1.42f, 33), new(new(-.5f, 1.5f, 2.6f), new(.1f, 1.5f, 2.2f), 1.5f, 31),
        new(new(-1.6f, .5f, 3.1f), new(-.6f, .6f, 2.9f), 1.4f, 37),
    ];

    /// <summary>Metres to both sides of a performer.</summary>
    const float PassingSpan = .35f;

    /// <summary>From above their heads down to them.</summary>
    static readonly Flight Crane = new(new(.6f, 4.9f, 3.6f), new(0, 2.1f, 4.8f), .55f, 41);

    /// <summary>Over the stadium to them in the beginning, and away with the drones in the end.</summary>
    static readonly Flight Arrival = new(new(-6, 7.5f, 15), new(.3f, 1.15f, 5), 1.02f, 33) { FirstAim = new(0, 1.5f, -5) },
        Farewell = new(new(0, 1.1f, 4.9f), new(.8f, 2.6f, 9.5f), 1.05f, 34) { LastAim = new(0, 2.9f, -6) };

    /// <summary>
    /// How wide a picture may become, and how many metres its middle may lie beside the usual one and above it, lest the edge cuts anybody.
    /// </summary>
    static readonly float[] Widths = [1, 1.15f, 1.3f, 1.45f, .85f, .72f, .6f], Asides = [0, .15f, -.15f, .3f, -.3f, .5f, -.5f], Rises = [0, .2f];

    /// <summary>At so many moments a picture is judged.</summary>
    const int Looks = 9;

    readonly AnimationTrack way = new() { Name = "Camera" };
    readonly DofEffectTimelineTrack lenses = new() { Name = "Lens" };
    readonly CameraShotTimelineTrack shots = new() { Name = "Shots" };
    readonly List<Vector2> intervals = [];

    /// <summary>All performers.</summary>
    public void Gather(double start, double seconds, int variant) =>
        Shoot(start, seconds, Best(start, seconds, All, [PastAll(start, Groups[variant % Groups.Length])]), All);

    /// <summary>All performers from above.</summary>
    public void Descend(double start, double seconds) => Follow(start, seconds, Crane);

    /// <summary>From one end of them to the other, past every face.</summary>
    public void PassBy(double start, double seconds, bool isToRight)
    {
        Vector3[] row = [.. All.Select(i => FindMiddle([i], start)).OrderBy(place => place.X)];
        var right = Vector3.Normalize(row[^1] - row[0]);
        // It goes along a slanting row, and turns halfway towards it: so all are about equally near, and none is seen from the side.
        var before = Vector3.Normalize(Vector3.Cross(right, Vector3.UnitY) + Vector3.UnitZ) * 3 + new Vector3(0, 1.3f, 0);
        Vector3 left = row[0] - right * PassingSpan, end = row[^1] + right * PassingSpan, height = new(0, 1.32f, 0);
        var way = new CameraWay(left + before, end + before, row[0] + height, row[^1] + height, 33);
        Shoot(start, seconds, isToRight ? way : way with { From = way.To, To = way.From, FirstAim = way.LastAim, LastAim = way.FirstAim }, All);
    }

    public void Arrive(double start, double seconds) => Follow(start, seconds, Arrival);

    public void Leave(double start, double seconds) => Follow(start, seconds, Farewell);

    int[] All => [.. Enumerable.Range(0, people)];

    Vector3 FindMiddle(int[] framed, double time) =>
        framed.Aggregate(Vector3.Zero, (sum, i) => sum + bodyOf(i, time, CharacterBodyType.Hip) / framed.Length) with { Y = 0 };

    void Follow(double start, double seconds, Flight flight) => Shoot(start, seconds, PastAll(start, flight), All);

    /// <summary>More people need more room.</summary>
    CameraWay PastAll(double start, Flight flight) => flight.Past(FindMiddle(All, start), new(1, 1, .82f + .06f * people));

    /// <summary>One of them from near, with the stage blurred behind him.</summary>
    public void Portray(double start, double seconds, int who, int variant)
    {
        var middle = FindMiddle([who], start);
        if (people == 1)
        {
            Shoot(start, seconds, Solos[variant % Solos.Length].Past(middle, Vector3.One), [who]);
            return;
        }
        // Seen from the outside first, where the others don't stand before the face.
        float outside = middle.X < -.1f ? -1 : 1;
        var ways =
            from turn in Enumerable.Range(variant, Portraits.Length)
            from side in (float[])[outside, -outside]
            select Portraits[turn % Portraits.Length].Past(middle, new(side, 1, 1));
        Shoot(start, seconds, Best(start, seconds, [who], ways), [who]);
    }

    /// <summary>The way and the frame that cut and hide the least. Of faultless ones it is the first, as it was meant.</summary>
    CameraWay Best(double start, double seconds, int[] framed, IEnumerable<CameraWay> ways)
    {
        Framing[] looks =
        [
            .. Enumerable.Range(0, Looks).Select(i => new Framing(people, framed, (who, part) => bodyOf(who, start + seconds * i / Looks, part))),
        ];
        return (
            from way in ways.Index()
            from width in Widths
            from aside in Asides
            from rise in Rises
            let framing = way.Item.Reframe(width, new(aside, rise, 0))
            orderby FaultsOf(framing, looks) + (MathF.Abs(1 - width) + rise) * .4f + MathF.Abs(aside) * .2f + way.Index * .03f
            select framing).First();
    }

    static float FaultsOf(CameraWay way, Framing[] looks) => looks.Select((look, i) =>
    {
        var (place, aim) = way.At(i / (float)looks.Length);
        return look.FaultsOf(place, aim, way.Lens);
    }).Average();

    void Shoot(double start, double seconds, CameraWay flight, int[] framed)
    {
        intervals.Add(new((float)Math.Round(start * 60), (float)Math.Round((start + seconds) * 60)));
        (Vector3 Place, Vector3 Aim)[] places = [.. Enumerable.Range(0, Steps + 1).Select(i => flight.At(i / (float)Steps))];
        string clip = $"{folder}/Camera/{intervals.Count}";
        pack.Add(clip, AssetType.Clip, new AnimationClip
        {
            Name = "Shot", Length = 1,
            Poses =
            [
                new("", Steps)
                {
                    Positions = [.. places.Select(moment => moment.Place)],
                    Rotations = [.. places.Select(moment => Turn.Look(moment.Aim - moment.Place))],
                },
            ],
            Values = [new("", "Camera.FieldOfView", Curve.Constant(0, 1, flight.Lens))],
        }.ToBytes());
        way.Play(start, seconds, clip, speed: 1 / seconds);
        var face = FindMiddle(framed, start) with { Y = flight.FirstAim.Y };
        lenses.AddExactly(start, seconds, Lens(framed.Length > 1 ? null : Vector3.Distance((flight.From + flight.To) / 2, face)));
        shots.AddExactly(start, seconds, new CameraShotTimelineClip { CameraShot = new() { CameraShotAngles = [Angle(start, 0), Angle(start + seconds, 1)] } });

        CameraShotAngle Angle(double time, int rate)
        {
            var angle = new CameraShotAngle
            {
                Frame = (int)Math.Round(time * 60), ClipRate = rate, CharacterIndices = [.. framed],
                BodyType = framed.Length > 1 ? CharacterBodyType.Hip : CharacterBodyType.Head, IsScaledByCharacter = framed.Length == 1,
            };
            for (int i = 0; i < people; i++)
                foreach (var noted in Noted) angle.CameraShotCharacterBodyData.SetCharacterBodyPosition(i, noted, bodyOf(i, time, noted));
            return angle;
        }
    }

    /// <param name="focus">Metres to what is sharp; none for everything.</param>
    static DofEffectTimelineClip Lens(float? focus) => new()
    {
        Setting = new()
        {
            IsBgEnabled = focus != null, OverrideFocusDistance = true, FocusDistance = focus ?? 1, FocusRange = .35f, FocusEdgeKnee = .8f, BgMultiplier = 2,
            MaxBlurSize = .012f,
        },
    };

    /// <summary>When each shot is seen.</summary>
    public FrameIntervalAsset ToList() => new(intervals);

    public TimelineAsset ToTimeline(double end, TimelineBranch.TypeEnum shown)
    {
        // The last shot lasts until something else is shown.
        foreach (var track in (Track[])[way, lenses, shots])
            if (track.Clips is [.., var last]) last.Duration = Math.Round(end - last.Start, 4);
        shots.TimelineBranchType = shown;
        // All performers stand where the dance wants them.
        var places = new CharacterPositionTimelineTrack { Name = "Places" };
        places.AddExactly(0, end, new CharacterPositionTimelineClip());
        return new([places, way, lenses, shots]);
    }
}
