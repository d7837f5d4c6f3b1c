using MessagePack;

namespace DALU2;

/// <summary>Names a sound bank, wherever its files are.</summary>
public interface IAudioEntity
{
    /// <summary>It comes from the content host; otherwise it ships with the game.</summary>
    bool IsRemoteResource { get; }

    string CueSheetName { get; }

    /// <summary>It has a wave bank beside it.</summary>
    bool UseSwb { get; }

    /// <summary>Downloads what is missing.</summary>
    Task<AudioResource> GetAudioResource();
}

public sealed class AudioEntity(string cueSheetName, bool isRemoteResource, bool useSwb) : IAudioEntity
{
    public bool IsRemoteResource { get; } = isRemoteResource;

    public string CueSheetName { get; } = cueSheetName;

    public bool UseSwb { get; } = useSwb;

    public bool IsCached => AudioResourceManager.Instance!.IsCached(this);

    public Task<AudioResource> GetAudioResource() => AudioResourceManager.Instance!.PrepareAudioResource(this);

    public async Task PlayCueOnceAsync(string? cueName, CancellationToken token = default) =>
        await (await GetAudioResource()).PlayCueOnceAsync(cueName, token);

    /// <summary>The answer is there before the sound is.</summary>
    public AudioPlayback PlayCueOnce(string? cueName)
    {
        var playback = new AudioPlayback();
        Play().Forget();
        return playback;

        async Task Play() => await (await GetAudioResource()).PlayCueOnce(playback, cueName);
    }
}

/// <summary>An entity as a server's record names it.</summary>
[MessagePackObject]
public sealed class RemoteAudioAsset : IAudioEntity
{
    [IgnoreMember] public bool IsRemoteResource => true;

    [Key("cue_sheet_name")] public string CueSheetName { get; set; } = null!;

    [Key("use_swb")] public bool UseSwb { get; set; }

    [IgnoreMember] public bool IsCached => AudioResourceManager.Instance!.IsCached(this);

    public Task<AudioResource> GetAudioResource() => AudioResourceManager.Instance!.PrepareAudioResource(this);
}

/// <summary>Entities are the same when their banks have the same name.</summary>
public sealed class AudioEntityComparer : IEqualityComparer<IAudioEntity>
{
    public static AudioEntityComparer Instance { get; } = new();

    public bool Equals(IAudioEntity? x, IAudioEntity? y) => x?.CueSheetName == y?.CueSheetName;

    public int GetHashCode(IAudioEntity obj) => obj.CueSheetName?.GetHashCode() ?? 0;
}
