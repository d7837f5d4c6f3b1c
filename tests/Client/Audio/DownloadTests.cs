using DALU2;

namespace Tests.Client;

/// <summary>Sounds that come from a host of their own.</summary>
public sealed class DownloadTests : AudioTest, IDisposable
{
    readonly ContentServer server;

    public DownloadTests()
    {
        server = new(Host(""));
        Manager.SetHost(server.Address);
    }

    public new void Dispose()
    {
        server.Dispose();
        base.Dispose();
    }

    static readonly AudioEntity Song = new("songs/1", isRemoteResource: true, useSwb: true),
        Voice = new("voices/1/v_1_a", isRemoteResource: true, useSwb: false);

    [Fact]
    public void Missing_files_are_counted_fetched_and_kept()
    {
        PublishFile("songs/1.scb", new byte[300]);
        PublishFile("songs/1.swb", new byte[5000]);
        PublishFile("voices/1/v_1_a.scb", new byte[100]);
        LoadCatalog();
        var shares = new Shares();
        Assert.Equal(5400, Manager.GetDownloadSize([Song, Voice, new AudioEntity("SystemSE/common", isRemoteResource: false, useSwb: false)]));
        Loop.Wait(Manager.Download([Song, Voice, Song], shares));
        Assert.Equal((0, 5300, true), (Manager.GetDownloadSize([Song, Voice]), Manager.GetCachedSize([Song]), Song.IsCached));
        Assert.Equal(1, shares.Seen[^1]);
        Assert.Equal(shares.Seen.Order(), shares.Seen);

        // A new version of one file: only that is fetched again.
        PublishFile("songs/1.scb", new byte[301]);
        LoadCatalog();
        Assert.Equal(301, Manager.GetDownloadSize([Song, Voice]));
    }

    /// <summary>Its list names a sound that the old file doesn't have, so one new file alone is of no use.</summary>
    [Theory]
    [InlineData("1.scb")]
    [InlineData("1.swb")]
    public void A_song_can_be_played_until_all_of_its_new_version_has_come(string late)
    {
        Publish("songs/1", .2f);
        LoadCatalog();
        Assert.Equal(["song"], Cues());
        Publish("songs/1", .3f, cue: "other");
        LoadCatalog();
        server.Faults[late] = Answer.Missing;
        int asked = server.Requests.Count + 2;
        Assert.Equal(["song"], Cues());
        // A failure is told at once, so the host may only now hear of the other file.
        Await(() => server.Requests.Count == asked);
        // The host that failed isn't asked again for a while, unless a catalog has come from it.
        Loop.Wait(Manager.Download([Song]));
        Assert.Equal(["song"], Cues());
        Assert.Equal(asked, server.Requests.Count);
        LoadCatalog();
        Loop.Wait(Manager.Download([Song]));
        Assert.True(server.Requests.Count > asked);
        Assert.Equal(["song"], Cues());

        server.Faults.Clear();
        LoadCatalog();
        Assert.Equal(["other"], Cues());
        Assert.Equal(2, Directory.EnumerateFiles(Path.Combine(FileDownloader.BasePath, "Audio", "songs"), "*", SearchOption.AllDirectories).Count());

        static IEnumerable<string> Cues()
        {
            var resource = Loop.Wait(Song.GetAudioResource());
            using var sheet = Loop.Wait(resource.LoadCueSheetAsync());
            return SoundBank.Find(Song.CueSheetName)!.Cues.Select(cue => cue.Settings.Name);
        }
    }

    /// <summary>The host is away, or has the words of another version of the game already. Nobody is kept from his training by that.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Lines_and_songs_that_are_here_are_heard_whatever_the_host_has(bool isAway)
    {
        foreach (string name in (string[])["songs/1", "voices/1/v_1_a", "voices/1/v_1_b", "voices/1/v_1_silence"]) PublishLine(name);
        LoadCatalog();
        Loop.Wait(Manager.PrepareAudioResource("songs/1", useSwb: false));
        Prepare("v_1_a");
        if (isAway) server.Faults[""] = Answer.Missing;
        else
        {
            foreach (string gone in (string[])["songs/1.scb", "voices/1/v_1_a.scb", "voices/1/v_1_b.scb"]) Withdraw(gone);
            LoadCatalog();
        }
        Loop.Wait(Manager.PrepareAudioResource("songs/1", useSwb: false));
        using var voice = Prepare("v_1_a", "v_1_b");
        Assert.Equal(["v_1_a", "v_1_silence"], new[] { "v_1_a", "v_1_b" }.Select(line => voice.Play(line)!.Player!.Cue!.Settings.Name));
    }

