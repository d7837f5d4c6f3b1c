/*
 * Gives tests over the whole cast their common ground: the views are shipped before each test, the
 * ids come from CastRoom, and the costly jump clip is sampled once, on first use, and then shared.
 */
using Content.Cast;
using Content.Motions;

namespace Tests.Costumes;

/// <summary>Something that has to hold for every instructor.</summary>
public abstract class CastTest : WorldTest
{
    /// <summary>Nothing shakes them more.</summary>
    protected static readonly Lazy<AnimationClip> Jump = new(() =>
    {
        var part = Repertoire.Exercises("content/motions/exercises/whole.txt").First(p => p.Name == "jumpingjack_2");
        return ClipMaker.Make(part, ClipMaker.Sample(part.Performance.Value));
    });

    protected CastTest() => Tests.Content.ShipViews();

    public static TheoryData<int> Everyone => [.. CastRoom.Everyone().Select(man => man.Id)];
}
