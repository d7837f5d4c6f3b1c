namespace DALU2.Live;

/// <summary>
/// Translates between the scene's seconds and a song's ticks, measures and beats. A beat here is always a quarter of a measure.
/// </summary>
public sealed class RhythmManager : Component
{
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
    public float RhythmTimeToRealTime(int time) => MusicTimeUtil.ToRealTime(_timeResolution, _initialBpm, _bpmChanges, time);

    public int RealTimeToRhythmTime(float time) => MusicTimeUtil.FromRealTime(_timeResolution, _initialBpm, _bpmChanges, time);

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

    public float RhythmTimeToMeasure(int time) => MusicTimeUtil.GetMeasure(_timeResolution, _metreChanges, time);

    public float SceneTimeToMeasure(float sceneTime) => RhythmTimeToMeasure(RealTimeToRhythmTime(sceneTime - Offset));

    public float SceneTimeToBeat(float sceneTime) => SceneTimeToMeasure(sceneTime) * 4;

    public float BeatToSceneTime(float beat) => RhythmTimeToRealTime(MeasureToRhythmTime(beat / 4)) + Offset;
}
