using Tavit.SceneObjectExtensions;

namespace Tests.App.Play;

/// <summary>A program is a formula of its time.</summary>
public sealed class JumpTests
{
    /// <summary>Side planks are seen from both sides. Counted from the beginning of the second demonstration.</summary>
    [Fact]
    public void Any_second_looks_as_if_somebody_had_played_up_to_it()
    {
        using var play = new RecordedTraining(exercise: 143);
        float start = play.Training.Layout.Demos[1].ActualStartSecond, countdown = play.Training.Layout.Demos[1].ActualEndSecond - 1.5f;
        float otherSide = play.Training.Layout.ActualKeySeconds.First(segment => segment.AnimationIndex == 1 && segment.SeparationChanged).Start;
        var timeline = play.Training.View!.Timeline!;
        List<(double Time, float Song, string[] Picture)> played = [];
        foreach (float time in (float[])[start - 1.5f, start + 4, countdown, otherSide - 5, otherSide + 5])
        {
            play.PlayTo(time);
            played.Add((timeline.CurrentTime, play.Training.GameState.SongTime, Describe(play)));
        }
        play.Tap();
        foreach (int i in (int[])[3, 0, 4, 2, 1])
        {
            timeline.PlayTo(played[i].Time);
            play.Training.Stage.SetSongTime(played[i].Song);
            play.Wait(.6f);
            Assert.Equal(played[i].Picture, Describe(play));
        }
    }

    /// <summary>Places in centimetres, and all words that the program shows.</summary>
    static string[] Describe(RecordedTraining play)
    {
        var him = play.Training.Stage.CurrentCharacterAnimator!.Object;
        var camera = LiveApplication.Instance.MainCamera.Transform;
        var words = play.Training.View!.Timeline!.Object.FindAll<Text>().Where(text => text.Object.IsActive);
        return
        [
            .. new[] { "Hips", "Head", "LeftHand", "RightFoot" }.Select(name => $"{name} {Round(him.FindChildByName(name)!.Position)}"),
            $"Camera {Round(camera.Position)} to {Round(camera.Position + camera.Forward)}",
            .. words.Select(text => $"{text.Value} {text.Transform.Position.X:0} {text.Transform.Position.Y:0}"),
        ];

        static string Round(Vector3 place) => $"{place.X * 100:0} {place.Y * 100:0} {place.Z * 100:0}";
    }
}
