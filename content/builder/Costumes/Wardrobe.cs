/*
 * Builds an instructor's packs on demand and puts a dressed figure together from them. Dress asks
 * Get for the costume set, Get loads it from the bundle that Open returns, and Open runs the jobs
 * in Make only if Packs holds nothing for that id. The static constructor sets the usual skeleton
 * before any of this.
 */
using System.Collections.Concurrent;
using Content.Cast;
using DALU2;
using Tavit;
using Tavit.Costumes;

namespace Content.Costumes;

/// <summary>Instructors ready to move, as the stage would put them together: for tools and tests, which need no finished content for it.</summary>
public static class Wardrobe
{
    static readonly ConcurrentDictionary<int, AssetPack> Packs = [];

    static Wardrobe() => SkeletonDefinition.Usual = SkeletonDefinition.LoadFromConfiguration(Skeleton.Define())!;

    public static Bundle Open(int id) => new($"costumes/{id}", Packs.GetOrAdd(id, Make));

    public static LiveCostumeSet Get(int id, string kit = "home") => Open(id)
        .Load<LiveCostumeSet>($"livecostumesets/{id}/{kit}") ?? throw new ArgumentException($"Instructor {id} has no kit \"{kit}\".");

    public static SceneObject Dress(int id, string kit = "home")
    {
        var set = Get(id, kit);
        var man = Costuming.ApplyCostume(set.BaseTemplate!.Instantiate(), set.CostumeTemplate!.Instantiate(), set.HairTemplate!.Instantiate())!;
        set.ColorVariantTextureSet?.ApplyTo(man);
        man.Get<CharaAnimator>()!.InitializeComponents();
        return man;
    }

    static AssetPack Make(int id)
    {
        // The order counts: the result is taken by index, and the costumes are second.
        Job[] jobs = [CastRoom.Jobs().Single(job => job.Name == $"cast/{id}"), CostumeRoom.Jobs().Single(job => job.Name == $"costumes/{id}")];
        return new Workshop(Repository.Root, Repository.PathOf("build/cache")).Run(jobs)[1].Pack;
    }
}
