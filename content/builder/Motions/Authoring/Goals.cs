namespace Content.Motions;

/// <summary>A direction written in words: the local part turns with the body, the world part does not.</summary>
record struct Direction(Vector3 Local, Vector3 World)
{
    public readonly Vector3 In(Quaternion body) => Vector3.Normalize(Vector3.Transform(Local, body) + World);

    public readonly Direction Mirrored => new(Mirror.X(Local), Mirror.X(World));
}

enum LegContact { Foot, Knee, None }

/// <summary>Foot: place of the ball of the foot and its height. Knee: place of the knee. None: directions of thigh and shin.</summary>
sealed record LegGoal(LegContact Contact)
{
    public Vector3 Place { get; init; }
    public float Turn { get; init; }
    public float Height { get; init; }
    /// <summary>0 is a foot at a right angle to the shin, 90 a stretched one.</summary>
    public float Point { get; init; } = 25;
    public Direction Thigh { get; init; }
    public Direction Shin { get; init; }

    public bool CarriesWeight => Contact == LegContact.Foot && Height < .01f;
}

enum ArmContact { None, Body, Hand, Forearm, Swing }

/// <summary>None: directions. Body: a place on the body. Hand and Forearm: a place on the floor. Swing: against the legs.</summary>
sealed record ArmGoal(ArmContact Contact)
{
    public Vector3 Place { get; init; }
    public string Anchor { get; init; } = "";
    public Direction Upper { get; init; }
    public Direction Lower { get; init; }
    public Direction? Palm { get; init; }
    public float SwingAngle { get; init; }
    public float SwingElbow { get; init; }
}

/// <summary>What the face does at a key.</summary>
/// <param name="Mood">The name of an expression; empty for a blank face.</param>
/// <param name="Strength">0 to 1.</param>
/// <param name="Lids">How far the eyes are closed on purpose, 0 to 1.</param>
/// <param name="Tears">0 to 1: from about a half on they run.</param>
/// <param name="Dull">0 to 1: eyes lose their lights when he is very tired.</param>
/// <param name="Tail">How firmly his left hand has the tail of his hair, 0 to 1.</param>
/// <param name="Gaze">Degrees to the right and up; null looks at the player.</param>
sealed record Face(
    string Mood = "idle", float Strength = 1, float Lids = 0, float Blush = 0,
    float Tears = 0, float Dull = 0, float Tail = 0, Vector2? Gaze = null);
