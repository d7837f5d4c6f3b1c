using Tavit.LipSync;

namespace Vemlo;

/// <summary>The mouth of the instructor on the stage. It follows one voice at a time: a new one silences the one before.</summary>
public sealed class VemloLipSyncher : LipSyncher
{
    /// <summary>Nothing: the stage sets it up with every instructor that it shows.</summary>
    protected override void OnStarted() { }

    /// <param name="player">The player that is about to speak, or none.</param>
    public void ChangeAudioSource(CuePlayer? player)
    {
        if (_player != null)
        {
            _player.StopWithoutRelease();
            audioAnalyzer.Detach();
        }
        _player = player;
        if (player != null) audioAnalyzer.Attach(player);
    }
}
