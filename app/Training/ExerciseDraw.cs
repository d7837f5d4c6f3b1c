/*
 * Picks the exercises for a list of programs and hands them over in one go. Fill prepares the
 * weighted pools once, settles in which programs and at which places the player's wish turns the
 * song's suggestion round, then goes through the programs in order and calls Next for each place.
 * Next draws from the trainings or from the exercises that get the heart going, and turns to the
 * other pool when its own has nothing. The rows drawn so far, in this program and in those shortly
 * before it, steer each draw, so the order of the programs matters.
 */
namespace Vemlo;

/// <summary>Draws the exercises of a day's programs, with as few repetitions as the player's chart allows.</summary>
sealed class ExerciseDraw
{
    readonly Weighted<TrainingProgramBodyParts>[] parts;
    readonly Weighted<TrainingAnimation>[] trainings;
    readonly Weighted<TrainingAnimation>[] exercises;

    ExerciseDraw(GameData data, TrainingSelectionSettingAsset setting)
    {
        var weights = new ExerciseWeights(TrainingModel.GetTrainingAnimationByDifficultyAndSmallRoomMode(data), data, setting);
        (parts, trainings) = (weights.Parts, weights.Trainings);
        // These carry the row's own weight only; the balancing and the wishes for parts of the
        // body in ExerciseWeights apply to the trainings.
        exercises = [.. TrainingModel.GetExerciseAnimationByDifficultyAndSmallRoomMode(data)
            .Select(row => new Weighted<TrainingAnimation>(row, row.SelectionWeight))];
    }

    /// <summary>Gives every program new exercises. When that fails, all of them keep what they have.</summary>
    /// <exception cref="InvalidOperationException">The chart allows no exercise at all.</exception>
    public static void Fill(IReadOnlyList<TrainingProgram> programs, GameData data)
    {
        var setting = TrainingSelectionSettingAsset.LoadAsset();
        var draw = new ExerciseDraw(data, setting);
        var flipped = FlippedPrograms(programs.Count, data, setting);
        var drawn = new List<List<TrainingAnimation>>();
        var models = new TrainingModel[programs.Count][];
        for (int i = 0; i < programs.Count; i++)
        {
            var program = programs[i];
            if (program.Music.IsStretch)
            {
                models[i] = [.. TrainingModel.CalculateStretchModels(program.BeatKeyAsset)];
                continue;
            }
            // Stretching programs add nothing to this list, so they use up none of the count: with
            // a count of 2 and a stretch at 0, program 3 avoids what 1 and 2 had, and program 1
            // avoids nothing.
            TrainingAnimation[] past = [.. drawn.TakeLast(setting.NoSameAnimationPastProgramCount).SelectMany(rows => rows)];
            int[] flippedSlots = flipped.Contains(i) ? FlippedSlots(program.BeatKeyAsset, data.ExerciseFrequency) : [];
            var current = new List<TrainingAnimation>();
            foreach (int slot in program.BeatKeyAsset.DemoEndIndexes)
            {
                // The song suggests the kind, and a flipped place gets the opposite one.
                bool isExercise = program.BeatKeyAsset.ExerciseBeganAtIndexes.Contains(slot) != flippedSlots.Contains(slot);
                current.Add(draw.Next(isExercise, current, past));
            }
            drawn.Add(current);
            models[i] = [.. current.Select(row => new TrainingModel(row))];
        }
        // Handed over only after the last draw has succeeded; done in the loop above, a throw in a
        // later program would leave the earlier ones changed.
        for (int i = 0; i < programs.Count; i++) programs[i].SetTrainingModels(models[i]);
    }

    /// <summary>The programs in which the player's <see cref="ExerciseFrequency"/> changes what the song suggests.</summary>
    static int[] FlippedPrograms(int programCount, GameData data, TrainingSelectionSettingAsset setting)
    {
        // The stretching programs at both ends have nothing to change.
        var between = Enumerable.Range(1, Math.Max(programCount - 2, 0));
        // With 5 programs the choice is among 1, 2 and 3; with two or fewer there is none.
        return data.ExerciseFrequency switch
        {
            ExerciseFrequency.None or ExerciseFrequency.All => [.. between],
            ExerciseFrequency.Low => [.. between.Shuffle().Take(setting.GetExerciseFrequencyLowFlipCount(data.TrainingDifficulty))],
            ExerciseFrequency.High => [.. between.Shuffle().Take(setting.GetExerciseFrequencyHighFlipCount(data.TrainingDifficulty))],
            _ => [],
        };
    }

