/*
 * Builds the sound banks from their sources, ships them and plays the sounds through the game's
 * own managers, checking in the recording that each can be heard without reaching full level.
 * HearOut steps the loop until a sound has come and gone, so one sound doesn't run into the
 * measurement of the next.
 */
using System.Diagnostics;
using System.Reflection;
using Content;
using Content.Banks;
using Content.Music;
using DALU2;

namespace Tests.Cast;

public sealed class BankTests : SoundTest
{
    [Fact]
    public void Every_sound_of_buttons_and_occasions_ships_with_the_game()
    {
        string cache = Directory.CreateTempSubdirectory("vemlo-banks").FullName;
        // The order matters: the result at index 1, the banks, is the pack that gets shipped.
        Job[] jobs = [MusicRoom.Jobs().Single(j => j.Name == "sounds"), BankRoom.Jobs().Single(j => j.Name == "banks")];
        Resources.Replace(new Workshop(Repository.Root, cache).Run(jobs)[1].Pack);
        Directory.Delete(cache, true);

        using var taps = new CommonSeManager();
        Loop.Wait(taps.Initialize());
        var count = taps.PlayCountUpEffect();
        Assert.Equal(PlaybackStatus.Playing, count.Status);
        count.Stop();
        Step(2);

        // Reflection picks up new Play methods by themselves. Those with parameters run twice,
        // with false and then true for each parameter, so a parameter of another type would make
        // Invoke throw.
        foreach (var sound in typeof(OneshotSeManager)
            .GetMethods(BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly)
            .Where(method => method.Name.StartsWith("Play")))
            foreach (object choice in sound.GetParameters().Length == 0 ? [false] : (object[])[false, true])
            {
                object? begun = sound.Invoke(OneshotSeManager.Instance, [.. sound.GetParameters().Select(_ => choice)]);
                // A sound handed out as a playback doesn't end by itself and has to be stopped, or
                // HearOut would go on hearing it.
                if (begun is Task<Playback> endless)
                {
                    var loop = Loop.Wait(endless);
                    Step(30);
                    loop.Stop();
                }
                float loudest = HearOut();
                Assert.True(loudest is > .02f and < 1, $"{sound.Name}: {loudest}");
            }
    }

    /// <summary>Waits until something is heard and has died away.</summary>
    float HearOut()
    {
        float loudest = 0;
        var patience = Stopwatch.StartNew();
        // It is loaded beside the game, which takes its time on a busy machine.
        for (int rounds = 0; rounds < 100 && patience.Elapsed.TotalSeconds < 30; rounds += loudest > 0 ? 1 : 0)
        {
            int start = Recording.Samples.Length;
            Step(20);
            float now = Recording.Samples[start..].ToArray().Max();
            if (now == 0 && loudest > 0) break;
            loudest = Math.Max(loudest, now);
            if (loudest == 0) Thread.Sleep(5);
        }
        return loudest;
    }
}
