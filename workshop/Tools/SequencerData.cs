namespace Tavit;

/// <summary>A cut list: which part of a dance each camera shot shows, when it comes, and what is heard. Frames of the sequence count from 1.</summary>
public sealed class SequencerData
{
    const string SubCamera = "SubCamera ";

    [Authored] public float frameRate = 60;
    [Authored] public CameraShot[] cameraShots = [];
    [Authored] public CameraShotGroup[] subCameraGroups = [];
    [Authored] public AudioClip[] audioClips = [];

    public sealed record CameraShot
    {
        [Authored] public string name = "";
        [Authored] public float startFrame, endFrame;
        /// <summary>Both belong to the shot.</summary>
        [Authored] public float sequenceStartFrame, sequenceEndFrame;
        [Authored] public float frameRate;

        public double AnimationStartTime => startFrame / (double)frameRate;

        public double TimelineStartTime => (sequenceStartFrame - 1) / (double)frameRate;

        public double TimelineEndTime => sequenceEndFrame / (double)frameRate;

        public double TimelineDuration => TimelineEndTime - TimelineStartTime;

        /// <summary>Shots that go on where the one before ended become one.</summary>
        /// <param name="shotSplits">For each shot: it begins anew all the same. Without as many as there are shots they don't count.</param>
        public static List<CameraShot> CompactShots(List<CameraShot> originalShots, IReadOnlyList<bool>? shotSplits = null)
        {
            if (originalShots.Count <= 1) return originalShots;
            var joined = new List<CameraShot>();
            foreach (var (i, shot) in originalShots.Index())
            {
                bool isSplit = i == 0 || shotSplits?.Count == originalShots.Count && shotSplits[i];
                // One frame later, as far as floats can tell.
                if (!isSplit && MathF.Abs(shot.startFrame - joined[^1].endFrame) <= 1.001f)
                    (joined[^1].endFrame, joined[^1].sequenceEndFrame) = (shot.endFrame, shot.sequenceEndFrame);
                else joined.Add(shot with { });
            }
            return joined;
        }

        public override string ToString() => $"{name} startFrame {startFrame} endFrame {endFrame} sequenceStartFrame {sequenceStartFrame}"
            + $" sequenceEndFrame {sequenceEndFrame} frameRate {frameRate}";
    }

    public sealed class CameraShotGroup
    {
        [Authored] public string name = "";
        [Authored] public CameraShot[] shots = [];
    }

    public sealed class AudioClip
    {
        [Authored] public string name = "";
        [Authored] public float offsetFrame, frameRate;

        public float OffsetTime => offsetFrame / frameRate;
    }

    /// <summary>Where the first shot begins in the dance.</summary>
    public double GetAnimationOffsetTime() => cameraShots.Select(shot => shot.AnimationStartTime).DefaultIfEmpty().Min();

    /// <returns>Null for a text with a broken section.</returns>
    public static SequencerData? ParseFromSourceText(string sourceText)
    {
        var text = SectionalDatabase.FromText(sourceText);
        if ((text.GetSection("CameraShots") ?? text.GetRootSection()) is not { } main) return null;
        float frameRate = text.GetSection("Properties")?.GetFloat("FrameRate", 60) ?? 60;
        CameraShot[] shots = ReadShots(main, frameRate);
        float offset = shots.FirstOrDefault()?.sequenceStartFrame ?? 0;
        return new()
        {
            frameRate = frameRate, cameraShots = shots,
            subCameraGroups = [.. text.GetSectionNames().Where(name => name.StartsWith(SubCamera, StringComparison.OrdinalIgnoreCase))
                .Select(name => new CameraShotGroup { name = name[SubCamera.Length..].Trim(), shots = ReadShots(text.GetSection(name)!, frameRate) })
                .OrderBy(group => group.name, StringComparer.OrdinalIgnoreCase)],
            audioClips = [.. Read(text.GetSection("Audio"), 1, NewClip).OrderBy(clip => clip.offsetFrame)],
        };

        AudioClip NewClip(string name, float[] numbers) => new() { name = name, offsetFrame = numbers[0] - offset, frameRate = frameRate };
    }

    static CameraShot[] ReadShots(SectionalDatabase.Section section, float frameRate) => [.. Read(section, 4, (name, numbers) => new CameraShot
    {
        name = name, startFrame = numbers[0], endFrame = numbers[1], sequenceStartFrame = numbers[2], sequenceEndFrame = numbers[3], frameRate = frameRate,
    }).OrderBy(shot => shot.sequenceStartFrame)];

    /// <summary>Lines with a name and enough numbers; others don't count.</summary>
    static IEnumerable<T> Read<T>(SectionalDatabase.Section? section, int count, Func<string, float[], T> make)
    {
        foreach (var entry in section?.Entries ?? [])
        {
            string name = entry.Name is ['"', .. var inner, '"'] ? inner : entry.Name;
            float[] numbers = [.. entry.Values.Take(count).Select(value => TextRecordParsing.TryParse(value, out float number) ? number : float.NaN)];
            if (name != "" && numbers.Length == count && !numbers.Any(float.IsNaN)) yield return make(name, numbers);
        }
    }
}
