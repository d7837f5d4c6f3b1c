namespace Tavit;

/// <summary>Writes down how the shapes of a face change. A shape that stands still takes no keys.</summary>
public sealed class BlendShapeRecorder
{
    const float Tolerance = 1e-5f;

    public sealed class TargetRecording(string targetName, int capacity = 0)
    {
        public readonly string targetName = targetName;
        /// <summary>Seconds since the beginning, and the weight at each of them.</summary>
        public readonly List<float> times = new(Math.Max(capacity, 0)), values = new(Math.Max(capacity, 0));

        public float LastTime => times.Count > 0 ? times[^1] : -1;

        public float LastValue => values.Count > 0 ? values[^1] : 0;

        internal void Add(float time, float value)
        {
            times.Add(time);
            values.Add(value);
        }

        /// <summary>What stood still until now goes on from here.</summary>
        internal void HoldUntil(float time)
        {
            if (!AreFloatsEqual(time, LastTime, Tolerance)) Add(time, LastValue);
        }

        public override string ToString() => $"{targetName} Keys: {times.Count}";
    }

    /// <param name="rendererName">The renderer's path below the object for which it was recorded.</param>
    public sealed record BlendShapeRecording(string name, string rendererName, List<TargetRecording> targetRecordings)
    {
        /// <summary>The same as an animator plays it, on the object for which it was recorded.</summary>
        public ValueTrack[] ToTracks() => [.. targetRecordings.Select(target => new ValueTrack(rendererName, "blendShape." + target.targetName,
            new(target.times.Zip(target.values, (time, value) => new CurveKey(time, value)))))];

        public override string ToString() => $"{name}  Renderer: {rendererName}  Targets: {targetRecordings.Count}";
    }

    List<TargetRecording> targetRecordings = [];
    SkinnedRenderer? renderer;
    string recordingName = "";
    float recordingTime;

    public bool IsRecording { get; private set; }

    /// <param name="capacity">Keys for which there is room at once.</param>
    public void RestartRecording(Transform? rootObject, SkinnedRenderer? newRenderer, int capacity)
    {
        renderer = newRenderer ?? throw new ArgumentNullException(nameof(newRenderer));
        (recordingTime, recordingName, IsRecording) = (0, renderer.Transform.GetPath(rootObject), true);
        targetRecordings = [.. (renderer.Mesh?.BlendShapes ?? []).Select(shape => new TargetRecording(shape.Name, capacity))];
        for (int i = 0; i < targetRecordings.Count; i++) targetRecordings[i].Add(0, renderer.GetShape(i));
    }

    public void RecordState(float deltaTime)
    {
        if (!IsRecording) Log.Error("録画が開始されていません");
        else if (renderer.Alive() is not { } face) Log.Error("レンダラーが指定されていません");
        else
        {
            float end = recordingTime + deltaTime;
            for (int i = 0; i < targetRecordings.Count; i++)
            {
                var target = targetRecordings[i];
                float weight = face.GetShape(i);
                if (AreFloatsEqual(target.LastValue, weight, Tolerance)) continue;
                target.HoldUntil(recordingTime);
                target.Add(end, weight);
            }
            recordingTime = end;
        }
    }

    public BlendShapeRecording FinishAndGetRecording()
    {
        if (IsRecording)
            foreach (var target in targetRecordings) target.HoldUntil(recordingTime);
        (renderer, IsRecording) = (null, false);
        return new(recordingName, recordingName, [.. targetRecordings]);
    }

    public static bool AreFloatsEqual(float a, float b, float threshold) => MathF.Abs(a - b) <= threshold;
}
