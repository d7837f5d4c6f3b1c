/*
 * Puts the instructors on a live stage and has them clap hands in pairs, to see whether the arm
 * solver brings their palms together whatever their sizes. The stage, the models and the timeline
 * are set up once; then the same dance is bound anew to each ordered pair. For each pair the
 * director is put at chosen times, evaluated, and the gap between the two right palms is measured.
 */
using Content.Cast;
using Content.Costumes;
using Content.Motions;
using DALU2;
using DALU2.Live.Character;
using Figure = Content.Motions.Figure;

namespace Tests.Costumes;

/// <summary>The instructors in dances for two.</summary>
public sealed class MeetingTests : WorldTest
{
    [Fact]
    public void Palms_meet_in_a_high_five_and_in_a_low_one_of_any_two_instructors()
    {
        Tests.Content.ShipViews();
        // The managers are reached through their Instance below, so the stage has to exist before
        // they are initialized. Its director doesn't start by itself, as the test sets the time.
        new Template("""
            <Object name="Stage">
              <LiveApplication /> <LiveStageObjectManager /> <LiveCharacterManager />
              <LiveTimelineManager> <_directorSet _masterDirector="#master" /> </LiveTimelineManager>
              <Object id="master"> <Director playsOnLoad="false"> <asset length="10" /> </Director> </Object>
            </Object>
            """, "stage").Instantiate();
        LiveCharacterModel[] men = [.. CastRoom.Everyone().Select(man => new LiveCharacterModel(man.Id, man.Id, Wardrobe.Get(man.Id)))];
        LiveCharacterManager.Instance.Initialize(men, [], new(), forceActualScale: true);
        LiveTimelineManager.Instance.Initialize([], null, new(), autoUpdateTimelineBranch: false, DirectorWrap.Hold);
        LiveApplication.Initialized = true;
        var dance = Resources.Load<Template>("Live/Dances/HighFive")!.Instantiate();
        var director = dance.Get<Director>()!;
        // Each track of the dance is bound to the child that bears its name; a renamed child would
        // fail here.
        foreach (var track in director.Asset!.OutputTracks) director.Bind(track, dance.Transform.Find(track.Name)!.Object);
        // One body track for each role, the high hand first. The index of a track is also the
        // index of the man in the pair and of his place.
        AnimationTrack[] bodies = [.. ((string[])["highfive_1", "lowfive_1"]).Select(name =>
        {
            var slap = Repertoire.Gestures("content/motions/instructors/nilo.txt").First(part => part.Name == name);
            var clip = ClipMaker.Make(slap, ClipMaker.Sample(slap.Performance.Value));
            var body = director.Asset.Add<AnimationTrack>(name);
            body.AddClip(clip, 0, clip.Length);
            return body;
        })];
        // The body tracks were added to the asset after the dance was instantiated, so the
        // director is rebuilt before they are bound.
        director.Rebuild();

        for (int first = 0; first < men.Length; first++)
            for (int second = 0; second < men.Length; second++)
            {
                // Nobody claps with himself, but both orders of a pair are tried, since the two
                // roles have different moves and places.
                if (first == second) continue;
                int[] pair = [first, second];
                for (int i = 0; i < 2; i++)
                {
                    var (view, place) = (LiveCharacterManager.Instance.GetCharacterView(pair[i])!, dance.Transform.Find($"Place {i}")!);
                    view.Transform.SetPlace(place.Position, place.Rotation);
                    director.Bind(bodies[i], view.Animator);
                    var limb = dance.Transform.Find($"Hand {i}")!.Object.Get<CharacterIK>()!;
                    limb.CharacterIndex = pair[i];
                    // Each limb's settings name both partners, so both indexes are replaced. A
                    // leftover from the previous pair would send a hand to the wrong man.
                    foreach (var meeting in limb._characterIKSettings.Cast<CharacterIKGroupSetting>())
                        for (int hand = 0; hand < 2; hand++) meeting._characterDatas[hand].CharacterIndex = pair[hand];
                }
                // Below, one hand lies on the other.
                foreach (var (time, near) in new[] { (1, .01f), (1.5, .01f), (2.4, .035f) })
                {
                    director.Time = time;
                    // The joints are reset before the evaluation, as the time jumps back for each
                    // new pair and nothing should carry over. The palms are read only after Place.
                    LiveCharacterManager.Instance.ResetJoints();
                    director.Evaluate();
                    LiveCharacterManager.Instance.Place();
                    float gap = Vector3.Distance(Palm(first), Palm(second));
                    Assert.True(gap < near, $"{men[first].Id} and {men[second].Id} miss each other by {gap * 100:0.0} cm at {time} s.");
                }
            }
    }

    /// <summary>Where the middle of a right palm has its skin.</summary>
    static Vector3 Palm(int index)
    {
        var view = LiveCharacterManager.Instance.GetCharacterView(index)!;
        var hand = view.GetBodyTransform("RightHand")!;
        // Goes 8.5 cm along the hand and 1.2 cm out to the palm, turned with the hand and scaled
        // with the body, so that tall and short men are measured at the same spot.
        return hand.Position + Vector3.Transform(Figure.Arm[1] * .085f + Figure.Palm[1] * .012f, hand.Rotation) * view.CurrentBodyScale;
    }
}