    /// <summary>The places in such a program that change from exercise to training or back.</summary>
    static int[] FlippedSlots(BeatKeyAsset chart, ExerciseFrequency frequency)
    {
        // Places are named by their beat key, not by their position. With demonstrations ending at
        // 8, 40 and 72 and an exercise at 40, None and Low flip 40, High flips either 8 or 72, and
        // All flips both.
        var exercises = chart.DemoEndIndexes.Where(chart.ExerciseBeganAtIndexes.Contains);
        var trainings = chart.DemoEndIndexes.Except(chart.ExerciseBeganAtIndexes);
        return frequency switch
        {
            ExerciseFrequency.None => [.. exercises],
            ExerciseFrequency.Low => [.. exercises.Shuffle().Take(1)],
            ExerciseFrequency.High => [.. trainings.Shuffle().Take(1)],
            ExerciseFrequency.All => [.. trainings],
            _ => [],
        };
    }

    TrainingAnimation Next(bool isExercise, List<TrainingAnimation> current, TrainingAnimation[] past)
    {
        var choice = isExercise ? ExerciseChoice(current, past) : TrainingChoice(current, past);
        // TrainingChoice can come back empty although rows exist, when none works the part it drew
        // first.
        if (choice.Count == 0) choice = isExercise ? TrainingChoice(current, past) : ExerciseChoice(current, past);
        if (choice.Count == 0) throw new InvalidOperationException("The player's chart allows no exercise at all.");
        // Matters once the choice had to fall back on rows that this program already used. A
        // single row stays, even if it comes twice running. The list is a copy, so the pools keep
        // their rows.
        if (choice.Count > 1 && current.Count > 0) choice.RemoveAll(entry => entry.Value.Id == current[^1].Id);
        return Weighted<TrainingAnimation>.Draw(choice);
    }

    /// <summary>The best of: what is new today, what is new in this program, anything.</summary>
    List<Weighted<TrainingAnimation>> ExerciseChoice(List<TrainingAnimation> current, TrainingAnimation[] past)
    {
        var unused = Without(exercises, [.. current, .. past]);
        if (unused.Count == 0) unused = Without(exercises, current);
        return unused.Count > 0 ? unused : [.. exercises];
    }

    /// <summary>
    /// Draws a part of the body and takes what works it. When nothing new is left for it, other parts get their chance, then what
    /// earlier programs had.
    /// </summary>
    List<Weighted<TrainingAnimation>> TrainingChoice(List<TrainingAnimation> current, TrainingAnimation[] past)
    {
        TrainingAnimation[] today = [.. current, .. past];
        var first = DrawPart([]);
        if (For(first, today) is { Count: > 0 } best) return best;
        // The first round still avoids everything recent, the second only what this program has.
        // Both try up to two parts other than the first, drawn afresh.
        foreach (IReadOnlyCollection<TrainingAnimation> used in (IReadOnlyCollection<TrainingAnimation>[])[today, current])
        {
            var tried = new List<TrainingProgramBodyParts> { first };
            for (int i = 0; i < 2; i++)
            {
                var part = DrawPart(tried);
                if (For(part, used) is { Count: > 0 } other) return other;
                tried.Add(part);
            }
        }
        // Last resort: the part drawn first, repeats allowed. If this is empty too, Next turns to
        // the exercises.
        return For(first, []);

        List<Weighted<TrainingAnimation>> For(TrainingProgramBodyParts part, IReadOnlyCollection<TrainingAnimation> used) =>
            [.. Without(trainings, used).Where(entry => entry.Value.FillParts(part))];
    }

    TrainingProgramBodyParts DrawPart(List<TrainingProgramBodyParts> avoided)
    {
        Weighted<TrainingProgramBodyParts>[] choice = [.. parts.Where(part => !avoided.Contains(part.Value))];
        // None stands for no part left to draw, either because the player trains none or because
        // all were tried.
        return choice.Length == 0 ? TrainingProgramBodyParts.None : Weighted<TrainingProgramBodyParts>.Draw(choice);
    }

    static List<Weighted<TrainingAnimation>> Without(Weighted<TrainingAnimation>[] choice, IReadOnlyCollection<TrainingAnimation> used) =>
        [.. choice.Where(entry => !used.Contains(entry.Value))];
}
