namespace Content.Motions;

/// <summary>
/// Start and end of an exercise need no text of their own: from standing along the route of its posture to the loop's first key, and the same
/// keys backwards.
/// </summary>
/// <param name="routes">Motions named "to_" and a posture.</param>
sealed class Routes(IReadOnlyList<Motion> routes)
{
    /// <summary>A moment of stillness lets the weight move over one foot before the other one lifts.</summary>
    const float Gather = .2f;
    const float LastStep = .65f, WholeWay = 1, MostExtra = .7f, AroundHead = .5f;
    /// <summary>The layout of a song takes a whole beat away from an end that lasts whole beats.</summary>
    const float ShortOfBeat = .1f;

    public Motion Start(Motion loop)
    {
        var first = loop.Keys[0];
        var route = routes.FirstOrDefault(m => m.Name == "to_" + first.Posture);
        var stand = Postures.Make("stand");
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
        keys.Add(first.At(arrival));
        // A start ends on its last beat and fills whole ones.
        float rest = MathF.Ceiling(arrival - .05f) - arrival;
        foreach (var key in keys.Skip(1)) key.Time += rest;
        return Between(loop, keys);
    }

    /// <summary>The same way back; the stillness now comes before the first step.</summary>
    public Motion End(Motion loop)
    {
        var there = Start(loop).Keys;
        float length = there[^1].Time;
        List<Key> keys = [there[^1].At(0), there[^1].At(Gather)];
        for (int i = there.Count - 2; i > 0; i--)
        {
            var key = there[i].At(length - there[i].Time + Gather);
            key.Hop = there[i + 1].Hop;
            keys.Add(key);
        }
        float stretch = (MathF.Ceiling(keys[^1].Time + ShortOfBeat - .05f) - ShortOfBeat) / keys[^1].Time;
        foreach (var key in keys) key.Time *= stretch;
        return loop with { Loops = false, Keys = keys };
    }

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
