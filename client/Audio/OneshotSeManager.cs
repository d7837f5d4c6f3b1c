/*
 * Plays effects from banks that ship with the game, none of which has a wave bank. Most methods go
 * through Play, which takes one name for both the bank and its cue, while the office and live
 * result sounds choose a cue from a shared bank. Methods that return a task let the caller wait,
 * and the void ones start the sound and forget it. The count-up handles its bank itself, because
 * it joins two sounds and its loop lasts until the caller stops it.
 */
namespace DALU2;

/// <summary>The sounds of special occasions, each loaded for the one time that it plays. The tasks end when the sound does.</summary>
public sealed class OneshotSeManager
{
    public static readonly AudioResource FullComboCueSheet = Sheet("MusicGame/full_combo"), LiveResultCueSheet = Sheet("MusicGame/live_result");

    /// <summary>Its file lies beside the folder that its name tells.</summary>
    public static readonly AudioResource OfficeCueSheet = new("SystemSE/MusicGame/office", "Sound/Builtin/SystemSE/office.scb", null);

    /// <summary>How long the count-up's opening sounds before its loop takes over.</summary>
    const double CountupOpening = .985;

    public static OneshotSeManager Instance { get; } = new();

    public Task PlaySplashSE() => Sheet("splash").PlayCueOnceAsync("");

    public Task PlayLiveResultSE(bool isSuccess) => LiveResultCueSheet.PlayCueOnceAsync(isSuccess ? "se_live_success" : "se_live_finish");

    public void PlayOfficeRankUpSE() => OfficeCueSheet.PlayCueOnceAsync("se_office_levelup").Forget();

    public void PlayDivisionLevelUpSE() => OfficeCueSheet.PlayCueOnceAsync("se_division_levelup").Forget();

    public void PlayShopSE() => OfficeCueSheet.PlayCueOnceAsync("se_shopping").Forget();

    public Task PlayMakeUpSE() => OfficeCueSheet.PlayCueOnceAsync("se_makeup");

    public Task PlayCardLevelUpSE() => Play("se_levelup_card");

    public Task PlayCardBloomSE() => Play("se_bloom");

    public Task PlayGetStorySE() => Play("se_get_story");

    public Task PlayRoadFillSE() => Play("se_road_fill");

    public Task PlayRankUpIdolSE() => Play("se_rankup_idol");

    public Task PlayRankUpUserSE() => Play("se_rankup_user");

    public Task PlayStampSE() => Play("se_stamp");

    public Task PlayBoardClearSE() => Play("se_boardclear");

    public Task PlayItemGetSE() => Play("se_item_get");

    public Task PlayCheerSE() => Play("se_cheer");

    public Task PlayCheerLoopSE() => Play("se_cheer_loop");

    public Task PlayCheerShortSE() => Play("se_cheer_short");

    public Task PlayAppealSE() => Play("se_appeal");

    public Task PlayTalkResultSE() => Play("se_talk_result");

    public Task PlayDropLargeSE() => Play("se_drop_large");

    public Task PlayDropSmallSE() => Play("se_drop_small");

    public Task PlayDropRareSE() => Play("se_drop_rare");

    public Task PlayShine2SE() => Play("se_shine2");

    public Task PlayEventSE() => Play("se_event");

    public Task PlayChallengeStart() => Play("se_challenge_start");

    public Task PlayChallengeBad() => Play("se_challenge_bad");

    public Task PlayFortuneSE() => Play("se_fortune");

    public Task PlayPopperSE() => Play("se_cracker");

    public Task PlayOodaikoSE() => Play("se_oodaiko");

    public Task PlayKarutaSE() => Play("se_karuta");

    public Task PlayCombo1SE() => Play("se_combo1");

    public Task PlayCombo2SE() => Play("se_combo2");

    public Task PlayCombo3SE() => Play("se_combo3");

    /// <summary>An opening, then a loop that the caller stops.</summary>
    public async Task<Playback> PlayCountupLoopSE()
    {
        // The loop's bank is loaded before the opening starts, so that this load can't leave a gap
        // between the two sounds.
        var sheet = await Sheet("se_countup_loop2").LoadCueSheetAsync();
        var loop = sheet.LoadCueHandler("se_countup_loop2");
        // Has to come before PlayBack, since it only affects what is started afterwards.
        loop.SetLoop(true);
        // Not awaited, because the loop's start is timed by CountupOpening and not by the end of
        // the opening's task.
        Play("se_countup_loop1").Forget();
        await Frames.Delay(CountupOpening);
        var playback = loop.PlayBack(0);
        // Goes on after the return, so the caller gets the playback at once while the bank stays
        // loaded.
        ReleaseAfter().Forget();
        return playback;

        async Task ReleaseAfter()
        {
            // The looping cue ends when it is stopped, and only then may the sheet go: disposing
            // of it also disposes of the loop's player, which would cut the sound off.
            await loop.WaitForPlayEnd();
            sheet.Dispose();
        }
    }

    public Task Play7thFanfareSE() => Play("se_7th_fanfare");

    public Task Play7thFanfare2SE() => Play("se_7th_fanfare2");

    public Task Play7thLightSE() => Play("se_7th_light");

    public AudioPlayback Play7thRouletteSE() => Sheet("se_7th_roulette").PlayCueOnce("se_7th_roulette");

    public Task PlayChallengeSuccessSE() => Play("se_challenge_success");

    public Task PlayFeverStartSE() => Play("se_fever_start");

    public Task PlayZurvStartSE() => Play("se_zurv_start");

    public Task PlayStepSE() => Play("se_step");

    public Task PlayShutterSE() => Play("se_shutter");

    /// <summary>Most banks hold one cue, named like themselves.</summary>
    static Task Play(string name) => Sheet(name).PlayCueOnceAsync(name);

    /// <summary>
    /// The name goes into both the bank's name and its path: "se_step" gives "SystemSE/se_step" and
    /// "Sound/Builtin/SystemSE/se_step.scb". A bank whose file lies elsewhere, like the office one,
    /// needs its AudioResource written out.
    /// </summary>
    static AudioResource Sheet(string name) => new($"SystemSE/{name}", $"Sound/Builtin/SystemSE/{name}.scb", null);
}
