/*
 * Holds separate volumes for music, effects and voices, which start at their defaults and are
 * loaded and saved together. Each one has a key for its level and a key for its muting. Loading
 * and saving must name the same pairs, or a saved setting isn't found again.
 */
namespace DALU2;

/// <summary>The shared library's volumes during a song.</summary>
public sealed class MusicGamePlayConfig
{
    public const int DefaultBgmVolumeValue = 70, DefaultSeVolumeValue = 50, DefaultVoiceVolumeValue = 50;

    public Volume BgmVolume { get; } = new(DefaultBgmVolumeValue);

    public Volume SeVolume { get; } = new(DefaultSeVolumeValue);

    public Volume VoiceVolume { get; } = new(DefaultVoiceVolumeValue);

    public void LoadPreferences()
    {
        BgmVolume.Load("MusicGame-BgmVolume", "MusicGame-BgmMute");
        VoiceVolume.Load("MusicGame-VoiceVolume", "MusicGame-VoiceMute");
        SeVolume.Load("MusicGame-SeVolume", "MusicGame-SeMute");
    }

    public void SavePreferences()
    {
        BgmVolume.Save("MusicGame-BgmVolume", "MusicGame-BgmMute");
        VoiceVolume.Save("MusicGame-VoiceVolume", "MusicGame-VoiceMute");
        SeVolume.Save("MusicGame-SeVolume", "MusicGame-SeMute");
    }
}
