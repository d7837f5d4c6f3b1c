namespace Content.Motions;

/// <summary>What stands on the floor in a motion, and may not move there.</summary>
sealed class Contacts
{
    /// <summary>A foot gives way a little before it leaves, and settles when it has come down.</summary>
    const float Settling = .06f;

    readonly Motion motion;
    readonly Timeline timeline;
    readonly FootPaths feet;

    public Contacts(Motion motion)
    {
        (this.motion, timeline) = (motion, new(motion));
        feet = new(motion, timeline);
    }

    public bool StandsOnFoot(int side, float time)
    {
        return Carries(time - Settling) && Carries(time) && Carries(time + Settling);

        bool Carries(float when)
        {
            var (from, to) = KeysAround(when);
            return from.Legs[side].CarriesWeight && to.Legs[side].CarriesWeight && !feet.At(side, when).Moving;
        }
    }

    public bool LeansOnHand(int side, float time)
    {
        var (from, to) = KeysAround(time);
        return from.Arms[side].Contact == ArmContact.Hand && to.Arms[side].Contact == ArmContact.Hand && from.Arms[side].Place == to.Arms[side].Place;
    }

    (Key From, Key To) KeysAround(float time)
    {
        var span = timeline.At(time);
        return (motion.Keys[span.From], motion.Keys[span.To]);
    }
}
