namespace Engine;

/// <summary>A player that belongs to an object of the scene and falls silent with it.</summary>
public sealed class SoundSource : Component
{
    public CuePlayer Player { get; } = new();

    /// <summary>What it can play by name.</summary>
    public Dictionary<string, Cue> Cues { get; } = [];

    /// <summary>Plays the cue that it has in place of whatever it played: pressed twice, nothing sounds twice.</summary>
    public void Play()
    {
        Player.StopWithoutRelease();
        Player.Start();
    }

    /// <summary>Plays a cue from its beginning in place of whatever it played.</summary>
    public void Play(string cue)
    {
        Player.StopWithoutRelease();
        if (!Cues.TryGetValue(cue, out var found))
        {
            Log.Error($"{this} has no cue \"{cue}\".");
            return;
        }
        (Player.Cue, Player.StartTime) = (found, 0);
        Player.Start();
    }

    protected internal override void OnDestroyed() => Player.Dispose();
}
