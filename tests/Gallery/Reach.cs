using DALU2.Live.Character;

namespace Gallery;

/// <summary>His hands follow two balls, however he moves: the limbs bend after the animation has posed them.</summary>
public sealed class Reach : StageExhibit
{
    public override string About => "Hands follow two balls, however he moves.";

    public override async Task Build()
    {
        await OpenStage(15, "motions/squat_2", LiveSceneType.Training);
        var view = LiveCharacterManager.Instance.GetCharacterView(0)!;
        Transform left = AddThing("Ball", Solids.Ball(.07f), "FFE11F"), right = AddThing("Ball", Solids.Ball(.07f), "FF5A4A");
        EachFrame(() =>
        {
            float turn = (float)Time.Now * 1.6f;
            // Left and right are his own; he looks along +z.
            Lead(view.LeftHandIKSolver!, left, new(-.42f + .12f * MathF.Cos(turn), 1.25f + .2f * MathF.Sin(turn), .38f));
            Lead(view.RightHandIKSolver!, right, new(.42f - .12f * MathF.Cos(turn), 1.25f - .2f * MathF.Sin(turn), .38f));
        });
    }

    static void Lead(CharacterIKSolver hand, Transform ball, Vector3 place)
    {
        ball.Position = place;
        hand.SettingCount = 1;
        hand.SetSetting(0, settingWeight: 1, rotationWeight: 0, hintWeight: 1, motionWeight: 1, rootRotationOnly: false, maxTargetDistanceScale: 1);
        // Elbows point down and outwards.
        hand.SetTargetPositionAndRotation(0, place, Quaternion.Identity, place with { X = place.X * 2, Y = .6f });
    }
}
