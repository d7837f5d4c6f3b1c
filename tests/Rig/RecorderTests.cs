using Content.Motions;

namespace Tests.Rig;

public sealed class RecorderTests : WorldTest
{
    [Fact]
    public void A_face_is_written_down_as_it_changes()
    {
        var man = new SceneObject("man");
        var face = FacePart.Make("Mouth", new SceneObject("MODEL", man.Transform).Transform, "still", "smile");
        face.SetShape(0, .5f);
        var recorder = man.Add<BlendShapeRecorderBehaviour>();

        Assert.True(recorder.RestartRecording(man.Transform, face, 8));
        Assert.Null(recorder.FinishAndGetRecording());
        recorder.RestartRecording(man.Transform, face, 8);
        // The first step begins the recording, the others last a tenth of a second.
        foreach (float smile in (float[])[0, 0, 0, .4f, 1, 1])
        {
            face.SetShape(1, smile);
            Loop.Step(.1f);
        }
        var recording = recorder.FinishAndGetRecording()!;
        Assert.Equal("MODEL/Mouth", recording.rendererName);
        Assert.Equal(["0:0.5 0.5:0.5", "0:0 0.2:0 0.3:0.4 0.4:1 0.5:1"],
            recording.targetRecordings.Select(shape => string.Join(' ', shape.times.Zip(shape.values, Write))));
        // A gesture shows it in place of what its text says, and leaves out what he didn't do.
        var gesture = Repertoire.Gestures("content/motions/instructors/emeric.txt").First(part => part.Name == "wave_51_1");
        var tracks = Faces.Values(gesture with { Face = RecordedFace.Read(RecordedFace.Write(recording)) }).ToArray();
        foreach (string part in (string[])["M_Mth_B_Def", "M_Brw_B_Def"])
        {
            var smile = tracks.Single(track => track.Path.EndsWith(part) && track.Property == "blendShape.smile").Curve;
            Assert.Equal((0, .4f, 1), (smile.Evaluate(0), smile.Evaluate(.3f), smile.Evaluate(3)));
        }
        Assert.DoesNotContain(tracks, track => track.Property == "blendShape.glad");
        // What was stopped before its first frame is nothing, whatever was recorded before.
        recorder.RestartRecording(man.Transform, face, 8);
        Assert.Null(recorder.FinishAndGetRecording());

        static string Write(float time, float value) => FormattableString.Invariant($"{time:0.##}:{value:0.##}");
    }
}
