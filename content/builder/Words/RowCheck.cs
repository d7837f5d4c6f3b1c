using Vemlo;

namespace Content.Words;

/// <summary>Checks the finished rows against each other, against the boxes on the screen and against what the game looks up.</summary>
public sealed class RowCheck
{
    readonly MasterRows rows;
    readonly Faults faults;
    readonly HashSet<long> people;

    RowCheck(MasterRows rows, Faults faults)
    {
        (this.rows, this.faults) = (rows, faults);
        people = [.. rows.Characters.Select(c => (long)c.Id)];
    }

    public static void Check(MasterRows rows, Faults faults)
    {
        var check = new RowCheck(rows, faults);
        check.KeysAreUnique();
        check.MotionsExist();
        check.TextsFit();
        check.EveryoneHasHisWords();
        check.CompanionsHaveTheirPlace();
        check.EveryMenuCanBeFilled();
        check.AwardsCanBeEarned();
        check.ShopIsFair();
    }

    void Require(bool isRight, object row, string what) => faults.Unless(isRight, rows.PlaceOf(row), what);

    void KeysAreUnique()
    {
        Unique(rows.Awards, a => a.Id);
        Unique(rows.Characters, c => c.Id);
        Unique(rows.Musics, m => m.Id);
        Unique(rows.Props, p => p.Id);
        Unique(rows.Talks, t => (t.TalkTypeId, t.CharacterId));
        Unique(rows.TalkAnimations, t => t.Motion);
        Unique(rows.Trainers, t => t.Id);
        Unique(rows.Trainers, t => t.CharacterId);
        Unique(rows.TrainingAnimations, t => t.Id);
        Unique(rows.Voices, v => (v.CharacterId, v.CategoryId, v.CategoryValue1, v.CategoryValue2));

        void Unique<T, TKey>(List<T> table, Func<T, TKey> key) where T : class
        {
            foreach (var same in table.GroupBy(key).Where(group => group.Count() > 1))
                faults.Add(rows.PlaceOf(same.Last()), $"the same {typeof(T).Name} stands in line {rows.PlaceOf(same.First()).Line}");
        }
    }

    void MotionsExist()
    {
        var motions = rows.TalkAnimations.Select(t => t.Motion).ToHashSet();
        foreach (var row in rows.HomeTalks) Known(row, row.Motion);
        foreach (var row in rows.Voices.Where(v => v.Motion != "" || v.CategoryId == (int)VoiceCategory.TrainingPrepare)) Known(row, row.Motion);
        foreach (var row in rows.TalkParagraphs.Where(p => p.Motion != "")) Known(row, row.Motion);
        foreach (var row in rows.Trainers)
        {
            Known(row, row.Motion);
            Known(row, row.TrainingStartMotion);
        }

        void Known(object row, string? motion) => Require(motions.Contains(motion), row, $"there is no motion \"{motion}\"");
    }

    void TextsFit()
    {
        foreach (var row in rows.HomeTalks) Fits(row, row.Message, 15, 3);
        foreach (var row in rows.Trainers) Fits(row, row.Description, 17, 3);
        foreach (var row in rows.Musics) Fits(row, row.Title, 13, 1);
        foreach (var row in rows.Awards) Fits(row, row.NameWithFormat, 8, 2);
        foreach (var row in rows.TrainingAnimations)
        {
            Fits(row, row.Name, 8, 1);
            Fits(row, row.Description, 12, 3);
        }

        void Fits(object row, string? text, float width, int lines) =>
            Require(!string.IsNullOrEmpty(text) && TextFit.CountLines(text, width) <= lines, row,
                lines == 1 ? $"needs a text of at most {width} characters: \"{text}\"" : $"needs 1 to {lines} lines of {width} characters: \"{text}\"");
    }

