using R3;

namespace DALU2;

public partial class CueSheetHandler
{
    /// <summary>One cue with a player of its own. After its disposal it is silent and harmless.</summary>
    public sealed class CueHandler : IDisposable
    {
        Playback playback;
        int pausedTime;
        float volume = 1;

        internal CueHandler(CueSheetHandler cueSheetHandler, string? cueName, bool enableAudioSyncedTimer, bool useLowLatencyVoicePool)
        {
            (CueSheetHandler, CueName) = (cueSheetHandler, cueName);
            (EnableAudioSyncedTimer, UseLowLatencyVoicePool) = (enableAudioSyncedTimer, useLowLatencyVoicePool);
            Player = new();
            LoadCue();
        }

        public CueSheetHandler CueSheetHandler { get; }

        public string? CueName { get; }

        /// <summary>Remembered only: every sound is heard as soon as the device allows it.</summary>
        public bool UseLowLatencyVoicePool { get; }

        /// <summary>Remembered only: every time is that of what is heard.</summary>
        public bool EnableAudioSyncedTimer { get; }

        public bool IsLoaded { get; private set; }

        /// <summary>Null after the disposal.</summary>
        public CuePlayer? Player { get; private set; }

        public void LoadCue()
        {
            if (IsLoaded || Player == null) return;
            Player.Cue = CueSheetHandler.bank?.Cue(CueName)
                ?? throw new KeyNotFoundException($"The sound bank \"{CueSheetHandler.Resource.CueSheetName}\" has no cue \"{CueName}\".");
            IsLoaded = true;
        }

        public void SetCategory(string categoryName)
        {
            if (Player != null) Player.Category = categoryName;
        }

        /// <summary>For what is started afterwards.</summary>
        public void SetLoop(bool loop)
        {
            if (Player != null) Player.Loop = loop;
        }

        public float GetVolume() => Player == null ? 0 : volume;

        /// <param name="updateAll">Also for what is playing already.</param>
        public void SetVolume(float volume, bool updateAll)
        {
            if (Player == null) return;
            Player.Volume = this.volume = volume;
            if (updateAll) Player.UpdateAll();
        }

        /// <summary>How loud one channel of the sound is on each speaker, also for what is playing already. The other channel stays as it is.</summary>
        public void SetVolumeManually(int channel, float volume, float leftVolume, float rightVolume)
        {
            if (Player == null) return;
            this.volume = volume;
            Player.SetSendLevel(channel, volume * leftVolume, volume * rightVolume);
            Player.UpdateAll();
        }

        /// <param name="initialTime">Seconds into the sound.</param>
        public void Play(float initialTime) => PlayBack(initialTime);

        public Playback PlayBack(float initialTime)
        {
            if (Player == null) return default;
            SetTime(initialTime);
            return playback = Player.Start();
        }

        /// <summary>A prepared sound that waits for <see cref="Resume"/> counts as well.</summary>
        public bool IsPlaying() => Player != null && playback.Status == PlaybackStatus.Playing;

        public bool IsPlayEnd() => Player?.Status == PlayerStatus.PlayEnd;

        public void Prepare(float initialTime)
        {
            if (Player == null) return;
            SetTime(initialTime);
            playback = Player.Prepare();
        }

        /// <summary>Ends when the sound could begin at once.</summary>
        /// <exception cref="CueSheetLoadFailedException">It can't be played.</exception>
        public async Task PrepareAsync(float initialTime)
        {
            Prepare(initialTime);
            await WaitUntilPrepared();
            if (Player?.Status == PlayerStatus.Error)
                throw new CueSheetLoadFailedException($"The cue \"{CueName}\" of \"{CueSheetHandler.Resource.CueSheetName}\" can't be played.");
        }

        /// <summary>Ends when the sound begins, or when it can't.</summary>
        public async Task PlayAsync(float initialTime)
        {
            Prepare(initialTime);
            await WaitUntilPrepared();
            Resume();
        }

        /// <summary>Once for each time that the cue ends by itself.</summary>
        public Observable<Unit> PlayEndEvent() =>
            Observable.EveryUpdate().Select(_ => IsPlayEnd()).DistinctUntilChanged().Where(ended => ended).AsUnitObservable();

        /// <summary>Also ends when the cue was stopped, failed or disposed of: then it won't end any more.</summary>
        public async Task WaitForPlayEnd(CancellationToken token = default) =>
            await Frames.Until(() => Player?.Status is not (PlayerStatus.Playing or PlayerStatus.Preparing), token);

        /// <summary>Silent from now on, and ready to go on from here.</summary>
        public void Pause()
        {
            if (!IsPlaying()) return;
            pausedTime = (int)(playback.Time * 1000);
            Player!.Stop();
            SetTime(pausedTime);
            playback = Player.Prepare();
        }

        public void Resume() => playback.Resume();

        public async Task ResumeAsync()
        {
            if (IsPlayEnd()) return;
            await WaitUntilPrepared();
            Resume();
        }

        public void Stop() => Player?.Stop();

        /// <param name="time">Milliseconds.</param>
        public void SetTime(int time)
        {
            if (Player != null) Player.StartTime = time;
        }

        /// <param name="time">Seconds, cut to whole milliseconds.</param>
        public void SetTime(float time) => SetTime((int)MathF.Floor(time * 1000));

        /// <returns>Seconds; 0 while nothing was prepared or played.</returns>
        public float CalculateCueLength()
        {
            var (frames, rate) = playback.Format;
            if (rate != 0) return frames / (float)rate;
            DaluFramework.DaluLogger.LogError("GetFormatInfo Failed");
            return 0;
        }

        /// <summary>Seconds into the sound that are heard now.</summary>
        public float GetTime() => (float)playback.Time;

        public void Dispose()
        {
            Player?.Dispose();
            Player = null;
        }

        async Task WaitUntilPrepared()
        {
            var waiting = playback;
            await Frames.Until(() => waiting.Status != PlaybackStatus.Preparing || Player == null);
        }
    }
}
