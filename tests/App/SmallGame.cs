using Vemlo;
using Vemlo.Tables;

namespace Tests.App;

/// <summary>Begins each test with a new player in a game of few rows, on a day and with a chance of the test's choice.</summary>
public abstract class SmallGame : DeviceTest
{
    protected SmallGame()
    {
        Ship(Facts());
        GameData.Reload();
        Now = new(2024, 1, 10, 18, 0, 0);
        WallClock.Set(() => Now);
        Chance.Seed(1);
    }

    protected static GameData Data => GameData.Instance;

    protected DateTime Now { get; set; }

    public override void Dispose()
    {
        WallClock.Set(null);
        Chance.Seed(null);
        GameData.Reload();
        base.Dispose();
    }

    /// <summary>The rows of this game. Exercises 1 to 12 train one or two parts each, 21 to 26 are for the heart, 31 is a stretch. Song 99 is not owned.</summary>
    protected static MemoryDatabase Facts() => new(
        new AwardTable([]),
        new CharacterTable([.. new[] { 6, 9, 15, 24, 51 }.Select(id => new Character(id, $"C{id}"))]),
        new TrainerTable([new(1, 15), new(2, 51)]),
        new MuscleRankTable([new(1, 100), new(2, 300)]),
        new MusicTable([new(2), new(3), new(17), new(39), new(99), new(1001, IsStretch: true), new(1002, IsStretch: true)]),
        new TrainingAnimationTable(
        [
            .. Enumerable.Range(1, 12).Select(i => new TrainingAnimation(
                i, 1, Easy: true, Normal: true, Hard: true, SelectionWeight: 1, LoopLengthMagnification: 4,
                Arm: i % 5 == 0, Leg: i % 5 == 1, Abs: i % 5 == 2, Spine: i % 5 == 3, Trunk: i % 5 == 4 || i > 10,
                LargeSpaceRequired: i == 12, TrainingRecordType: TrainingRecordType.Count, RecordCountPerLoop: 2)),
            .. Enumerable.Range(21, 6).Select(i => new TrainingAnimation(
                i, 2, Easy: true, Normal: true, Hard: i != 26, SelectionWeight: 1, LoopLengthMagnification: 4, LargeSpaceRequired: i == 25,
                TrainingRecordType: TrainingRecordType.Time)),
            new(31, 3),
        ]));

    /// <summary>Ships facts and beats as the content does, and loads them as the title does.</summary>
    internal static void Ship(MemoryDatabase facts)
    {
        var pack = new AssetPack();
        pack.Add(MasterManager.ResourcesPath, AssetType.Bytes, facts.ToDatabaseBuilder().Build());
        string keys = string.Join(' ', Enumerable.Range(0, 121).Select(i => FormattableString.Invariant($"{i * .5}")));
        foreach (var music in facts.MusicTable.All)
        {
            Add(BeatKeyAsset.ResourcesPath(music.Id), music.IsStretch
                ? $"""<BeatKeyAsset Id="{music.Id}" KeySeconds="0 1" StretchTrainingAnimationId="31"/>"""
                : $"""<BeatKeyAsset Id="{music.Id}" KeySeconds="{keys}" DemoEndIndexes="12 52 92" ExerciseBeganAtIndexes="52"/>""");
        }
        Resources.Add(pack);
        MasterManager.Instance.Initialize();

        void Add(string path, string markup) => pack.AddMarkup(path, markup);
    }

    /// <summary>How the day's current program is played. Every movement takes two seconds, a stretch thirty.</summary>
    protected static ProgramLayout Play()
    {
        var program = Data.TrainingMenu!.CurrentProgram;
        AnimationClip[] clips = [new() { Length = 2 }];
        return program.BeatKeyAsset.CalculateActualKeySeconds([.. program.TrainingModels.Select(exercise =>
            program.Music.IsStretch ? new ExerciseClips(exercise) { StretchAnimationClip = new() { Length = 30 } }
                : new ExerciseClips(exercise) { StartAnimationClips = clips, LoopAnimationClips = clips, EndAnimationClips = clips })]);
    }

    protected static TrainingProgramResultModel FinishProgram()
    {
        var program = Data.TrainingMenu!.CurrentProgram;
        Data.FinishTrainingProgram(Play());
        return program.ResultModel!;
    }

    protected static void FinishAllPrograms()
    {
        while (!Data.TrainingMenu!.AllProgramsFinished) FinishProgram();
    }

    /// <summary>Ends the game and starts it again.</summary>
    protected static void Restart()
    {
        Preferences.Reload();
        GameData.Reload();
    }
}
