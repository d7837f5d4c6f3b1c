using System.Text.Json.Serialization;

namespace Vemlo;

/// <summary>The plan of one training day: a stretching program, some that are drawn, and another stretching program.</summary>
public sealed class TrainingMenu : IJsonOnDeserialized
{
    public const int TrainingMenuVersion = 2;

    /// <summary>1 until the menu is generated.</summary>
    [field: Saved] public int Version { get; private set; } = 1;
    [Saved] int _currentProgramIndex;
    [Saved] TrainingProgram[] _programs = [];
    /// <summary>The instructor drawn for each program, whatever the player changed afterwards.</summary>
    [Saved] long[] _instructorCharacterIds = [];
    /// <summary>The day that the menu was made for.</summary>
    [field: Saved] public string DateKey { get; private set; } = GameDataUtil.GetNormalizedDateKey(WallClock.Now);
    [field: Saved] public bool IsStartedTrainingProgram { get; private set; }
    [field: Saved] public bool IsTrainingResultDisplayed { get; private set; }
    [field: Saved] public bool IsNextTrainerSelected { get; private set; }

    /// <summary>What the home page's training button opens.</summary>
    public enum MenuState
    {
        /// <summary>A new menu.</summary>
        None = 0,
        /// <summary>The current program.</summary>
        Started = 1,
        /// <summary>The day's result.</summary>
        Result = 2,
        /// <summary>Everything is done; a new menu.</summary>
        Finished = 3,
    }

    public IReadOnlyList<TrainingProgram> Programs => _programs;

    public TrainingProgram CurrentProgram => _programs[_currentProgramIndex];

    /// <summary>Counted from 1.</summary>
    public int CurrentProgramNum => _currentProgramIndex + 1;

    public bool IsFinalProgram => CurrentProgramNum == _programs.Length;

    public bool IsTodayMenu => DateKey == GameDataUtil.GetNormalizedDateKey(WallClock.Now);

    public bool AllProgramsFinished => _programs.Length > 0 && _programs.All(program => program.IsFinished);

    /// <summary>In records of earlier versions of the game the day's stamp says that the result was seen.</summary>
    public bool StampMeansSeen => Version < TrainingMenuVersion;

    public bool IsTrainingResultComplete => IsNextTrainerSelected || IsTrainingResultDisplayed;

    /// <summary>The state of the menu in the player's record.</summary>
    public static MenuState GetMenuState() => GameData.Instance.TrainingMenu is not { } menu ? MenuState.None : menu.Version switch
    {
        1 => menu.IsTodayMenu ? menu.StateOfToday(GameDataUtil.IsTrainingCompleteToday()) : MenuState.None,
        2 when menu.IsTodayMenu => menu.StateOfToday(menu.IsTrainingResultComplete),
        // The result of an earlier day waits until it was seen.
        2 => menu.AllProgramsFinished && !menu.IsTrainingResultComplete ? MenuState.Result : MenuState.None,
        _ => MenuState.None,
    };

    /// <summary>Draws the programs from the player's chart. When that fails, the menu stays as it is.</summary>
    /// <exception cref="InvalidOperationException">The chart leaves no exercise, song or instructor to choose from.</exception>
    public void Generate()
    {
        var data = GameData.Instance;
        int count = MenuDraw.DrawProgramCount(data.TrainingDifficulty);
        long[] instructors = MenuDraw.DrawInstructors(data, count + 2);
        long[] songs =
            [GameConsts.MusicId_Stretch001, .. MenuDraw.DrawMusics(data, count).Select(music => music.Id), GameConsts.MusicId_Stretch002];
        TrainingProgram[] programs = [.. songs.Zip(instructors, (song, instructor) => new TrainingProgram(song, instructor))];
        ExerciseDraw.Fill(programs, data);
        (_programs, _instructorCharacterIds, Version) = (programs, instructors, TrainingMenuVersion);
    }

    /// <summary>Changes a program's song and draws the exercises of all programs anew.</summary>
    public void SetMusic(int index, long musicId)
    {
        long before = _programs[index].MusicId;
        _programs[index].SetMusic(musicId);
        try
        {
            ExerciseDraw.Fill(_programs, GameData.Instance);
        }
        catch
        {
            _programs[index].SetMusic(before);
            throw;
        }
    }

    /// <summary>Changes a program's instructor; its exercises stay.</summary>
    public void SetInstructor(int index, long characterId) => _programs[index].SetCharacter(characterId);

    public void ProceedProgram() => _currentProgramIndex++;

    public void StartTrainingProgram()
    {
        IsStartedTrainingProgram = true;
        BelongTo(WallClock.Now);
    }

    /// <summary>The day is that of the first program: until then everything may have been left open over night.</summary>
    public void BelongTo(DateTime beginning) => DateKey = GameDataUtil.GetNormalizedDateKey(beginning);

    public void SetTrainingResultDisplayed() => IsTrainingResultDisplayed = true;

    public void SetNextTrainerSelected() => IsNextTrainerSelected = true;

    /// <summary>For the makers of the game: a menu of one program with one exercise.</summary>
    public void GenerateForDebug(long musicId, long characterId, long animationId) =>
        _programs = [TrainingProgram.CreateForDebug(musicId, characterId, animationId)];

    /// <summary>For the makers of the game: makes the menu some days older.</summary>
    public void DebugPushDateKey(int days) =>
        DateKey = GameDataUtil.GetNormalizedDateKey(GameDataUtil.GetDateTimeFromDateKey(DateKey).AddDays(-days));

    /// <summary>A program that needs something the game no longer has is left out; everything else that was saved stays.</summary>
    void IJsonOnDeserialized.OnDeserialized()
    {
        bool[] isKept = [.. _programs.Select(program => program.TryBind())];
        _currentProgramIndex -= isKept.Take(_currentProgramIndex).Count(kept => !kept);
        _programs = [.. _programs.Where((_, i) => isKept[i])];
        _currentProgramIndex = Math.Clamp(_currentProgramIndex, 0, Math.Max(_programs.Length - 1, 0));
    }

    MenuState StateOfToday(bool isClosed) =>
        // An update may have taken away what every program needs.
        _programs.Length == 0 ? MenuState.None
        : AllProgramsFinished ? (isClosed ? MenuState.Finished : MenuState.Result)
        : IsStartedTrainingProgram ? MenuState.Started
        : MenuState.None;
}
