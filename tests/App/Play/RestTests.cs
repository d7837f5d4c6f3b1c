using DALU2.Live;
using Engine;
using Tavit.SceneObjectExtensions;
using Xunit;

namespace Tests.App.Play;

/// <summary>What the player sees between two exercises.</summary>
public sealed class RestTests
{
    [Fact]
    public void After_push_ups_seen_from_the_side_he_rests_face_to_face_with_the_player()
    {
        using var play = new RecordedTraining(exercise: 112);
        play.PlayTo(play.Training.Layout.Demos[1].ActualStartSecond - 1);
        var camera = LiveApplication.Instance.MainCamera;
        var head = play.Training.Stage.CurrentCharacterAnimator!.Object.FindChildByName("Head")!;

        // Right of the panel with the next exercise's name, below the words.
        var place = camera.ToViewport(head.Position);
        Assert.InRange(place.X, .5f, .67f);
        Assert.InRange(place.Y, .5f, .72f);
        var toPlayer = Vector3.Normalize(camera.Transform.Position - head.Position);
        Assert.InRange(Vector3.Dot(head.ToWorldDirection(Vector3.UnitZ), toPlayer), .85f, 1);
    }
}
