namespace Engine;

/// <summary>A player that belongs to an object of the scene and falls silent with it.</summary>
public sealed class SoundSource : Component
{
    public CuePlayer Player { get; } = new();

    protected internal override void OnDestroyed() => Player.Dispose();
}