    void EveryoneHasHisWords()
    {
        // The game takes one for each: with a second call of a kind, none of this instructor's trainings would begin.
        foreach (var line in rows.Voices.Where(v => (VoiceCategory)v.CategoryId is VoiceCategory.TrainingPrepare or VoiceCategory.Call))
            Require(line.CategoryValue2 == 1, line, $"{(VoiceCategory)line.CategoryId} {line.CategoryValue1} has room for a single line, number 1");

        var voices = rows.Voices.Select(v => (v.CharacterId, (VoiceCategory)v.CategoryId, v.CategoryValue1, v.CategoryValue2)).ToHashSet();
        foreach (var person in rows.Characters)
        {
            Says(VoiceCategory.Title, [0], 1);
            Says(VoiceCategory.TrainingPrepare, [0, 1, 2, 3, 4], 1);
            Says(VoiceCategory.TrainingCount, [1], 8);
            Says(VoiceCategory.TrainingCount, [5], 1);
            Says(VoiceCategory.CommonTimingCount, [1, 2, 3], 2);
            Says(VoiceCategory.Call, [1, 2, 3, 4, 5, 6, 7, 8, 9], 1);
            Says(VoiceCategory.Stretch, rows.TrainingAnimations.Where(e => e.TrainingType == TrainingType.Stretch).Select(e => (int)e.Id), 8);
            Says(VoiceCategory.TrainingLecture, rows.TrainingAnimations.Where(e => e.TrainingType != TrainingType.Stretch).Select(e => (int)e.Id), 2);

            var lines = rows.HomeTalks.Where(h => h.CharacterId == person.Id).ToArray();
            Require(lines.Any(h => h.IsTrainingStart), person, "says nothing at home when the training starts");
            for (int day = 1; day <= GameConsts.MaxStampsPerCard; day++)
                Require(lines.Count(h => !h.IsTrainingStart && h.StartDay <= day && day <= h.EndDay) >= 2, person,
                    $"has fewer than two lines at home on day {day}");

            void Says(VoiceCategory category, IEnumerable<int> groups, int count)
            {
                foreach (int group in groups)
                    for (int line = 1; line <= count; line++)
                        Require(voices.Contains((person.Id, category, group, line)), person, $"lacks the call {category} {group} {line}");
            }
        }

        var talks = rows.Talks.Select(t => ((TalkType)t.TalkTypeId, t.CharacterId)).ToHashSet();
        Talks(rows.Characters[0], TalkType.Tutorial, GameConsts.TutorialCharacterId);
        foreach (var person in rows.Characters) Talks(person, TalkType.TrainingProgramResult, person.Id);
        TalkType[] ofTrainers =
        [
            TalkType.TutorialAfterCharacterSelected, TalkType.TrainingResult, TalkType.TrainingResultCharacterSelected,
            TalkType.LastResultNextDay, TalkType.TrainingPrepare,
        ];
        foreach (var trainer in rows.Trainers)
            foreach (var type in ofTrainers) Talks(trainer, type, trainer.CharacterId);

        void Talks(object row, TalkType type, long id) => Require(talks.Contains((type, id)), row, $"there is no talk {(int)type} of instructor {id}");
    }

    /// <summary>The choice shows four, and only these have signs and a stamp of their own.</summary>
    void CompanionsHaveTheirPlace()
    {
        foreach (var trainer in rows.Trainers)
            Require(trainer.Id is >= GameConsts.TrainerId_Belmor and <= GameConsts.TrainerId_Kelda, trainer,
                $"the game has room for the companions {GameConsts.TrainerId_Belmor} to {GameConsts.TrainerId_Kelda}, not for {trainer.Id}");
    }