    /// <summary>He may hold the training in the very moment in which the instructor opens his mouth.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(10)]
    public void A_line_goes_on_after_a_pause_however_little_of_it_was_heard(int frames)
    {
        foreach (string name in (string[])["voices/1/v_1_a", "voices/1/v_1_silence"]) PublishLine(name);
        LoadCatalog();
        using var voice = Prepare("v_1_a");
        voice.Play("v_1_a");
        Step(frames);
        voice.Pause();
        Step(5);
        Assert.Equal(0, Now);
        voice.Resume();
        Step(5);
        Assert.Equal(.1f, Now, 1e-3f);
    }

    void PublishLine(string name)
    {
        var bank = new AssetPack();
        string cue = Path.GetFileName(name);
        SoundBank.WriteList(bank, new CueSettings(cue, "Tests"));
        bank.Add(cue, AssetType.Sound, Wav(1, _ => .1f));
        PublishFile($"{name}.scb", bank.ToBytes());
    }

    static Vemlo.TalkVoiceHandler Prepare(params string[] lines)
    {
        var voice = new Vemlo.TalkVoiceHandler(lines, new SceneObject("mouth").Add<Vemlo.VemloLipSyncher>());
        Loop.Wait(voice.PrepareAsync());
        return voice;
    }

    [Fact]
    public void A_damaged_bank_is_fetched_anew_the_next_time()
    {
        Publish("songs/1", .2f);
        LoadCatalog();
        var resource = Loop.Wait(Song.GetAudioResource());
        File.WriteAllBytes(resource.SCBPath, new byte[40]);
        var fault = Assert.Throws<CueSheetLoadFailedException>(() => Loop.Wait(resource.LoadCueSheetAsync()));
        Assert.Contains(resource.SCBPath, fault.Message);
        Assert.False(Song.IsCached);
        using var sheet = Loop.Wait(Loop.Wait(Song.GetAudioResource()).LoadCueSheetAsync());
        Assert.True(sheet.IsLoaded);
    }

    /// <summary>Its length is right, so only its version tells. A decoder may never find the end of such a file.</summary>
    [Fact]
    public void A_sound_with_a_wrong_bit_is_neither_taken_nor_kept()
    {
        Publish("songs/1", .2f);
        LoadCatalog();
        string published = Directory.EnumerateFiles(Host("VemloAudio/songs"), "1.swb.*").Single();
        byte[] whole = File.ReadAllBytes(published);
        File.WriteAllBytes(published, Damaged());
        Assert.Throws<FileDownloadFailedException>(() => Loop.Wait(Song.GetAudioResource()));
        Assert.False(Song.IsCached);

        // One that an earlier run has fetched, and the disk has spoiled since.
        File.WriteAllBytes(published, whole);
        string kept = Path.Combine(FileDownloader.BasePath, "Audio/songs/1.swb", published[(published.LastIndexOf('.') + 1)..]);
        Directory.CreateDirectory(Path.GetDirectoryName(kept)!);
        File.WriteAllBytes(kept, Damaged());
        Loop.Wait(Song.GetAudioResource());
        Assert.Equal(whole, File.ReadAllBytes(kept));

        byte[] Damaged() => [.. whole[..^1], (byte)(whole[^1] ^ 1)];
    }

    [Fact]
    public void A_catalog_that_cant_be_had_leaves_the_one_in_use()
    {
        Publish("songs/1", .2f);
        string version = LoadCatalog();
        foreach (string? other in (string?[])["0123456789abcdef", null, ""])
        {
            Assert.Throws<CatalogLoadFailedException>(() => Loop.Wait(Manager.LoadCatalog(other)));
            Assert.Equal((version, true), (Manager.CurrentLoadedCatalogVersion, Manager.GetDownloadSize([Song]) > 0));
        }
        // The next start finds it without the network.
        Manager.ClearCatalog();
        File.Delete(Host($"VemloAudio/Catalogs/{version}"));
        Loop.Wait(Manager.LoadCachedCatalog());
        Assert.Equal(version, Manager.CurrentLoadedCatalogVersion);
    }

    /// <summary>Or the title could never be passed again.</summary>
    [Fact]
    public void A_kept_catalog_that_cant_be_read_counts_as_none()
    {
        Publish("songs/1", .2f);
        string version = LoadCatalog(), kept = Path.Combine(FileDownloader.BasePath, "Audio", "catalog", version);
        File.WriteAllBytes(kept, [0xC1, 1, 2]);
        Manager.ClearCatalog();
        Loop.Wait(Manager.LoadCachedCatalog());
        Assert.False(Manager.IsCatalogLoaded);
        Assert.False(File.Exists(kept));
        Loop.Wait(Manager.LoadCatalog(version));
        Assert.True(Manager.IsCatalogLoaded);
    }

    sealed class Shares : IProgress<float>
    {
        public List<float> Seen { get; } = [];

        public void Report(float value) => Seen.Add(value);
    }
}
