namespace Content.Motions;

/// <summary>How one instructor says what all say. It colours gestures while they are read; an exercise is done right or wrong.</summary>
/// <param name="Energy">Size of gestures, wind-up and swing.</param>
/// <param name="Width">The room he takes.</param>
/// <param name="Tempo">Speed of gestures.</param>
/// <param name="Asymmetry">Which leg he likes to stand on, -1 left, 1 right.</param>
/// <param name="Sleeves">Metres by which thick sleeves keep his folded arms off his chest; otherwise they would sink into the jacket.</param>
sealed record Temperament(float Energy = 1, float Width = 1, float Tempo = 1, float Asymmetry = 0, float Sleeves = 0)
{
    public float Express(Channel channel, float value) => channel switch
    {
        Channel.Lean or Channel.Bend or Channel.Side or Channel.Twist or Channel.Nod or Channel.Look or Channel.Tilt or Channel.Shrug
            => value * Energy,
        Channel.Weight => Math.Clamp(value + Asymmetry, -1, 1),
        _ => value,
    };

    public LegGoal Express(LegGoal leg) => leg with { Place = Wider(leg.Place) };

    public ArmGoal Express(ArmGoal arm) => arm.Anchor == "fold"
        ? arm with { Place = arm.Place + new Vector3(0, 0, Sleeves) } : arm with { Upper = Wider(arm.Upper), Lower = Wider(arm.Lower) };

    Direction Wider(Direction d) => new(Wider(d.Local), Wider(d.World));

    Vector3 Wider(Vector3 v) => v with { X = v.X * Width };
}
