using Content;
using Content.Banks;
using Content.Music;
using DALU2;
using Tests.Engine;
using Xunit;

namespace Tests.Cast;

public sealed class BankTests : SoundTest
{
    [Fact]
    public void Every_sound_of_buttons_and_occasions_ships_with_the_game()
    {
        string cache = Directory.CreateTempSubdirectory("vemlo-banks").FullName;
        Job[] jobs = [MusicRoom.Jobs().Single(j => j.Name == "sounds"), BankRoom.Jobs().Single(j => j.Name == "banks")];
        Resources.Replace(new Workshop(Repository.Root, cache).Run(jobs)[1].Pack);
        Directory.Delete(cache, true);

        using var taps = new CommonSeManager();
        Loop.Wait(taps.Initialize());
        var count = taps.PlayCountUpEffect();
        Assert.Equal(PlaybackStatus.Playing, count.Status);
        count.Stop();
        Step(2);

        var occasions = OneshotSeManager.Instance;
        Func<Task>[] plays =
        [
            occasions.PlaySplashSE, occasions.PlayMakeUpSE, occasions.PlayGetStorySE, occasions.PlayRankUpUserSE, occasions.PlayBoardClearSE,
            occasions.PlayAppealSE, occasions.PlayDropLargeSE, occasions.PlayDropSmallSE, occasions.PlayShine2SE, occasions.PlayEventSE,
            occasions.PlayZurvStartSE, () => occasions.PlayLiveResultSE(true), () => occasions.PlayLiveResultSE(false), occasions.PlayCardLevelUpSE,
            occasions.PlayCardBloomSE, occasions.PlayRoadFillSE, occasions.PlayRankUpIdolSE, occasions.PlayStampSE, occasions.PlayItemGetSE,
            occasions.PlayCheerSE, occasions.PlayCheerLoopSE, occasions.PlayCheerShortSE, occasions.PlayTalkResultSE, occasions.PlayDropRareSE,
            occasions.PlayChallengeStart, occasions.PlayChallengeBad, occasions.PlayChallengeSuccessSE, occasions.PlayFortuneSE, occasions.PlayPopperSE,
            occasions.PlayOodaikoSE, occasions.PlayKarutaSE, occasions.PlayCombo1SE, occasions.PlayCombo2SE, occasions.PlayCombo3SE,
            occasions.Play7thFanfareSE, occasions.Play7thFanfare2SE, occasions.Play7thLightSE, occasions.PlayFeverStartSE, occasions.PlayStepSE,
        ];
        foreach (var play in plays)
        {
            int start = Recording.Samples.Length;
            Loop.Wait(play());
            Assert.InRange(Recording.Samples[start..].ToArray().Max(), .02f, 1);
        }
    }
}
