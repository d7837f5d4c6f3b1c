/*
 * Lets two marching men come near a standing one, whose arms give way by themselves. Build gathers
 * the three, gives the first a reactor for each arm and moves the other two in every frame.
 * Nothing here tells an arm when to move: the reactors see to that.
 */
using Tavit.BoneCollisionReactions;
using Tavit.SceneObjectExtensions;

namespace Gallery;

/// <summary>Two men march past a third, who has his hands on his hips. The arm that they would run into comes down, and goes back a while later.</summary>
public sealed class ElbowRoom : StageExhibit
{
    public override string About => "Whoever comes too close makes a man take his hands off his hips.";

    public override async Task Build()
    {
        var stage = await OpenStage(24, "motions/idle_24_1", LiveSceneType.Training);
        var men = await Gather((24, "idle_24_1"), (15, "march_2"), (9, "march_2"));
        stage.UpdateCameraState(new() { Position = new(0, 1.5f, 5), LookAtPosition = new(0, .95f, 0), FieldOfView = 34 });
        var figure = men[0].Object.Find<CharaAnimator>()!;
        figure.Object.Add<BoneCollisionReactorBehaviour>().reactors = [Arm(figure.Object, "Left", -1), Arm(figure.Object, "Right", 1)];
        figure.CacheComponents();
        EachFrame(() =>
        {
            float time = (float)Time.Now * .45f;
            // He swings between .4 and 1.5 to one side, the other man between -.4 and -1.5. One
            // round takes 2π / .45, about 14 seconds. Cosine and sine keep them a quarter of a
            // round apart, so they don't come closest at the same time.
            men[1].LocalPosition = new(.95f + .55f * MathF.Cos(time), 0, .1f);
            men[2].LocalPosition = new(-.95f - .55f * MathF.Sin(time), 0, .1f);
        });
    }

    /// <param name="side">1 his right.</param>
    static BoneCollisionReactor Arm(SceneObject man, string name, int side)
    {
        // The name is the beginning of the bones' names, such as "LeftForeArm"; all three bones
        // must exist below the man.
        Transform upper = man.FindChildByName(name + "Arm")!, lower = man.FindChildByName(name + "ForeArm")!;
        // Side mirrors the upper arm's turn, 34 degrees for the left and -34 for the right, while
        // the forearm's is the same for both.
        return new(new("Spine1", new(0, .1f, 0), .17f, .5f), [new() { transform = lower, radius = .06f }],
            [
                new(upper, Turn.FromAngles(0, 0, -34 * side)), new(lower, Turn.FromAngles(-8, 0, 0)),
                new(man.FindChildByName(name + "Hand")!, Quaternion.Identity),
            ], .35f, .8f, 1);
    }
}
