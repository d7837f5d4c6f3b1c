using Tavit.Legacy;
using Tavit.StringQueueExtensions;

namespace Gallery;

/// <summary>A list of shots and the cameras that film them, as both texts are at the moment.</summary>
sealed class CutList
{
    /// <summary>Where a camera stands when a shot begins and ends, and what it looks at; its lens in millimetres.</summary>
    public sealed record Camera(Vector3 From, Vector3 To, Vector3 Target, float Lens);

    public sealed record Take(SequencerData.CameraShot Shot, Camera Camera);

    readonly string list, cameras;
    DateTime read;
    KeyFrame<Take>[] main = [], others = [];

    public CutList(string list, string cameras)
    {
        (this.list, this.cameras) = (list, cameras);
        Renew();
        if (main.Length == 0) throw new InvalidDataException($"\"{list}\" has no shots.");
    }

    public SequencerData Data { get; private set; } = new();

    /// <summary>Reads what has been saved since. A text with a fault changes nothing.</summary>
    public void Renew()
    {
        DateTime listSaved = File.GetLastWriteTimeUtc(list),
            camerasSaved = File.GetLastWriteTimeUtc(cameras), saved = listSaved > camerasSaved ? listSaved : camerasSaved;
        if (saved == read) return;
        read = saved;
        try
        {
            if (SequencerData.ParseFromSourceText(FileUtil.ReadAllText(list)) is not { cameraShots.Length: > 0 } data) return;
            var known = ReadCameras();
            // A camera that goes on filming moves evenly, however many lines its shot has.
            bool[] isNew = [.. data.cameraShots.Select((shot, i) => i > 0 && shot.name != data.cameraShots[i - 1].name)];
            (Data, main) = (data, Film(SequencerData.CameraShot.CompactShots([.. data.cameraShots], isNew)));
            others = data.subCameraGroups is [{ shots.Length: > 0 } group, ..] ? Film(group.shots) : main;

            KeyFrame<Take>[] Film(IEnumerable<SequencerData.CameraShot> shots) =>
                [.. shots.Select(shot => new KeyFrame<Take>((int)shot.sequenceStartFrame - 1, new(shot, known[shot.name])))];
        }
        catch (FormatException e)
        {
            Log.Error($"{cameras}: {e.Message}");
        }
    }

    /// <summary>Each line is a name, a lens, and a way: from where to where the camera goes, and what it looks at.</summary>
    TypedStringToValueMap<Camera> ReadCameras()
    {
        var words = LegacyAnimationLoading.SplitWords(FileUtil.ReadAllText(cameras));
        var known = new Dictionary<string, Camera>();
        while (words.TryDequeue(out string? name))
        {
            words.Expect("lens");
            float lens = words.DequeueFloat();
            known[name] = words.ReadVectorList("way") is [var from, var to, var target] ? new(from, to, target, lens)
                : throw new FormatException($"the way of \"{name}\" needs three places.");
        }
        return new(known, known.Values.FirstOrDefault() ?? throw new FormatException("there is no camera."));
    }

    /// <summary>What is seen at a time, and how far it has come; after its last shot the cut begins anew.</summary>
    public (Take Take, float Share) At(double seconds, bool isOther)
    {
        var takes = isOther ? others : main;
        double end = takes[^1].Value.Shot.TimelineEndTime;
        var take = takes.GetValueAtFrame((int)(seconds * Data.frameRate), (int)takes[^1].Value.Shot.sequenceEndFrame, CurveWrap.Loop, takes[0].Value);
        return (take, (float)Math.Clamp((seconds % end - take.Shot.TimelineStartTime) / take.Shot.TimelineDuration, 0, 1));
    }

    /// <returns>The shot before or after another one.</returns>
    public SequencerData.CameraShot Beside(Take take, bool isOther, int step)
    {
        var takes = isOther ? others : main;
        int i = Array.FindIndex(takes, key => key.Value == take) + step;
        return takes[(i + takes.Length) % takes.Length].Value.Shot;
    }
}
