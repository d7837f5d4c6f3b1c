namespace DALU2.Live;

/// <summary>
/// Translates between the scene's seconds and a song's ticks, measures and beats. A beat here is always a quarter of a measure.
/// </summary>
public sealed class RhythmManager : Component
{
    public sealed class BpmChange
    {
        /// <summary>In ticks.</summary>
        [Authored] public int Time;
        [Authored] public float Value;
    }

    public sealed class MetreChange
    {
        [Authored] public int MeasureNumber;
        /// <summary>Ticks in each measure from there on.</summary>
        [Authored] public int MeasureLength;
    }

    [Authored] float _initialBpm = 60;
    [Authored] List<BpmChange> _bpmChanges = [];
    [Authored] List<MetreChange> _metreChanges = [];
    /// <summary>Ticks in a beat.</summary>
    [Authored] int _timeResolution = 240;
    /// <summary>Frames of the scene before tick 0.</summary>
    [Authored] float _liveSceneOffset, _chartOffset;

    public float InitialBpm { get => _initialBpm; set => _initialBpm = value; }

    /// <summary>Takes the even beat of a song that begins with the scene.</summary>
    /// <param name="leadIn">Seconds before the first beat.</param>
    public void Follow(float bpm, float leadIn)
    {
        (_initialBpm, _liveSceneOffset, _chartOffset) = (bpm, leadIn * LiveTimelineManager.FramesPerSecond, 0);
        _bpmChanges.Clear();
        _metreChanges.Clear();
    }

    float Offset => (_liveSceneOffset + _chartOffset) / LiveTimelineManager.FramesPerSecond;

    /// <summary>Seconds from tick 0.</summary>
    public float RhythmTimeToRealTime(int time)
    {
        float bpm = _initialBpm, seconds = 0;
        int start = 0;
        foreach (var change in _bpmChanges)
        {
            if (time < change.Time) break;
            seconds += (change.Time - start) * 60 / bpm / _timeResolution;
            (start, bpm) = (change.Time, change.Value);
        }
        return seconds + (time - start) * 60 / bpm / _timeResolution;
    }

    public int RealTimeToRhythmTime(float time)
    {
        float bpm = _initialBpm, seconds = 0;
        int start = 0;
        foreach (var change in _bpmChanges)
        {
            float next = seconds + (change.Time - start) * 60 / (bpm * _timeResolution);
            if (time < next) break;
            (start, seconds, bpm) = (change.Time, next, change.Value);
        }
        return start + (int)MathF.Floor(bpm * ((time - seconds) * _timeResolution) / 60);
    }

    public int MeasureToRhythmTime(float measure)
    {
        int length = 4 * _timeResolution, first = 0, ticks = 0;
        foreach (var change in _metreChanges)
        {
            if (measure < change.MeasureNumber) break;
            ticks += length * (change.MeasureNumber - first);
            (first, length) = (change.MeasureNumber, change.MeasureLength);
        }
        return ticks + (int)MathF.Floor((measure - first) * length);
    }

    public float RhythmTimeToMeasure(int time)
    {
        int length = 4 * _timeResolution, first = 0, ticks = 0;
        foreach (var change in _metreChanges)
        {
            int next = ticks + (change.MeasureNumber - first) * length;
            if (time < next) break;
            (first, ticks, length) = (change.MeasureNumber, next, change.MeasureLength);
        }
        return (time - ticks) / (float)length + first;
    }

    public float SceneTimeToMeasure(float sceneTime) => RhythmTimeToMeasure(RealTimeToRhythmTime(sceneTime - Offset));

    public float SceneTimeToBeat(float sceneTime) => SceneTimeToMeasure(sceneTime) * 4;

    public float BeatToSceneTime(float beat) => RhythmTimeToRealTime(MeasureToRhythmTime(beat / 4)) + Offset;
}
