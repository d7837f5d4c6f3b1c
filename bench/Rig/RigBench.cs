using Content;
using Content.Costumes;
using Content.Motions;

namespace Bench.Rig;

/// <summary>What it costs to move instructors, without their pictures.</summary>
[InProcess, MemoryDiagnoser]
public class RigBench
{
    [Params(1, 100)]
    public int Men { get; set; }

    /// <summary>51 has a pony-tail that touches neck and shoulders.</summary>
    [Params(15, 51)]
    public int Who { get; set; }

    Action animate = null!, late = null!;

    [GlobalSetup]
    public void Open()
    {
        Shader.SourceFolder = Repository.PathOf("content/shaders");
        Loop.Begin();
        foreach (var scene in Scene.All.ToArray()) scene.Unload();
        Loop.Step();
        var motions = new Workshop(Repository.Root, Repository.PathOf("build/cache")).Run([MotionRoom.Jobs().Single(job => job.Name == "motions/whole")]);
        var clip = new Bundle("motions", motions[0].Pack).Load<AnimationClip>("motions/jumpingjack_2")!;
        for (int i = 0; i < Men; i++) Wardrobe.Dress(Who).Get<Animator>()!.Play(clip);
        for (int i = 0; i < 60; i++) Loop.Step();
        animate = Loop.Steps.Single(step => step.Name == "animation").Run;
        late = Loop.Steps.Single(step => step.Name == "late updates").Run;
    }

    /// <summary>Clips write bones and faces.</summary>
    [Benchmark]
    public void Animation() => animate();

    /// <summary>Everything that follows the animation: springs, eyes, face.</summary>
    [Benchmark]
    public void AnimationAndLateStep()
    {
        animate();
        late();
    }
}
