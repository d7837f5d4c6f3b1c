using System.Numerics;
using Content;
using Content.Cast;
using Content.Costumes;
using Content.Motions;
using DALU2;
using Engine;
using Tavit;
using Tavit.Costumes;
using Tests.Engine;
using Xunit;

namespace Tests.Costumes;

/// <summary>The instructors as the stage puts them together.</summary>
public sealed class CostumeTests : WorldTest
{
    static readonly Job[] Jobs = [.. CostumeRoom.Jobs()];
    static readonly Lazy<IReadOnlyList<Product>> Made = new(() => new Workshop(Repository.Root, Repository.PathOf("build/cache"))
        .Run([.. CastRoom.Jobs().Where(job => job.Name.StartsWith("cast/")), .. Jobs]));

    static readonly Lazy<AnimationClip> Jump = new(() =>
    {
        var part = Repertoire.Exercises("content/motions/exercises/whole.txt").First(p => p.Name == "jumpingjack_2");
        return ClipMaker.Make(part, ClipMaker.Sample(part.Performance.Value));
    });

    public static TheoryData<string> Everyone => [.. Jobs.Select(job => job.Name)];

    public CostumeTests() => Tests.Content.ShipViews();

    static SceneObject Dress(string job, string kit = "home")
    {
        var bundle = new Bundle(job, Made.Value.Single(p => p.Job.Name == job).Pack);
        var set = bundle.Load<LiveCostumeSet>($"livecostumesets/{job.Split('/')[1]}/{kit}")!;
        var man = Costuming.ApplyCostume(set.BaseTemplate!.Instantiate(), set.CostumeTemplate!.Instantiate(), set.HairTemplate!.Instantiate())!;
        set.ColorVariantTextureSet?.ApplyTo(man);
        man.Get<CharaAnimator>()!.InitializeComponents();
        return man;
    }

    [Theory, MemberData(nameof(Everyone))]
    public void Everyone_can_be_dressed_in_both_kits_and_do_every_move(string job)
    {
        var complaints = new List<string>();
        Log.Written += complaints.Add;
        try
        {
            foreach (string kit in (string[])["home", "away"])
            {
                var man = Dress(job, kit);
                man.Get<Animator>()!.Play(Jump.Value);
                for (int i = 0; i < 5; i++) Loop.Step();
                foreach (var renderer in man.FindAll<SkinnedRenderer>())
                {
                    Assert.All(renderer.Materials, Assert.NotNull);
                    Assert.All(renderer.Bones, bone => Assert.Same(man, bone!.Object.FindAbove<CharaAnimator>()!.Object));
                }
                Assert.All(Jump.Value.Poses, track => Assert.NotNull(man.Transform.Find(track.Path)));
                Assert.All(Jump.Value.Values, track => Assert.NotNull(man.Transform.Find(track.Path)));
                Assert.NotEqual(kit == "home", man.Get<TextureSetter>() != null);
            }
        }
        finally
        {
            Log.Written -= complaints.Add;
        }
        Assert.Empty(complaints);
    }

    /// <summary>Where hair ends, seen from the head.</summary>
    static Vector3[] Tips(SceneObject man)
    {
        var head = Costuming.FindHeadBone(man)!;
        return [.. man.Get<SpringManager>()!.springBones.Select(bone => head.ToLocalPoint(bone.tailPos))];
    }

    [Theory]
    [InlineData("costumes/15"), InlineData("costumes/51")]
    public void Hair_swings_alike_at_every_frame_rate_and_comes_to_rest(string job)
    {
        var still = Tips(Dress(job));
        var jumps = new[] { 60, 30 }.Select(frameRate =>
        {
            var man = Dress(job);
            man.Get<Animator>()!.Play(Jump.Value);
            List<Vector3[]> film = [];
            for (int frame = 1; frame <= frameRate * 2; frame++)
            {
                Loop.Step(1f / frameRate);
                // The first second goes by while the springs find out how long frames are.
                if (frame > frameRate && frame * 10 % frameRate == 0) film.Add(Tips(man));
            }
            man.Get<Animator>()!.Stop();
            for (int frame = 0; frame < frameRate; frame++) Loop.Step(1f / frameRate);
            var rest = Tips(man);
            Loop.Step(1f / frameRate);
            Assert.All(Tips(man).Zip(rest, Vector3.Distance), way => Assert.InRange(way, 0, 1e-4f));
            man.DestroyNow();
            return film;
        }).ToArray();
        float swing = jumps[0].Max(tips => tips.Zip(still, Vector3.Distance).Max());
        float difference = jumps[0].Zip(jumps[1], (a, b) => a.Zip(b, Vector3.Distance).Max()).Max();
        Assert.InRange(swing, .01f, .25f);
        Assert.InRange(difference, 0, swing / 10);
    }
}
