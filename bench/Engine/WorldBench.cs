/*
 * Times two kinds of work on many objects: reading world places below moved parents, and posing
 * skeletons. Open builds 100 parents with 100 children each and 100 chains of 60 bones that play
 * the clip from Sway. It then picks the loop's animation step, so that the pose benchmark runs
 * this step alone.
 */
namespace Bench.Engine;

/// <summary>Many objects at once, without pictures.</summary>
[InProcess, MemoryDiagnoser, WarmupCount(3), IterationCount(10)]
public class WorldBench
{
    const int Groups = 100, GroupSize = 100, Skeletons = 100, Bones = 60;

    readonly List<Transform> parents = [], children = [];
    Action animate = null!;
    int frame;

    [GlobalSetup]
    public void Open()
    {
        Loop.Begin();
        for (int i = 0; i < Groups; i++)
        {
            parents.Add(new SceneObject("Parent").Transform);
            for (int k = 0; k < GroupSize; k++) children.Add(new SceneObject("Child", parents[i]).Transform);
        }
        var clip = Sway();
        for (int i = 0; i < Skeletons; i++)
        {
            var root = new SceneObject("Skeleton");
            var bone = root.Transform;
            // Each bone hangs below the one before, and all have the same name, so a path tells
            // them apart by its depth: the third is b/b/b.
            for (int k = 0; k < Bones; k++) bone = new SceneObject("b", bone).Transform;
            root.Add<Animator>().Play(clip);
        }
        Loop.Step();
        // Single throws unless exactly one step has this name.
        animate = Loop.Steps.Single(step => step.Name == "animation").Run;
    }

    static AnimationClip Sway()
    {
        // 31 turns span one full wave, so the last equals the first and the loop closes without a
        // jump. All bones share this array.
        Quaternion[] turns = [.. Enumerable.Range(0, 31).Select(i => Turn.FromAngles(0, 0, MathF.Sin(i * MathF.Tau / 30) * 3))];
        return new()
        {
            Length = 1, Loop = true,
            Poses = [.. Enumerable.Range(1, Bones).Select(depth => new PoseTrack(string.Join('/', Enumerable.Repeat("b", depth)), 30) { Rotations = turns })],
        };
    }

    [GlobalCleanup]
    public void Close()
    {
        // A copy is walked through, because unloading can change the list of scenes.
        foreach (var scene in Scene.All.ToArray()) scene.Unload();
        Loop.Step();
    }

    [Benchmark]
    public float Places_of_10000_objects_with_moved_parents()
    {
        frame++;
        // The place differs from that of the call before, so the children's places cannot simply
        // stay as they were.
        foreach (var parent in parents) parent.LocalPosition = new(frame % 10, 0, 0);
        float sum = 0;
        foreach (var child in children) sum += child.Position.X;
        return sum;
    }

    [Benchmark]
    public void Poses_of_100_skeletons_with_60_bones() => animate();
}
