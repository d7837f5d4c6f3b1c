/*
 * Times the late updates of 100 performers whose strands swing on springs. Open clears the scenes,
 * builds the performers, adds a SpringBoneJobManager when IsCrowd is set, and picks the step to
 * measure. Swing nudges each performer and runs that step alone.
 */
using Tavit;
using Tavit.SpringBoneJobs;

namespace Bench.Rig;

/// <summary>A frame for 9,600 spring bones: 100 performers, each with 16 strands of six.</summary>
[InProcess, MemoryDiagnoser]
public class SpringBench
{
    /// <summary>All springs in one pass, or each performer's after the other's.</summary>
    [Params(false, true)]
    public bool IsCrowd { get; set; }

    readonly List<Transform> performers = [];
    Action late = null!;

    [GlobalSetup]
    public void Open()
    {
        Loop.Begin();
        foreach (var scene in Scene.All.ToArray()) scene.Unload();
        for (int i = 0; i < 100; i++)
        {
            var performer = new SceneObject("Performer");
            for (int strand = 0; strand < 16; strand++)
            {
                var above = performer.Transform;
                // Seven bones hang in a chain, but only the first six get a spring; the seventh
                // just gives the sixth an end. That makes 100 * 16 * 6 = 9,600.
                for (int bone = 0; bone <= 6; bone++)
                {
                    above = new SceneObject("Bone", above) { Transform = { LocalPosition = new(0, -.1f, 0) } }.Transform;
                    if (bone < 6) above.Object.Add<SpringBone>();
                }
            }
            performer.Add<SpringManager>();
            performers.Add(performer.Transform);
        }
        if (IsCrowd) new SceneObject("Crowd").Add<SpringBoneJobManager>();
        for (int i = 0; i < 60; i++) Loop.Step();
        late = Loop.Steps.Single(step => step.Name == "late updates").Run;
    }

    [Benchmark]
    public void Swing()
    {
        // Jumps between 0 and .01, so the springs get a new push at each call and do not come to
        // rest.
        foreach (var performer in performers) performer.LocalPosition = new(performer.LocalPosition.X > 0 ? 0 : .01f, 0, 0);
        late();
    }
}
