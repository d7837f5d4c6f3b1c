using Content.Motions;
using Gallery;
using Tavit.SceneObjectExtensions;
using Vemlo;

namespace Tests.App.Play;

/// <summary>Clips are made for a man of 1.72 m. On the stage they are played by ten others.</summary>
public sealed class FeetTests : WorldTest
{
    /// <summary>Metres that a foot or a hand may move while it carries him, as in the clips themselves.</summary>
    const float MostSlide = .006f;
    const float Step = 1 / 12f;

    static readonly string[] Limbs = ["LeftToeBase", "RightToeBase", "LeftHand", "RightHand"];

    [Fact]
    public void Feet_that_stand_stay_whoever_stands_on_them()
    {
        ShippedContent.Open();
        Loop.Wait(TrainedPlayer.OpenContent());
        using var assets = new LiveResourceHandler();
        var exercises = Loop.Wait(TrainedPlayer.LoadMovements(assets));
        var parts = Repertoire.Files("exercises").SelectMany(Repertoire.Exercises).ToDictionary(part => part.Name);
        var stage = Loop.Wait(LiveSceneView.LoadAsync());
        stage.SetSceneType(LiveSceneType.Training);
        List<string> slides = [];
        foreach (var man in MasterManager.Instance.Database.CharacterTable.All)
        {
            Loop.Wait(stage.LoadCharacter(man, null));
            Transform[] limbs = [.. Limbs.Select(name => stage.CurrentCharacterAnimator!.Object.FindChildByName(name)!)];
            foreach (var exercise in exercises.Where(exercise => exercise.StretchAnimationClip == null))
            {
                stage.SetTrainingAnimationId(exercise.Row.Id);
                stage.UpdateSceneState();
                AnimationClip[] clips = [.. exercise.StartAnimationClips, .. exercise.LoopAnimationClips, .. exercise.EndAnimationClips];
                foreach (var clip in clips)
                {
                    float most = Measure(stage, clip, new(parts[clip.Name].Motion), limbs);
                    if (most > MostSlide) slides.Add($"{man.Name}, {clip.Name}: {most * 1000:0} mm");
                }
            }
        }
        Assert.Empty(slides);
    }

    static float Measure(LiveSceneView stage, AnimationClip clip, Contacts contacts, Transform[] limbs)
    {
        var state = stage.CurrentCharacterAnimator!.Play(clip);
        state.Speed = 0;
        float most = 0;
        var planted = new Vector3?[limbs.Length];
        for (float time = 0; time < clip.Length; time += Step)
        {
            state.Time = time;
            Loop.Step();
            for (int i = 0; i < limbs.Length; i++)
            {
                var place = limbs[i].Position with { Y = 0 };
                bool stays = i < 2 ? contacts.StandsOnFoot(i, time) : contacts.LeansOnHand(i - 2, time);
                planted[i] = stays ? planted[i] ?? place : null;
                if (planted[i] is { } before) most = MathF.Max(most, Vector3.Distance(before, place));
            }
        }
        return most;
    }
}