    /// <summary>
    /// Every difficulty, part of the body and room leaves a choice of three exercises; two of them work nothing else, so that whoever wants only
    /// this part never has the same one twice in a row.
    /// </summary>
    void EveryMenuCanBeFilled()
    {
        (string, Func<TrainingAnimation, bool>)[] levels = [("easy", e => e.Easy), ("normal", e => e.Normal), ("hard", e => e.Hard)];
        foreach (bool small in (bool[])[false, true])
            foreach (var (level, isIn) in levels)
            {
                var all = rows.TrainingAnimations.Where(e => isIn(e) && !(small && e.LargeSpaceRequired) && e.SelectionWeight > 0).ToArray();
                for (var part = TrainingProgramBodyParts.Arm; part <= TrainingProgramBodyParts.Trunk; part++)
                {
                    TrainingAnimation[] trainings = [.. all.Where(e => e.TrainingType == TrainingType.Training && e.FillParts(part))];
                    Enough(trainings.Length, 3, $"{part}");
                    Enough(trainings.Count(WorksNothingElse), 2, $"{part} alone");
                }
                Enough(all.Count(e => e.TrainingType == TrainingType.Exercise), 3, $"{TrainingProgramBodyParts.Exercise}");

                void Enough(int count, int wanted, string purpose) => Require(count >= wanted, rows.TrainingAnimations[0],
                    $"only {count} exercises for {purpose}, {level}{(small ? " in a small room" : "")}");
            }

        static bool WorksNothingElse(TrainingAnimation e) => new[] { e.Arm, e.Leg, e.Abs, e.Spine, e.Trunk }.Count(isWorked => isWorked) == 1;
    }

    void AwardsCanBeEarned()
    {
        foreach (var award in rows.Awards)
        {
            var kind = (AwardType)award.TypeId;
            bool needsTarget = kind is AwardType.TrainerStampCardCount or AwardType.BodyPartTrainingCount or AwardType.InstructorTrainingCount;
            Require(needsTarget == award.TargetId.HasValue, award, needsTarget ? "needs a target" : "has no use for a target");
            Require(kind is AwardType.InstructorComplete or AwardType.SongComplete || award.Value > 0, award, "needs a value above 0");
            if (kind == AwardType.InstructorTrainingCount) Require(people.Contains(award.TargetId ?? 0), award, $"there is no instructor {award.TargetId}");
            if (kind == AwardType.TrainerStampCardCount)
                Require(rows.Trainers.Exists(t => t.Id == award.TargetId), award, $"there is no trainer {award.TargetId}");
        }
    }

    /// <summary>
    /// A player of the easy menus rises a rank a day and has met every trainer before his first card is full; one of the normal menus can
    /// buy something every week. What he owns from the start costs nothing.
    /// </summary>
    void ShopIsFair()
    {
        const int stretches = 2, daysAWeek = 5;
        var programs = GameConsts.TrainingDifficultyToProgramCountMap;
        int easyDay = programs[0].Min() + stretches, normalDay = programs[1].Min() + stretches, easyGain = easyDay * GameConsts.MuscleExpPerProgram;
        int last = 0;
        foreach (var rank in rows.MuscleRanks)
        {
            int cost = rank.NextRankTotalExp - last;
            Require(cost > 0 && cost <= easyGain, rank, $"a rank for {cost} experience: an easy day gives up to {easyGain}");
            last = rank.NextRankTotalExp;
        }
        foreach (var trainer in rows.Trainers)
            Require(trainer.UnlockMuscleRank <= GameConsts.MaxStampsPerCard, trainer, "opens after the first card is full");

        foreach (var person in rows.Characters) Price(person, person.MuscleCoin, GameConsts.DefaultUnlockedCharacterIds.Contains(person.Id));
        foreach (var song in rows.Musics) Price(song, song.MuscleCoin, song.IsStretch || GameConsts.DefaultUnlockedMusicIds.Contains(song.Id));
        foreach (long id in GameConsts.DefaultUnlockedCharacterIds)
            Require(people.Contains(id), rows.Characters[0], $"there is no instructor {id}, whom every player owns");
        foreach (long id in GameConsts.DefaultUnlockedMusicIds.Append(GameConsts.MusicId_Stretch001).Append(GameConsts.MusicId_Stretch002))
            Require(rows.Musics.Exists(m => m.Id == id), rows.Musics[0], $"there is no song {id}, which every player owns");

        void Price(object row, int price, bool isOwned)
        {
            int week = daysAWeek * normalDay * GameConsts.MuscleCoinPerProgram;
            Require(isOwned == (price == 0), row, isOwned ? "every player owns this: it costs nothing" : "nobody owns this yet: it needs a price");
            Require(price <= week, row, $"costs more than the {week} coins of a week");
        }
    }
}
