/*
 * Shows one character at a time on a live stage and lets the keyboard step through characters and
 * scene types. The fields who and scene decide what is seen; Show reads them and does the whole
 * work of loading, posing and starting a motion. Build calls it once, MeasureChange after moving
 * who on by one, and Keys when an arrow is pressed. Show also rewrites motion, which Return plays
 * again.
 */
using System.Diagnostics;
using DALU2;
using Character = Vemlo.Character;
using LiveResourceHandler = Vemlo.LiveResourceHandler;

namespace Gallery;

/// <summary>
/// Any instructor in any scene: the arrows lead to the next ones, Return plays his motion. "--who 51 --scene Talk --motion wave_51" begins with
/// that one, "--then folded_51,wave_51" lets each of these cut off the one before after two seconds, "--exercise 111" shows him at that one,
/// "--start training_start_51" how he goes to work, "--changes 20" tells what it costs to put the next ones in his place.
/// </summary>
public sealed class Instructor : StageExhibit
{
    public override string About => "Any instructor in any scene; the arrows lead to the next ones.";

    LiveSceneView stage = null!;
    Character[] everyone = [];
    int who;
    LiveSceneType scene;
    string motion = "";

    public override async Task Build()
    {
        MasterManager.Instance.Initialize();
        await TrainedPlayer.OpenContent();
        everyone = [.. MasterManager.Instance.Database.CharacterTable.All];
        // FindIndex gives -1 when "--who" is absent or unknown, and Max turns that into 0, the
        // first character of the table.
        who = Math.Max(0, Array.FindIndex(everyone, c => $"{c.Id}" == Option("--who")));
        scene = Enum.Parse<LiveSceneType>(Option("--scene") ?? "Home");
        stage = await LiveSceneView.LoadAsync();
        new SceneObject("Keys").Add<Keys>().Exhibit = this;
        await Show();
        for (int i = Number("--changes", 0); i > 0; i--) await MeasureChange();
    }

    /// <summary>
    /// Moves on by one, from the last to the first, and times a complete Show.
    /// </summary>
    async Task MeasureChange()
    {
        who = (who + 1) % everyone.Length;
        var work = Environment.CpuUsage.TotalTime;
        long start = Stopwatch.GetTimestamp();
        await Show();
        // The parts of the text are worked out from left to right, so the full collection that
        // GetTotalMemory(true) asks for comes after both times are read. The processor time counts
        // all threads and can be more than the time that passed. Shifting by 20 turns bytes into
        // MiB.
        Console.WriteLine($"{everyone[who].Name}: {Stopwatch.GetElapsedTime(start).TotalMilliseconds:0} ms, "
            + $"{(Environment.CpuUsage.TotalTime - work).TotalMilliseconds:0} ms of all cores, {GC.GetTotalMemory(true) >> 20} MiB in use, "
            + $"{Environment.WorkingSet >> 20} MiB altogether");
    }

    async Task Show()
    {
        var character = everyone[who];
        // Without "--motion" the first motion made for this character is taken: for 51 a name that
        // ends in "_51". The underscore keeps out "_151". If there is none, the name is empty.
        motion = Option("--motion") ?? MasterManager.Instance.Database.TalkAnimationTable.All
            .Select(m => m.Motion!).FirstOrDefault(m => m.EndsWith($"_{character.Id}")) ?? "";
        await stage.LoadCharacter(character, motion);
        await Frames.Next();
        stage.SetSceneType(scene);
        if (Option("--exercise") is { } exercise) await Exercise(long.Parse(exercise));
        stage.UpdateSceneState();
        // Hair comes to rest in the pose that is seen, not in the one before.
        stage.CurrentCharacterAnimator!.Apply();
        stage.WarmUpCharacter();
        // "--start" goes before "--then", and "--then" before "--motion". With none of them
        // nothing is started here, and the motion waits for Return.
        if (Option("--start") is { } start) stage.PlayTrainingStartAnimation(start).Forget();
        else if (Option("--then") is { } next) PlayInTurn([motion, .. next.Split(',')]).Forget();
        else if (Option("--motion") != null) stage.PlayTalkAnimation(motion, null, pauseAfterPlay: false);
    }

    /// <summary>
    /// Loads all motions before it plays the first, so that no loading comes between one cut and
    /// the next.
    /// </summary>
    async Task PlayInTurn(string[] motions)
    {
        foreach (string next in motions) await stage.LoadTalkAnimation(next);
        foreach (string next in motions)
        {
            stage.PlayTalkAnimation(next, null, pauseAfterPlay: false);
            await Frames.Delay(2);
        }
    }

    /// <summary>
    /// Plays an exercise together with the things it moves. The clips of man and props are loaded
    /// first, so that both can start one right after the other; an exercise without prop rows gives
    /// an empty list, and only the man moves.
    /// </summary>
    async Task Exercise(long id)
    {
        var facts = MasterManager.Instance.Database;
        var clips = new LiveResourceHandler();
        clips.AddTrainingAnimationModel(new(facts.TrainingAnimationTable.FindById(id)));
        var moved = facts.TrainingPropAnimationTable.FindByTrainingAnimationId(id);
        foreach (var row in moved) clips.AddTrainingPropAnimationModel(new(row));
        await clips.LoadAsync();
        stage.SetTrainingAnimationId(id);
        var props = await stage.CreateProps([.. moved.Select(row => facts.PropTable.FindById((int)row.PropId))]);
        var motion = clips.GetTrainingAnimationModel(id)!;
        // The stretching clip is preferred, and the first loop serves where there is none.
        stage.CurrentCharacterAnimator!.Play(motion.StretchAnimationClip ?? motion.LoopAnimationClips[0]);
        // A row carries two numbers: PropId finds the prop on the stage, Id finds the clip that
        // moves it.
        foreach (var row in moved) props[row.PropId].Play(clips.GetTrainingPropAnimationModel(row.Id)!.LoopAnimationClip!);
    }

    sealed class Keys : Component
    {
        public Instructor Exhibit = null!;

        protected override void OnUpdate()
        {
            int man = Step("Right", "Left"), kind = Step("Down", "Up");
            if (WasPressed("Return")) Exhibit.stage.PlayTalkAnimation(Exhibit.motion, null, pauseAfterPlay: false);
            if (man == 0 && kind == 0) return;
            // The length is added before the remainder is taken, so that a step back from 0
            // doesn't go below it: with 30 men, (0 - 1 + 30) % 30 is 29. The scene wraps in the
            // same way within 0 to 5.
            Exhibit.who = (Exhibit.who + man + Exhibit.everyone.Length) % Exhibit.everyone.Length;
            Exhibit.scene = (LiveSceneType)(((int)Exhibit.scene + kind + 6) % 6);
            Exhibit.Show().Forget();
        }

        /// <summary>
        /// If both keys go down in one frame, next wins.
        /// </summary>
        static int Step(string next, string previous) => WasPressed(next) ? 1 : WasPressed(previous) ? -1 : 0;

        static bool WasPressed(string key) => Input.Events.Any(e => e.Kind == InputKind.KeyDown && e.Key == key);
    }
}
