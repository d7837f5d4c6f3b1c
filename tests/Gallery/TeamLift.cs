/*
 * Builds a barbell as wide as the row of men and lets their hands reach for it. Build places the
 * men and hangs a grip for each hand below the barbell, so the grips move along with it. In each
 * frame the Barbell component puts itself at the lowest right wrist, and the reaching hands follow
 * their grips.
 */
using System.Globalization;
using DALU2.Live.Character;

namespace Gallery;

/// <summary>"--who 9,51,33": men in a row press one long barbell. It goes as high as the shortest one lifts it; the others bend their arms.</summary>
public sealed class TeamLift : StageExhibit
{
    public override string About => "Several men of any size lift one long barbell.";

    /// <summary>
    /// A man's hands are twice Shoulder apart, 0.6, which leaves 0.35 between the hands of
    /// neighbours.
    /// </summary>
    const float Spacing = .95f, Shoulder = .3f;

    /// <summary>Of the barbell, from where a wrist is.</summary>
    static readonly Vector3 Grip = new(0, .075f, .035f);

    public override async Task Build()
    {
        int[] who = [.. (Option("--who") ?? "9,51,33").Split(',').Select(int.Parse)];
        await OpenEmptyStage(LiveSceneType.Training);
        var men = await Gather([.. who.Select(id => (id, "press_2"))]);
        // The row is centred on zero: three men stand at -0.95, 0 and 0.95, two at -0.475 and
        // 0.475. Dividing by 2f keeps the half.
        float[] places = [.. men.Select((_, i) => (i - (men.Length - 1) / 2f) * Spacing)];
        for (int i = 0; i < men.Length; i++) men[i].SetPlace(new(places[i], 0, 0), Quaternion.Identity);

        var barbell = new SceneObject("Barbell").Add<Barbell>().Transform;
        // Half the barbell's length, counted from the middle. With three men it is 1.7, so the bar
        // is 3.4 long.
        float end = places[^1] + .75f;
        AddBar(barbell, .014f, 2 * end, 0, "D8DEE6");
        foreach (float side in (float[])[-1, 1])
        {
            AddBar(barbell, .16f, .05f, side * (end - .12f), "F2434F");
            AddBar(barbell, .12f, .05f, side * (end - .06f), "FFD24A");
        }
        var hands = new Template($"<Object> {string.Concat(places.Select(Write))} </Object>", "hands").Instantiate(barbell);
        LetReach(hands, new() { IsEnabled = true, TargetRotationWeight = 0, HintWeight = .5f }, duration: 10, ease: 0);

        AfterShow(() =>
        {
            // The camera swings 28 degrees to either side, there and back in about 16 seconds, and
            // looks at a point 1.15 above the floor.
            var way = Vector3.Transform(new Vector3(0, .25f, 4.6f), Turn.FromAngles(0, 28 * MathF.Sin((float)Time.Now * .4f), 0));
            LiveApplication.Instance.MainCamera.FieldOfView = 34;
            LiveApplication.Instance.MainCamera.Transform.SetPlace(way + new Vector3(0, 1.15f, 0), Turn.Look(-way));
        });
    }

    /// <param name="radius">A thin one is a rod, a wide one a plate.</param>
    static void AddBar(Transform barbell, float radius, float length, float place, string color)
    {
        // A ball can't be shorter than it is wide, so a plate is made as a full ball and then
        // flattened: 0.05 / 0.32 leaves about 0.16 of its height. The quarter turn lays that
        // height along the bar.
        var bar = AddThing("Bar", Solids.Ball(radius, MathF.Max(length, 2 * radius)), color, barbell, new(place, 0, 0));
        bar.LocalRotation = Turn.FromAngles(0, 0, 90);
        if (length < 2 * radius) bar.LocalScale = new(1, length / (2 * radius), 1);
    }

    /// <summary>Both hands of a man, on the barbell.</summary>
    static string Write(float place, int man) => string.Concat(((string[])["Left", "Right"]).Select(side =>
    {
        float outwards = side == "Right" ? 1 : -1;
        // The invariant culture keeps the decimal point; a decimal comma would mix with the commas
        // between coordinates. The wrist lies at minus Grip, the reverse of the step from wrist to
        // barbell in OnAnimate.
        return string.Create(CultureInfo.InvariantCulture, $"""
            <Object id="grip{man}{side}" LocalPosition="{place + outwards * Shoulder},0,0">
              <Object id="wrist{man}{side}" LocalPosition="{-Grip.X},{-Grip.Y},{-Grip.Z}" /> <Object id="elbow{man}{side}" LocalPosition="{outwards * .3f},-.6,.1" />
              <CharacterIK CharacterIndex="{man}" BodyType="{side}Hand"> <_characterIKSettings>
                <CharacterIKSettingDefault _handPosition="#wrist{man}{side}" _targetPosition="#grip{man}{side}" _hintPosition="#elbow{man}{side}" />
              </_characterIKSettings> </CharacterIK>
            </Object>
            """);
    }));

    [Runs(Animation = AnimationOrder.Corrections)]
    sealed class Barbell : Component
    {
        protected override void OnAnimate()
        {
            // Starts infinitely high, so the first wrist is always lower. The loop ends at the
            // first index without a man.
            var lowest = new Vector3(0, float.PositiveInfinity, 0);
            for (int i = 0; LiveCharacterManager.Instance.GetCharacterView(i) is { } man; i++)
                if (man.GetBodyTransform(CharacterBodyType.RightHand)!.Position is var wrist && wrist.Y < lowest.Y) lowest = wrist;
            // X is dropped to keep the barbell in the middle of the row. A wrist at (0.3, 1.8,
            // 0.1) puts it at (0, 1.875, 0.135).
            Transform.Position = lowest with { X = 0 } + Grip;
        }
    }
}
