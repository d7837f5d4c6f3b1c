namespace Vemlo;

/// <summary>Tells when the demonstration of an exercise begins and when it ends, however the time has come there.</summary>
public sealed class TrainingDemoTrack : Track
{
    public TrainingDemoMixer Template { get; } = new();

    /// <summary>Every mixer tells it on the template's streams.</summary>
    protected override MixerBehaviour CreateMixer() => Template.Copy();
}

public sealed class TrainingDemoPlayableAsset : ClipAsset<TrainingDemoBehavior>;

public sealed class TrainingDemoBehavior : ClipBehaviour
{
    /// <summary>The exercise that is shown.</summary>
    public TrainingModel TrainingModel { get; set; } = null!;
}

public sealed class TrainingDemoMixer : MixerBehaviour
{
    TrainingModel? current;

    public Subject<TrainingModel> TrainingDemoStartEvent { get; } = new();

    public Subject<TrainingModel> TrainingDemoEndEvent { get; } = new();

    protected override void OnFrame(in TimelineFrame frame)
    {
        TrainingModel? shown = null;
        foreach (var input in Inputs)
            if (input.Weight > 0 && input.Behaviour is TrainingDemoBehavior demo) shown = demo.TrainingModel;
        if (shown == current) return;
        var before = current;
        current = shown;
        if (before != null) TrainingDemoEndEvent.OnNext(before);
        if (shown != null) TrainingDemoStartEvent.OnNext(shown);
    }
}
