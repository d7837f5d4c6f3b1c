namespace DALU2;

/// <summary>
/// Translates between a song's ticks, seconds and measures. Changes of tempo and metre come in their order; what is asked for before the first
/// tick follows the first tempo.
/// </summary>
public static class MusicTimeUtil
{
    const int BeatsPerMeasure = 4;

    /// <summary>How many seconds some ticks last at one tempo.</summary>
    public static float ToRealTimeSpan(int timeResolution, float bpm, int timeSpan) => timeSpan * 60f / (timeResolution * bpm);

    /// <summary>How many ticks some seconds hold at one tempo.</summary>
    public static float FromRealTimeSpan(int timeResolution, float bpm, float realTimeSpan) => timeResolution * realTimeSpan * bpm / 60;

    /// <summary>Seconds from tick 0.</summary>
    public static float ToRealTime(LiveSceneInformation liveSceneInformation, int time) =>
        ToRealTime(liveSceneInformation.TimeResolution, (float)liveSceneInformation.InitialBpm, liveSceneInformation.BpmChanges ?? [], time);

    /// <summary>The tick that is reached after some seconds.</summary>
    public static int FromRealTime(LiveSceneInformation liveSceneInformation, float time) =>
        FromRealTime(liveSceneInformation.TimeResolution, (float)liveSceneInformation.InitialBpm, liveSceneInformation.BpmChanges ?? [], time);

    /// <summary>Measures from tick 0, with the part of the last one.</summary>
    public static float GetMeasure(LiveSceneInformation liveSceneInformation, int time) =>
        GetMeasure(liveSceneInformation.TimeResolution, liveSceneInformation.MetreChanges ?? [], time);

    public static float ToRealTime(int timeResolution, float bpm, List<BpmChange> changes, int time)
    {
        float seconds = 0;
        int start = 0;
        foreach (var change in changes)
        {
            if (time < change.Time) break;
            seconds += (change.Time - start) * 60f / bpm / timeResolution;
            (start, bpm) = (change.Time, change.Value);
        }
        return seconds + (time - start) * 60f / bpm / timeResolution;
    }

    public static int FromRealTime(int timeResolution, float bpm, List<BpmChange> changes, float time)
    {
        float seconds = 0;
        int start = 0;
        foreach (var change in changes)
        {
            float next = seconds + (change.Time - start) * 60f / (bpm * timeResolution);
            if (time < next) break;
            (start, seconds, bpm) = (change.Time, next, change.Value);
        }
        return start + (int)MathF.Floor(bpm * ((time - seconds) * timeResolution) / 60);
    }

    public static float GetMeasure(int timeResolution, List<MetreChange> changes, int time)
    {
        int length = BeatsPerMeasure * timeResolution, first = 0, ticks = 0;
        foreach (var change in changes)
        {
            int next = ticks + (change.MeasureNumber - first) * length;
            if (time < next) break;
            (first, ticks, length) = (change.MeasureNumber, next, change.MeasureLength);
        }
        return (time - ticks) / (float)length + first;
    }
}
