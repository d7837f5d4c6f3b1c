namespace Content.Motions;

/// <summary>
/// Start and end of an exercise need no text of their own: from standing along the route of its posture to the loop's first key, and from there
/// to where he rests.
/// </summary>
/// <param name="routes">Motions named "to_" or "from_" and a posture.</param>
sealed class Routes(IReadOnlyList<Motion> routes)
{
    /// <summary>A moment of stillness lets the weight move over one foot before the other one lifts.</summary>
    const float Gather = .2f;
    const float JustLanded = .1f;
    const float LastStep = .65f, WholeWay = 1, MostExtra = .7f, AroundHead = .5f;
    /// <summary>Two breaths.</summary>
    const float Waiting = 4;

    public Motion Start(Motion loop)
    {
        var first = loop.Keys[0];
        var route = routes.FirstOrDefault(m => m.Name == "to_" + first.Posture);
        // He begins with a look at the player.
        var stand = route?.Keys[0].At(0) ?? Postures.Make("stand");
        if (route == null) (stand[Channel.Look], stand.Face) = (first[Channel.Look], first.Face);
        List<Key> keys = [stand, .. route != null ? route.Keys.Select(k => k.At(k.Time + Gather)) : [stand.At(Gather)]];
        bool direct = route == null;
        if (first.Arms.Any(a => a.Anchor is "ears" or "nape" or "hairtie"))
        {
            // Hands reach the head from the side, not through the face.
            var opening = (direct ? first : keys[^1]).At(keys[^1].Time + AroundHead);
            for (int side = 0; side < 2; side++) opening.Arms[side] = Postures.Arm(side, "out+.35fwd+.1down/up+.5out+.35fwd");
            keys.Add(opening);
            direct = false;
        }
        // Wide stances need more time.
        float steps = first.Legs.Select((leg, side) => Vector3.Distance(leg.Place, stand.Legs[side].Place)).Sum();
        float arrival = keys[^1].Time + (direct ? WholeWay + MathF.Min(MostExtra, steps) : LastStep);
        // An instructor who has just landed when a repetition begins lands on the way to it, too.
        if (LandingOf(loop) is { } landing) keys.Add(landing.At(arrival - (loop.Period - landing.Time)));
        keys.Add(first.At(arrival));
        // A start ends on its last beat and fills whole ones.
        float rest = MathF.Ceiling(arrival - .05f) - arrival;
        foreach (var key in keys.Skip(1)) key.Time += rest;
        return Between(loop, keys);
    }

    /// <summary>On the shortest way to where he waits for the next exercise. He stays down when he is down.</summary>
    public Motion End(Motion loop)
    {
        var first = loop.Keys[0];
        List<Key> keys = [first.At(0), .. routes.First(m => m.Name == "from_" + first.Posture).Keys.Select(k => k.At(k.Time))];
        keys.Add(keys[^1].At(keys[^1].Time + Waiting));
        return Between(loop, keys) with { Rest = Waiting, Landed = LandingOf(loop) is { } landing ? (loop.Period - landing.Time, landing.Hop) : null };
    }

    /// <summary>The end of a jump from which he still gives way when the next repetition begins.</summary>
    static Key? LandingOf(Motion loop) => loop.Keys[^1] is { Hop: > 0 } last && loop.Period - last.Time < JustLanded ? last : null;

    static Motion Between(Motion loop, List<Key> keys)
    {
        foreach (var key in keys)
        {
            key.ArmPasses = [false, false];
            if (key.Source == "") key.Source = loop.Keys[0].Source;
        }
        keys[^1].Hop = 0;
        return loop with { Loops = false, Keys = keys };
    }
}
